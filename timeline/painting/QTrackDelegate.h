#pragma once

#include "QTLBasePrivateCommonApi.h"

#include <QColor>
#include <QRect>
#include <QStyledItemDelegate>

#include <vector>

class QMediaBlockChunk;
class QTrackBlockDelegate;
class QTrackItemChunk;
class QTrackOptionItem;

/// Paints the rows of the track view: background, blocks, and the shades of hidden and locked
/// tracks. Blocks scroll inside their row, which is always as wide as the view.
///
/// Colours of its palette:
///   Window  Active: under the row colour, and the placeholder row; Inactive: shade of hidden
///           tracks; Disabled: shade of locked tracks
///   Link    line between two rows
class QTrackDelegate : public QStyledItemDelegate, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTrackDelegate(QObject *parent);
    ~QTrackDelegate() override;

    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override;
    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    /// Tracks are not edited in place: always null.
    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;

    /// Takes the painter over; null changes nothing. Only the first one, which the delegate made,
    /// is deleted for it.
    void setTrackBlockDelegate(QTrackBlockDelegate *painter);
    QTrackBlockDelegate *trackBlockDelegate() const { return m_blockPainter; }

    /// Of all frames, selected ones included.
    void setFrameWidth(int width);
    int getFrameWidth() const { return m_frameWidth; }
    void setFrameSelectWidth(int width) { m_frameSelectWidth = width; }
    int getFrameSelectWidth() const { return m_frameSelectWidth; }
    void setFrameRoundWidth(int radius) { m_frameRoundWidth = radius; }
    int getFrameRoundWidth() const { return m_frameRoundWidth; }
    /// Tracks with even ids, then those with odd ones.
    void setBgColor(const QColor &even, const QColor &odd);
    void getBgColor(QColor &even, QColor &odd) const;

    /// The layout with the placeholder row on top: lines lie above their rows, not below.
    void setReverse(bool reverse) { m_reverse = reverse; }
    bool isReverse() const { return m_reverse; }
    /// Blocks show where a dragged head or tail effect may be dropped.
    void showAcceptHeadTail(bool show) { m_acceptHeadTail = show; }
    bool isShowAcceptHeadTail() const { return m_acceptHeadTail; }
    void setCurrentPressRow(int row) { m_currentPressRow = row; }

    /// Null for an invalid index.
    QTrackItemChunk *dataForIndex(const QModelIndex &index) const;

private:
    struct PlacedBlock
    {
        QMediaBlockChunk *block;
        QRect rect;
    };

    void paintBlocks(QPainter &painter, QStyleOptionViewItem &option, const QTrackOptionItem &item,
                     const QTrackItemChunk &track) const;
    std::vector<PlacedBlock> visibleBlocks(const QTrackItemChunk &track, const QRect &row) const;
    QColor rowColor(const QTrackItemChunk &track) const;

    QTrackBlockDelegate *m_blockPainter;  // child
    bool m_blockPainterReplaced = false;
    QColor m_evenColor{38, 36, 41};
    QColor m_oddColor{44, 41, 48};
    int m_frameWidth = 1;
    int m_frameSelectWidth = 1;
    int m_frameRoundWidth = 4;
    int m_currentPressRow = -1;
    bool m_reverse = false;
    bool m_acceptHeadTail = false;
};
