#include "QTLMediaSignController.h"

#include "QTimeSignInfo.h"

#include <algorithm>

QTLMediaSignController::QTLMediaSignController(QTLMediaChunk *) {}

QTLMediaSignController::~QTLMediaSignController()
{
    releaseAll();
}

void QTLMediaSignController::releaseAll()
{
    qDeleteAll(m_signs);
    m_signs.clear();
}

std::vector<QTimeSignInfo *> *QTLMediaSignController::signList()
{
    return &m_signs;
}

void QTLMediaSignController::setSignList(const std::vector<QTimeSignInfo *> *list)
{
    if (!list || list == &m_signs)
        return;
    releaseAll();
    for (const QTimeSignInfo *sign : *list)
        m_signs.push_back(new QTimeSignInfo(sign->unselected()));
}

void QTLMediaSignController::copySignData(QTLMediaSignController *source)
{
    if (source)
        setSignList(source->signList());
}

bool QTLMediaSignController::eraseSign(QTimeSignInfo *sign)
{
    const auto found = std::find(m_signs.begin(), m_signs.end(), sign);
    if (!sign || found == m_signs.end())
        return false;
    m_signs.erase(found);
    return true;
}
