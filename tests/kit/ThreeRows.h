#pragma once

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"

#include <array>
#include <vector>

/// A model of two columns that owns its three records.
class ThreeRows : public QBaseDetailsModel
{
public:
    ThreeRows()
    {
        for (IBaseChunk &chunk : chunks)
            m_rows.push_back(&chunk);
        setHeaderList({"One", "Two"});
        setDatas(&m_rows);
    }

    std::array<IBaseChunk, 3> chunks;

private:
    std::vector<IBaseChunk *> m_rows;
};
