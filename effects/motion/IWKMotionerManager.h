#pragma once

class IWatermarkMotioner;

/// Lists and makes the transitions and motions of watermarks. The order of the operations is part
/// of the exported interface. An unknown name or index gives null, 0 or false. Takes no lock.
class IWKMotionerManager
{
public:
    virtual int GetWKMotionerCount() = 0;
    virtual const char *GetWKMotionerName(int index) = 0;

    /// The caller owns the motioner and gives it back to `DestroyMotioner`.
    virtual IWatermarkMotioner *CreateWKMotioner(const char *name) = 0;
    virtual void DestroyMotioner(IWatermarkMotioner *motioner) = 0;

    virtual int GetWKMotionerParamCount(const char *name) = 0;
    virtual int getWKMotionerParamType(const char *name, int index) = 0;
    virtual const char *GetWKMotionerParamName(const char *name, int index) = 0;
    virtual double GetWKMotionerParamMinValue(const char *name, int index) = 0;
    virtual double GetWKMotionerParamMaxValue(const char *name, int index) = 0;
    virtual double GetWKMotionerParamDefaultValue(const char *name, int index) = 0;
    virtual bool SetWKMotionerParamMinValue(const char *name, int index, double value) = 0;
    virtual bool SetWKMotionerParamMaxValue(const char *name, int index, double value) = 0;
    /// Reaches only the motioners made afterwards.
    virtual bool SetWKMotionerParamDefaultValue(const char *name, int index, double value) = 0;
};

/// The one manager of the process. The program exports this function.
extern "C" IWKMotionerManager *GetWKMotionerManager();
