#pragma once

#include <QtGlobal>

struct OrvFrame;

/// Remembers the picture that was shown last. A player that stands delivers its picture again and
/// again, and drawing it each time would cost more than all else in an idle editor. For one thread
/// at a time.
class ShownPicture
{
public:
    /// Whether the frame need not be drawn. Some repeated ones count as new all the same, because
    /// the view drops frames when it has no time for them.
    bool isSame(const OrvFrame *frame);

private:
    qint64 m_time = -1;
    uint m_hash = 0;
    int m_repeated = 0;
};
