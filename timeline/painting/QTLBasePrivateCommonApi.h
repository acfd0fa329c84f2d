#pragma once

#include <QFont>
#include <QList>
#include <QPalette>
#include <QString>

class QPainter;
class QRect;
class QTimelinePrivate;
class QTrackItemChunk;
class QVXTimeLineWgt;

/// Second base of the painters of the timeline: font, colours and the way to the timeline widget,
/// which each passes on to its sub-painters. Painters are deleted through their first base.
class QTLBasePrivateCommonApi
{
public:
    explicit QTLBasePrivateCommonApi(const QString &selfName);

    virtual QFont font() const;
    virtual void setFont(const QFont &font);
    virtual QPalette palette() const;
    virtual void setPalette(const QPalette &palette);
    /// While something is dragged over the tracks, painters show which blocks accept it.
    virtual void setShowAcceptDraw(bool show);
    virtual bool isShowAcceptDraw() const;

    void setSelfName(const QString &name);
    void setTimelineWgt(QVXTimeLineWgt *timeline);
    /// The child gets the timeline widget, now and whenever it changes.
    void addChildObject(QTLBasePrivateCommonApi *child);
    void removeChildObject(QTLBasePrivateCommonApi *child);

    /// Null without a timeline widget.
    QTimelinePrivate *TimelineInfo() const;
    bool trackIsEditEnable(const QTrackItemChunk *track) const;
    /// The pixel column of the viewport in which a time of the timeline lies; 0 without a timeline.
    int viewX(qint64 time) const;
    /// Marks a block that accepts what is dragged: both ends fade out from the Active Highlight.
    void drawAcceptShade(QPainter *painter, const QRect &rect) const;

    /// Whether speed can be edited in this program. Blocks then measure their trims by it.
    static void setEitdSpeedEnable(bool enable);
    static bool getEditSpeedEnable();

protected:
    virtual ~QTLBasePrivateCommonApi();

private:
    Q_DISABLE_COPY(QTLBasePrivateCommonApi)

    QVXTimeLineWgt *m_timeline = nullptr;  // outlives its painters
    QList<QTLBasePrivateCommonApi *> m_children;
    QString m_selfName;
    QFont m_font;
    QPalette m_palette;
    bool m_showAcceptDraw = false;
};
