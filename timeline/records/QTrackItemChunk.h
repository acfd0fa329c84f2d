#pragma once

#include "QTreeNode.h"
#include "TrackTimeIndex.h"

#include <QList>

class QMediaBlockChunk;

/// One track, whose children are its blocks; the root above all tracks is of the same kind. The id
/// of a track is its row.
///
/// The setters only store: hiding, locking and moving tracks with all consequences is the work of
/// `QTrackManager`, which also deletes tracks and blocks.
class QTrackItemChunk : public QTreeNode
{
public:
    QTrackItemChunk();
    ~QTrackItemChunk() override;

    virtual int getItemHeight() const;
    virtual void setTrackName(std::string name);
    virtual std::string getTrackName() const;
    /// Name of the image in the track header.
    virtual void setHeaderImage(std::string image);
    virtual std::string getHeaderImage() const;
    virtual void setItemHeight(int heightPx);

    void setTrackVisible(bool visible);
    bool trackIsVisible() const;
    void setTrackLocked(bool locked);
    bool trackIsLocked() const;

    void setIsMainTrack(bool main) { m_isMainTrack = main; }
    bool getIsMainTrack() const { return m_isMainTrack; }
    /// Bit 0: the track is fixed, so its blocks are not listed, deleted, copied or dropped on.
    /// Bit 1: its blocks are packed again after each move.
    void setMainTrackAttribute(int attribute) { m_mainTrackAttribute = attribute; }
    int getMainTrackAttribute() const { return m_mainTrackAttribute; }
    bool isFixedMainTrack() const { return (m_mainTrackAttribute & 1) != 0; }
    bool isPackedMainTrack() const { return m_isMainTrack && (m_mainTrackAttribute & 2) != 0; }
    /// The placeholder row of the reverse layout.
    void setIsReverseTrack(bool reverse) { m_isReverseTrack = reverse; }
    bool getIsReverseTrack() const { return m_isReverseTrack; }
    /// The spare track that the timeline widget keeps free.
    void setIsEmptyTrack(bool empty) { m_isEmptyTrack = empty; }
    bool getIsEmptyTrack() const { return m_isEmptyTrack; }
    void setIsFixedTrack(bool fixed) { m_isFixedTrack = fixed; }
    bool getIsFixedTrack() const { return m_isFixedTrack; }
    void setIsSubitemTrack(bool subitem) { m_isSubitemTrack = subitem; }
    bool getIsSubitemTrack() const { return m_isSubitemTrack; }
    /// The combined block that this track belongs to.
    void setCombinerMedia(QMediaBlockChunk *block) { m_combinerMedia = block; }
    QMediaBlockChunk *getCombinerMedia() const { return m_combinerMedia; }

    // Objects of the preview, which owns them.
    void setWatermarkObject(void *object) { m_watermarkObject = object; }
    void *getWatermarkObject() const { return m_watermarkObject; }
    void setAudioBgObject(void *object) { m_audioBgObject = object; }
    void *getAudioBgObject() const { return m_audioBgObject; }

    /// Notes the selection with the blocks and brings it back, for a rubber band.
    void saveChildCheckState();
    void restoreChildCheckState();

    /// Finds blocks by time. Where lists of all blocks are not needed, faster than what follows.
    TrackTimeIndex &timeIndex() const { return m_timeIndex; }
    /// Null when no block of the track has this identity.
    QMediaBlockChunk *blockWithIdentity(quint64 identity) const;

    /// All blocks by start. Blocks with equal starts: selected first, or last when descending.
    void getLocationSortList(std::vector<IBaseChunk *> &list, bool ascending) const;
    /// The unselected blocks, then the selected ones, each by start.
    void getMainLocationSortList(std::vector<IBaseChunk *> &list, bool ascending) const;
    // By start; among equal starts the first child. Null when there is none.
    QMediaBlockChunk *getFirstLocationNode() const;
    QMediaBlockChunk *getLastLocationNode() const;
    QMediaBlockChunk *getNextLocationNode(const QMediaBlockChunk *block) const;
    QMediaBlockChunk *getPreviousLocationNode(const QMediaBlockChunk *block) const;

    /// Name, header image, roles, visible and locked; neither height nor blocks.
    void copyTrackData(const QTrackItemChunk *source);

    // Blocks that wait for the end of a move between tracks.
    void addTempBlock(QTreeNode *block);
    /// Adds the waiting blocks to the track.
    void saveTempBlock();
    void clearTempBlockList() { m_tempBlocks.clear(); }
    QList<QTreeNode *> &getTempBlock() { return m_tempBlocks; }

    void childChanged(QTreeNode *child, ChildChange change) override;

private:
    QList<QTreeNode *> m_tempBlocks;  // not owned
    void *m_watermarkObject = nullptr;
    void *m_audioBgObject = nullptr;
    QMediaBlockChunk *m_combinerMedia = nullptr;  // not owned
    int m_mainTrackAttribute = 0;
    bool m_isMainTrack = false;
    bool m_isReverseTrack = false;
    bool m_isEmptyTrack = false;
    bool m_isFixedTrack = false;
    bool m_isSubitemTrack = false;
    mutable TrackTimeIndex m_timeIndex;
    mutable int m_lastFound = 0;  // where blockWithIdentity looks first
};
