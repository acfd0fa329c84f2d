#include "CWKMotionerManager.h"

#include "CWatermarkMotioner.h"
#include "NeutralResult.h"

namespace {

CWKMotionerManager s_WKMotionerManager;

}  // namespace

IWKMotionerManager *GetWKMotionerManager()
{
    return &s_WKMotionerManager;
}

int CWKMotionerManager::GetWKMotionerCount()
{
    return kMotionerTable.count();
}

const char *CWKMotionerManager::GetWKMotionerName(int index)
{
    return index < GetWKMotionerCount() ? kMotionerTable.name(index) : nullptr;
}

IWatermarkMotioner *CWKMotionerManager::CreateWKMotioner(const char *name)
{
    const WMMotionerInfo *row = kMotionerTable.row(name);
    if (!row)
        return nullptr;
    return neutralWithoutMemory([row] { return new CWatermarkMotioner(row->name); });
}

void CWKMotionerManager::DestroyMotioner(IWatermarkMotioner *motioner)
{
    delete motioner;
}

int CWKMotionerManager::GetWKMotionerParamCount(const char *name)
{
    return kMotionerTable.paramCount(name);
}

int CWKMotionerManager::getWKMotionerParamType(const char *name, int index)
{
    return int(kMotionerTable.get(name, index, &WMMotionerParamDesc::type));
}

const char *CWKMotionerManager::GetWKMotionerParamName(const char *name, int index)
{
    return kMotionerTable.get(name, index, &WMMotionerParamDesc::name);
}

double CWKMotionerManager::GetWKMotionerParamMinValue(const char *name, int index)
{
    return kMotionerTable.get(name, index, &WMMotionerParamDesc::minValue);
}

double CWKMotionerManager::GetWKMotionerParamMaxValue(const char *name, int index)
{
    return kMotionerTable.get(name, index, &WMMotionerParamDesc::maxValue);
}

double CWKMotionerManager::GetWKMotionerParamDefaultValue(const char *name, int index)
{
    return kMotionerTable.get(name, index, &WMMotionerParamDesc::defaultValue);
}

bool CWKMotionerManager::SetWKMotionerParamMinValue(const char *name, int index, double value)
{
    return kMotionerTable.set(name, index, &WMMotionerParamDesc::minValue, value);
}

bool CWKMotionerManager::SetWKMotionerParamMaxValue(const char *name, int index, double value)
{
    return kMotionerTable.set(name, index, &WMMotionerParamDesc::maxValue, value);
}

bool CWKMotionerManager::SetWKMotionerParamDefaultValue(const char *name, int index, double value)
{
    return kMotionerTable.set(name, index, &WMMotionerParamDesc::defaultValue, value);
}
