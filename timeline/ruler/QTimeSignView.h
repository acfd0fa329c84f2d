#pragma once

#include "DragStart.h"
#include "HeldGesture.h"
#include "PressPoint.h"
#include "QTimeSignInfo.h"

#include <QBasicTimer>
#include <QImage>
#include <QWidget>

#include <memory>
#include <optional>
#include <vector>

class QAuxiliaryLineDelegate;
class QTLPlayControl;
class QTimelinePrivate;
class QVXMenu;
class QVXTLUndoManager;
class QVXTimeLineWgt;

/// The markers of the timeline: a strip along the bottom of the ruler with one tag for each. A tag
/// is clicked to go there, dragged, edited and deleted; every change is one undo step. Times in
/// microseconds, GUI thread only.
///
/// `Link` of its palette is the colour of the lines through the tracks: Active for the selected
/// marker, Inactive for the others.
class QTimeSignView : public QWidget
{
    Q_OBJECT

public:
    explicit QTimeSignView(QWidget *parent);
    ~QTimeSignView() override;

    void setPlayControl(QTLPlayControl *playControl) { m_playControl = playControl; }
    void setUndoManager(QVXTLUndoManager *manager) { m_undoManager = manager; }
    QVXTLUndoManager *undoManager() const { return m_undoManager; }
    void setTimeLineWgt(QVXTimeLineWgt *timeline) { m_timeline = timeline; }

    /// Whether the overlay draws the markers through the tracks.
    void setShowSingLine(bool show) { m_showLines = show; }
    bool isShowSingLine() const { return m_showLines; }
    /// Strip of four cells at double pixel density; an unreadable file changes nothing.
    void setSignBtnImage(const QString &file);
    QVXMenu *mainMenu() const { return m_menu; }

    // In the order in which they were added.
    int count() const { return int(m_signs.size()); }
    /// Null outside the list.
    QTimeSignInfo *at(int index) const;
    /// The first marker at exactly that time; -1 when there is none.
    int indexOf(qint64 time) const;
    /// Among the markers at its time the one with its texts, else the first; null without any.
    QTimeSignInfo *findSign(const QTimeSignInfo &record) const;

    /// Null for a negative time.
    QTimeSignInfo *addSign(qint64 time);
    QTimeSignInfo *addSign(const QTimeSignInfo &info);
    /// 1 with a new marker at the play time, 0 with the one that is there, -1 without a play head.
    int addSignOnPlayTime(QTimeSignInfo **sign);
    void removeSign(qint64 time);
    bool removeSign(QTimeSignInfo *sign);
    /// Takes the marker off the strip and leaves it to the caller: no undo step, no signal.
    bool deleteSign(QTimeSignInfo *sign) { return takeSign(sign).release() != nullptr; }
    void changeSingInfo(QTimeSignInfo *sign, const QTimeSignInfo &values);
    void clear();
    /// The timeline is built anew.
    void reRefresh() { clear(); }

    /// No marker is selected any more.
    void clearOperateSign();
    /// A drag of the pressed marker measures from this point on.
    void initSignPressOperate(const QPoint &point);

    // Snapping: markers are positions to snap to, and the dragged one shows its line.
    void getAllNearSignPos(std::vector<qint64> &times) const;
    void updateNearLine(QAuxiliaryLineDelegate *overlay) const;

signals:
    void emitEditSign(QTimeSignInfo *sign);
    /// Markers were added, removed, moved or changed.
    void emitUpdateSign();

public slots:
    void actEditMarker();
    void actDelete();
    void actDeleteAll();

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void timerEvent(QTimerEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void leaveEvent(QEvent *event) override;

private:
    void InitMenu();
    QTimelinePrivate *TimelineInfo() const;
    int scrollValue() const;
    int signX(const QTimeSignInfo &sign) const;
    QTimeSignInfo *findSignForPosx(int x) const;
    void saveNearPressPos();
    void dragSign(int x);
    void finishGesture();
    void letGo();
    void showSignTip(const QTimeSignInfo &sign) const;
    void releaseSign();
    std::unique_ptr<QTimeSignInfo> takeSign(const QTimeSignInfo *sign);
    void announceChange();

    QTLPlayControl *m_playControl = nullptr;  // the timeline widget's, like the next two
    QVXTLUndoManager *m_undoManager = nullptr;
    QVXTimeLineWgt *m_timeline = nullptr;
    std::vector<std::unique_ptr<QTimeSignInfo>> m_signs;
    QImage m_signImage;
    QVXMenu *m_menu = nullptr;  // child
    bool m_showLines = true;

    QTimeSignInfo *m_operated = nullptr;  // under the last press
    HeldGesture m_gesture;                // the left button holds it
    bool m_leftPressed = false;
    bool m_moved = false;
    bool m_snapped = false;
    bool m_snappingOff = false;  // Ctrl is held
    DragStart m_dragStart;
    PressPoint m_pressPoint;
    /// Of the overlay, which draws thinner lines from a press to the release.
    std::optional<int> m_savedLineWidth;
    std::vector<qint64> m_nearTimes;

    QTimeSignInfo *m_hovered = nullptr;
    QBasicTimer m_tipTimer;
};
