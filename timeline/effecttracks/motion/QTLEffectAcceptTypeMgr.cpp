#include "QTLEffectAcceptTypeMgr.h"

void QTLEffectAcceptTypeMgr::copyListToMgr(QTLEffectAcceptTypeMgr *target) const
{
    if (target)
        target->m_types = m_types;
}
