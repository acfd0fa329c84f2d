#include "QFileToolBarWgt.h"

#include "ProductColors.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"

QFileToolBarWgt::QFileToolBarWgt(QWidget *parent)
    : QVXWidget(parent)
    , m_importMedia(new QVXBaseButton(this))
    , m_importSubtitle(new QVXBaseButton(this))
    , m_newSubtitle(new QVXBaseButton(this))
    , m_textToSubtitles(new QVXBaseButton(this))
{
    setBackgrounColor(ProductColors::kBar);
    InitBtn();
    OnHaveMediaShow(false);
}

void QFileToolBarWgt::InitBtn()
{
    const QString folder = QVXProjectPath::getResourcePath("image/Toolbar/");
    m_importMedia->setButtonImage(folder + "btn_add_media.png", true);
    m_importSubtitle->setButtonImage(folder + "btn_add_subtitle.png", true);
    m_newSubtitle->setButtonImage(folder + "btn_new_subtitle.png", true);
    m_textToSubtitles->setButtonImage(folder + "btn_to_subtitle.png", true);
    retranslateUi();
}

void QFileToolBarWgt::retranslateUi()
{
    m_importMedia->setToolTip(tr("Import media file"));
    m_importSubtitle->setToolTip(tr("Import subtitle file"));
    m_newSubtitle->setToolTip(tr("New subtitle"));
    m_textToSubtitles->setToolTip(tr("Text to Subtitles"));
}

void QFileToolBarWgt::OnHaveMediaShow(bool bHave)
{
    for (QVXBaseButton *button : {m_importSubtitle, m_newSubtitle, m_textToSubtitles})
        button->setEnabled(bHave);
}

void QFileToolBarWgt::resetControlLocation()
{
    const int top = height() - m_importMedia->height() - 13;
    int left = 20;
    for (QVXBaseButton *button :
         {m_importMedia, m_importSubtitle, m_newSubtitle, m_textToSubtitles}) {
        button->move(left, top);
        left += button->width() + 27;
    }
}
