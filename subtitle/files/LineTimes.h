#pragma once

#include <QtGlobal>

/// Turns the two times of a subtitle in a file into start and length.
class LineTimes
{
public:
    /// A subtitle that does not end after its start gets the common length: the timeline has no
    /// blocks without one, and its text would be lost. False for times that the timeline cannot
    /// hold; all times in milliseconds.
    bool read(qint64 start, qint64 end, qint64 &duration);

private:
    qint64 m_commonDuration = 0;  // read from the settings when first needed
};
