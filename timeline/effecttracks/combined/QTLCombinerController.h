#pragma once

#include <QtGlobal>

#include <memory>

class QMediaBlockChunk;
class QTrackItemChunk;

/// The tracks inside one combined block. Owns them and the blocks on them.
class QTLCombinerController
{
public:
    explicit QTLCombinerController(QMediaBlockChunk *parent);
    ~QTLCombinerController();

    void resetAllData();
    QMediaBlockChunk *getParentChunk() const;
    /// Its children are the tracks. Made on the first call, as most blocks have none.
    QTrackItemChunk *trackItemChunks();
    /// Null as long as nobody asked for the tracks.
    QTrackItemChunk *trackItemChunksIfAny() const;
    /// Appends copies of the other block's tracks.
    void copyCombinerData(QTLCombinerController *source);

private:
    Q_DISABLE_COPY(QTLCombinerController)

    QMediaBlockChunk *m_parent;
    std::unique_ptr<QTrackItemChunk> m_root;
};
