#include "WakePolicy.h"

#include <sched.h>

namespace {

/// Any other policy is the choice of whoever started the program, and stays.
bool isOrdinary(int policy)
{
    return policy == SCHED_OTHER || policy == SCHED_BATCH;
}

/// Of the calling thread. A refusal costs nothing but the shorter waits.
void setPolicy(int policy)
{
    const sched_param none{};
    sched_setscheduler(0, policy, &none);
}

}  // namespace

WakePolicy::WakePolicy(Woken woken)
    : m_before(sched_getscheduler(0))
{
    if (isOrdinary(m_before))
        setPolicy(woken == Woken::WaitsItsTurn ? SCHED_BATCH : SCHED_OTHER);
}

WakePolicy::~WakePolicy()
{
    if (isOrdinary(m_before))
        setPolicy(m_before);
}
