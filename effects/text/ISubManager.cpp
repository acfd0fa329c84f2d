#include "ISubManager.h"

#include "CFadeIOSubManager.h"

ISubManager *GetSubManager(int type)
{
    static CSubManager general;
    static CFadeIOSubManager fadeInOut;
    return type == 1 ? &fadeInOut : &general;
}
