#pragma once

#include <QModelIndex>
#include <QObject>
#include <QPoint>
#include <QRect>
#include <QString>

class QMediaBlockChunk;
class QTimelinePrivate;
class QTrackView;
class QVXTLUndoManager;

/// Base of the filters on the track view's viewport, each of which handles the gestures of one kind
/// of effect. They see mouse and drag events before the view does, the one installed last first,
/// and keep what they use up. Children of the view.
class QTLBaseTrackViewEventFilter : public QObject
{
    Q_OBJECT

public:
    /// `trackView` is a `QTrackView`.
    explicit QTLBaseTrackViewEventFilter(QWidget *trackView);
    ~QTLBaseTrackViewEventFilter() override;

    /// The timeline is built anew: forget everything.
    virtual void reRefresh();
    /// MIME format of the drags that the filter takes.
    virtual void setDragAcceptFormat(const QString &format);
    virtual QString dragAcceptFormat() const;
    virtual void deletedBlockChunk(QMediaBlockChunk *block, bool final);
    virtual QVXTLUndoManager *undoManager() const;
    /// The area of a row in which blocks are drawn, and that of a block within it.
    virtual QRect drawTrackRect(const QModelIndex &index) const;
    virtual QRect drawMediaRect(const QRect &rowRect, const QMediaBlockChunk *block) const;
    virtual void showBlockTip(bool show, const QPoint &position, const QString &text);

    void InstallEventFilter();
    QTrackView *trackView() const;
    QTimelinePrivate *TimelineInfo() const;

private:
    QTrackView *m_trackView;
    QString m_dragAcceptFormat;
};
