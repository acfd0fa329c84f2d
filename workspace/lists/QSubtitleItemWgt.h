#pragma once

#include "QBaseSubtitleItemWgt.h"

class QVXBaseButton;
class QVXLineEdit;
class QVXRadioButton;

/// Row for one subtitle list: choose, rename, delete.
class QSubtitleItemWgt : public QBaseSubtitleItemWgt
{
    Q_OBJECT

public:
    explicit QSubtitleItemWgt(QWidget *parent = nullptr);

    void setName(QString name) override;
    QString getName() const override { return m_name; }

    void resetControlLocation() override;

public slots:
    void setSelected(bool bselect) override;
    void finishChangeName() override;
    void OnBtnChange();
    void OnTextChange(QString text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;

private:
    void Init();
    void stopEditing();
    void fitName(int room);

    QString m_name;
    QString m_previousName;
    bool m_isEdited = false;  // something was typed
    QVXRadioButton *m_radio;
    QVXLineEdit *m_edit;
    QVXBaseButton *m_rename;
    QVXBaseButton *m_delete;
};
