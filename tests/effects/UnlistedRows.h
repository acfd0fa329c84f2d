#pragma once

#include "CWatermarkMotioner.h"

#include <algorithm>
#include <vector>

/// While it lives, the members that have no row stand in the table, in place of four slides.
class UnlistedRows
{
public:
    UnlistedRows()
    {
        using M = CWatermarkMotioner;
        const WMMotionerInfo rows[] = {
            {WMMotionerInfo::Transition, "Ripple Mask", 1, &M::RippleTrans},
            {WMMotionerInfo::Transition, "Left Down Right Up", 1, &M::LEraseDownREraseUpTrans},
            {WMMotionerInfo::Transition, "Upper Right Lower Left", 1,
             &M::UEraseRightDEraseLeftTrans},
            {WMMotionerInfo::Transition, "Wave", 1, &M::WaveMovesUpTrans}};
        m_replaced.assign(std::begin(rows), std::end(rows));
        exchange();
    }

    UnlistedRows(const UnlistedRows &) = delete;
    ~UnlistedRows() { exchange(); }

private:
    void exchange() { std::swap_ranges(m_replaced.begin(), m_replaced.end(), m_place); }

    WMMotionerInfo *m_place = kMotionerTable.row("Down Up 2 Enter");
    std::vector<WMMotionerInfo> m_replaced;
};
