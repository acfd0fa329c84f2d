#include "QAudioDataWidget.h"

using VX_MEDIA_COM::AudioDataAttribute;

QAudioDataWidget::QAudioDataWidget(QWidget *parent, const AudioDataAttribute *attribute)
    : QBaseAudioDataWidget(parent)
{
    AudioDataAttribute own = attribute ? *attribute : AudioDataAttribute();
    own.drawStyle =
        own.drawStyle == 0 ? AudioDataAttribute::DrawBlocks : AudioDataAttribute::DrawLine;
    setAudioDataAttribute(own);
    setRefreshInterval(0);
}

void QAudioDataWidget::setAudioLogo(const QString &file)
{
    QImage logo(file);
    logo.setDevicePixelRatio(2);
    QBaseAudioDataWidget::setAudioLogo(logo);
}
