#pragma once

#include "QVXWidget.h"

class QVXBaseButton;

/// Toolbar in the top left corner of the workspace, which connects its buttons.
class QFileToolBarWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QFileToolBarWgt(QWidget *parent = nullptr);

    QVXBaseButton *ImportMediaBtn() const { return m_importMedia; }
    QVXBaseButton *ImportSubtitleBtn() const { return m_importSubtitle; }
    QVXBaseButton *CreateSubtitleBtn() const { return m_newSubtitle; }
    QVXBaseButton *TextToSubtitleBtn() const { return m_textToSubtitles; }

    void InitCtrl() {}
    void retranslateUi();
    void resetControlLocation() override;

public slots:
    /// All buttons but the one that opens a video need one.
    void OnHaveMediaShow(bool bHave);

private:
    void InitBtn();

    QVXBaseButton *m_importMedia;
    QVXBaseButton *m_importSubtitle;
    QVXBaseButton *m_newSubtitle;
    QVXBaseButton *m_textToSubtitles;
};
