#include "QVeAnyUtiliy.h"

bool QVeAnyUtiliy::equalDouble(double a, double b)
{
    constexpr double kLimit = 0.000001;
    const double difference = a - b;
    return -kLimit < difference && difference < kLimit;
}
