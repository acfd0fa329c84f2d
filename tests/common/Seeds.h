#pragma once

#include <QTest>

/// The table of a test with random input: the column `unsigned int seed`, from 1 to `count`.
inline void addSeeds(unsigned int count)
{
    QTest::addColumn<unsigned int>("seed");
    for (unsigned int seed = 1; seed <= count; ++seed)
        QTest::addRow("%u", seed) << seed;
}
