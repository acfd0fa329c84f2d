#pragma once

#include "IWKMotionerManager.h"

/// Answers from the table `g_WMMotionerInfo`.
class CWKMotionerManager : public IWKMotionerManager
{
public:
    int GetWKMotionerCount() override;
    const char *GetWKMotionerName(int index) override;
    IWatermarkMotioner *CreateWKMotioner(const char *name) override;
    void DestroyMotioner(IWatermarkMotioner *motioner) override;
    int GetWKMotionerParamCount(const char *name) override;
    int getWKMotionerParamType(const char *name, int index) override;
    const char *GetWKMotionerParamName(const char *name, int index) override;
    double GetWKMotionerParamMinValue(const char *name, int index) override;
    double GetWKMotionerParamMaxValue(const char *name, int index) override;
    double GetWKMotionerParamDefaultValue(const char *name, int index) override;
    bool SetWKMotionerParamMinValue(const char *name, int index, double value) override;
    bool SetWKMotionerParamMaxValue(const char *name, int index, double value) override;
    bool SetWKMotionerParamDefaultValue(const char *name, int index, double value) override;
};
