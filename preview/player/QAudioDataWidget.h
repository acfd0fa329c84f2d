#pragma once

#include "QBaseAudioDataWidget.h"

/// The level widget with a fixed look that always draws something. In the attribute given here,
/// style 0 stands for blocks and 1 for a line.
class QAudioDataWidget : public QBaseAudioDataWidget
{
    Q_OBJECT

public:
    QAudioDataWidget(QWidget *parent, const VX_MEDIA_COM::AudioDataAttribute *attribute);

    /// A picture file of double density.
    void setAudioLogo(const QString &file);

private:
    using QBaseAudioDataWidget::setAudioDataAttribute;
};
