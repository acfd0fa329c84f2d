#pragma once

#include "QBasePreferWgt.h"
#include "QVXShortCutItem.h"

class QVXAppShortcutManager;
class QVXLineEditEx;
class QVXSpinBox;

/// Length of a new subtitle line and the key that makes one.
class QSubtitlePreferWgt : public QBasePreferWgt
{
    Q_OBJECT

public:
    explicit QSubtitlePreferWgt(QWidget *parent = nullptr);

    void retranslateUi() override;
    void saveSetting() override;
    QString getTagName() const override { return tr("Subtitle Settings"); }
    int getWgtHeight() const override { return 118; }
    void resetDefault() override;
    void resetControlLocation() override;

signals:
    void eimtShortcutChange(Qt::Key key, Qt::KeyboardModifiers modifiers);
    void emitBlockLenChange();

public slots:
    /// Takes the shortcut, or says that the program uses it already.
    void btnShortCutChange(Qt::Key key, Qt::KeyboardModifiers modif);

private:
    void initCtrl();
    void InitShortCut();
    void showEditedShortcut();

    QLabel *m_lengthLabel;
    QLabel *m_unitLabel;
    QLabel *m_shortcutLabel;
    QVXSpinBox *m_length;  // in milliseconds
    QVXLineEditEx *m_shortcut;
    int m_storedLength = 0;
    QVXShortCutItem m_newBlock;
    QVXAppShortcutManager *m_manager;  // child; the program's other shortcuts
};
