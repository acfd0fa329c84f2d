#pragma once

#include "WMMotionRecords.h"

/// One transition or motion of a watermark. The order of the operations is part of the exported
/// interface. Serves one call at a time.
class IWatermarkMotioner
{
public:
    virtual ~IWatermarkMotioner() = default;

    /// Changes `param.result` for the moment `param.elapsed`. Always true.
    virtual bool ChangeWatermarkParam(WM_MN::WMMotionerParam &param) = 0;

    /// Whether the caller has to provide a mask; `maskWritten` tells whether it was written.
    virtual bool IsUseMask() = 0;

    virtual void SetMotionVariable(WM_MN::WMMotionVariable variable) = 0;
    virtual WM_MN::WMMotionVariable GetMotionVariable() = 0;

    /// False, or 0, for a name that is no parameter of this motioner.
    virtual bool SetParam(const char *name, double value) = 0;
    virtual double GetParam(const char *name) = 0;
};
