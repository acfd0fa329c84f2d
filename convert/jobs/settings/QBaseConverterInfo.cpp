#include "QBaseConverterInfo.h"

void QBaseConverterInfo::setImageWatarmarkManager(QImageSubMediaManager *manager)
{
    m_images = CountedHandle<QImageSubMediaManager>::share(manager);
}

void QBaseConverterInfo::setTextWatarmarkManager(QTextSubMediaManager *manager)
{
    m_texts = CountedHandle<QTextSubMediaManager>::share(manager);
}

void QBaseConverterInfo::setAudioBgManager(QAudioSubMediaManager *manager)
{
    m_backgrounds = CountedHandle<QAudioSubMediaManager>::share(manager);
}
