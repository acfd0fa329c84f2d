#pragma once

#include <QTest>

/// The table of a test with random input: the column `unsigned int seed`, from 1 to `count`. The
/// variable SEEDS asks for a longer search.
inline void addSeeds(int count)
{
    QTest::addColumn<unsigned int>("seed");
    for (int seed = 1; seed <= qMax(count, qEnvironmentVariableIntValue("SEEDS")); ++seed)
        QTest::addRow("%d", seed) << unsigned(seed);
}
