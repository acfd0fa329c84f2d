#pragma once

#include <QWidget>

class QVXBaseButton;

/// The corner above the track header, with the button for a new track.
class QTLToolAreaWgt : public QWidget
{
    Q_OBJECT

public:
    explicit QTLToolAreaWgt(QWidget *parent = nullptr);

    void retranslateUi();

signals:
    void emitOnBtnAddTrack();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void InitBtn();

    QVXBaseButton *m_addTrack;
};
