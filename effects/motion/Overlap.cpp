#include "Overlap.h"

#include "Saturation.h"

#include <cmath>

int Overlap::findCrossings(int y, Crossings &columns) const
{
    int count = 0;
    for (int i = 0, j = m_count - 1; i < m_count; j = i++) {
        const QPointF &corner = m_corners[i];
        if ((corner.y() > y) == (m_corners[j].y() > y))
            continue;
        const QPointF edge = m_corners[j] - corner;
        const double along = edge.x() * (y - corner.y()) / edge.y();
        const int column = truncInt(std::ceil((m_whole ? std::trunc(along) : along) + corner.x()));

        int place = count++;
        for (; place > 0 && columns[place - 1] > column; --place)
            columns[place] = columns[place - 1];
        columns[place] = column;
    }
    return count;
}
