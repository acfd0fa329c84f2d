#include "QBaseMediaDataController.h"

QBaseMediaDataController::QBaseMediaDataController(void *mediaData)
    : m_mediaData(mediaData)
{
}

QBaseMediaDataController::~QBaseMediaDataController() = default;

bool QBaseMediaDataController::compare(QBaseMediaDataController &)
{
    return false;
}

void QBaseMediaDataController::addRef()
{
    ++m_references;
}

void QBaseMediaDataController::release()
{
    if (--m_references == 0)
        delete this;
}
