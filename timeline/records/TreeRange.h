#pragma once

#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"

/// The children of a node with their own type, for range loops. The list must not change meanwhile.
template <class T>
class TreeRange
{
public:
    class Iterator
    {
    public:
        explicit Iterator(IBaseChunk *const *place)
            : m_place(place)
        {
        }
        T *operator*() const { return static_cast<T *>(*m_place); }
        Iterator &operator++()
        {
            ++m_place;
            return *this;
        }
        bool operator!=(const Iterator &other) const { return m_place != other.m_place; }

    private:
        IBaseChunk *const *m_place;
    };

    explicit TreeRange(const QTreeNode &node)
        : m_begin(node.getChildrenList()->data())
        , m_end(m_begin + node.getChildrenList()->size())
    {
    }
    Iterator begin() const { return Iterator(m_begin); }
    Iterator end() const { return Iterator(m_end); }

private:
    IBaseChunk *const *m_begin;
    IBaseChunk *const *m_end;
};

/// `for (QTrackItemChunk *track : tracksOf(*manager->trackChunks()))`
inline TreeRange<QTrackItemChunk> tracksOf(const QTreeNode &root)
{
    return TreeRange<QTrackItemChunk>(root);
}

/// `for (QMediaBlockChunk *block : blocksOf(*track))`
inline TreeRange<QMediaBlockChunk> blocksOf(const QTreeNode &track)
{
    return TreeRange<QMediaBlockChunk>(track);
}
