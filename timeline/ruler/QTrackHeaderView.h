#pragma once

#include "QDelegateControl.h"

#include <QColor>
#include <QHeaderView>
#include <QPersistentModelIndex>
#include <QPoint>

#include <array>
#include <memory>
#include <utility>
#include <vector>

class QBaseTrackHeaderControl;
class QTrackHeaderDelegate;
class QTrackItemChunk;
class QTrackView;
class QVXStyleButton;

/// The column left of the tracks, with one section for each row of the track view: colour, image,
/// name and id of the track and the buttons that hide and lock it. Rows are dragged and resized
/// here. Drags from outside and the mouse wheel go on to the track view.
///
/// Which buttons a track offers stands in its control record. In the reverse layout, which has the
/// placeholder row on top, sections grow at their upper edge.
///
/// Colours of its palette:
///   Text    name           Light   where a dragged row would go
///   Link    lines          Window  the placeholder row
class QTrackHeaderView : public QHeaderView
{
    Q_OBJECT

public:
    enum standardBtnType {
        HideButton = 0,
        ShowButton = 1,
        LockButton = 2,
        UnlockButton = 3,
    };

    /// The parent is the timeline widget.
    QTrackHeaderView(QTrackView *trackView, Qt::Orientation orientation, QWidget *parent);
    ~QTrackHeaderView() override;

    /// Null for any other number.
    QVXStyleButton *styleButton(standardBtnType type) const;
    QDelegateControl *headerDelegateConterl() { return &m_buttonGroup; }
    /// Takes a reference of its own; null for no hook.
    void setTrackHeaderControl(QBaseTrackHeaderControl *control);
    /// Where the buttons last saw the mouse; only the one below it is drawn hovered or pressed.
    void setMousePoint(const QPoint &point) { m_mousePoint = point; }
    QPoint getMousePoint() const { return m_mousePoint; }
    /// The state of that button (`QVXStyleButton`): 0 without one, 1 hovered, 2 pressed.
    void setMouseState(int state) { m_mouseState = state; }
    int getMouseState() const { return m_mouseState; }

    /// The track of a section, but no placeholder; null for none.
    QTrackItemChunk *ordinaryTrackAt(int logical) const;
    /// Name of the track in a section, or its title; empty for placeholders.
    virtual QString trackName(int logical) const;
    virtual QString trackId(int logical) const;
    /// Where the name stands.
    QRect logicalTextRect(int logical) const;
    QRect visualRect(const QModelIndex &index) const override;

    void editTrackName(int row);
    // Repaint one section.
    void refreshHeaderRow(int row) { updateLogical(row); }
    void updateLogical(int logical);

    /// The height of new tracks, also for the rows of the track view.
    void setDefaultSectionSize(int size);
    void setReverse(bool reverse);
    bool isReverse() const { return m_reverse; }
    /// Limits of the height of a track.
    void setMinAndMaxHeight(int minimum, int maximum);
    int minimumItemHeight() const { return m_minimumHeight; }
    int maximumItemHeight() const { return m_maximumHeight; }
    void setSectionsResizeEnable(bool enable) { m_resizeEnabled = enable; }
    bool sectionsResizeEnable() const { return m_resizeEnabled; }
    /// After a track was resized whose top lies above the view, the view moves to that top.
    void setAutoMoveSlider(bool enable) { m_autoMoveSlider = enable; }
    /// Tracks can be dragged to another row.
    void setTrackChangeRowOperate(bool enable) { m_rowDragEnabled = enable; }
    bool sectionsChangeRowOperate() const { return m_rowDragEnabled; }
    void setEditTrackNameEnable(bool enable) { m_nameEditEnabled = enable; }
    bool editTrackNameEnable() const { return m_nameEditEnabled; }

    // Look. Distances in pixels.
    /// Backgrounds of tracks with even ids, then of those with odd ones.
    void setBgColor(const QColor &even, const QColor &odd);
    void getBgColor(QColor &even, QColor &odd) const;
    void setImageLeft(int left);
    void setTrackNameShow(bool show);
    bool trackNameIsShow() const { return m_nameShown; }
    void setTextMargin(int left, int right);
    void getTextMargin(int &left, int &right) const;
    void setIndexTagShow(bool show);
    bool getIndexTagShow() const { return m_idShown; }
    void setIndexesDraw(int fontSize, int margin, int top, const QColor &color);
    void setControlShow(bool show);
    bool getControlShow() const { return m_buttonsShown; }
    /// One above the other, or in a row.
    void setBtnLayout(bool stacked);
    /// Between the buttons and the right edge.
    void setButtonRight(int distance);
    void setButtonGap(int gap);

public slots:
    void changeTrackName(QModelIndex index, QString text);
    /// From the vertical scroll bar of the track view: while a section grows upwards, what lies
    /// below it keeps its place.
    void barRangeChange(int min, int max);

signals:
    void emitChangeTrackName(QModelIndex index, QString text);
    void emitTrackMovoTo(int oldIndex, int newIndex);
    void emitTrackClicked(int index);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void paintSection(QPainter *painter, const QRect &rect, int logical) const override;

    /// Lets the buttons of a section react to the mouse. True when one of them did.
    virtual bool editorControlEvent(QMouseEvent *event, const QRect &rect, int logical);
    virtual void paintButtonControl(QPainter *painter, const QRect &rect, int logical) const;
    virtual void drawImage(QPainter *painter, const QRect &rect, int logical) const;
    virtual void drawText(QPainter *painter, const QRect &rect, int logical) const;
    virtual void drawBackground(QPainter *painter, const QRect &rect, int logical) const;
    virtual void drawIndexes(QPainter *painter, const QRect &rect, int logical) const;
    virtual void drawSwapAcceptSign(QPainter *painter, const QRect &rect, int logical) const;

private:
    enum class Click { None, Pressed, Moved };

    // What is held is no row number: tracks may come and go meanwhile.

    struct Resizing
    {
        QPersistentModelIndex row;  // invalid while none is resized
        int startSize = 0;
        int startY = 0;
        int scrollValue = 0;
        int scrollMaximum = 0;
    };

    struct RowDrag
    {
        QPersistentModelIndex row;  // invalid while none is dragged
        int dropRow = -1;
        int pressY = -1;
        bool upward = true;
    };

    QTrackItemChunk *trackAt(int logical) const;
    QRect sectionRect(int logical) const;
    /// Without the line to the next section.
    QRect contentRect(const QRect &section) const;
    void applyHeightLimits();

    std::vector<QDelegateControl::PlacedWidget> placeButtons(const QRect &rect, int logical) const;
    bool sendToButtons(QMouseEvent *event);
    void forgetMouse();
    void showNameTip(const QMouseEvent &event, int row);

    bool isResizeZone(int row, int y) const;
    void startResizing(int row, int y);
    void resizeToMouse(int y);
    std::pair<int, int> findValidSection() const;
    bool startRowDrag(int row, int y);
    void moveRowDrag(int y);
    void endRowDrag(int y);

    QTrackView *m_trackView;
    std::array<std::unique_ptr<QVXStyleButton>, 4> m_buttons;  // never shown, only painted
    QDelegateControl m_buttonGroup;
    QTrackHeaderDelegate *m_delegate;              // child
    QBaseTrackHeaderControl *m_control = nullptr;  // holds one reference

    bool m_reverse = false;
    int m_minimumHeight = 56;
    int m_maximumHeight = 200;
    bool m_resizeEnabled = true;
    bool m_autoMoveSlider = false;
    bool m_rowDragEnabled = false;
    bool m_nameEditEnabled = true;

    QColor m_evenColor{38, 36, 41};
    QColor m_oddColor{44, 41, 48};
    int m_imageLeft = 5;
    bool m_nameShown = true;
    int m_textLeft = 5;
    int m_textRight = 5;
    bool m_idShown = true;
    int m_idFontSize = 15;
    int m_idMargin = 2;
    int m_idTop = 2;
    QColor m_idColor{Qt::white};
    bool m_buttonsShown = true;
    bool m_buttonsStacked = true;
    int m_buttonRight = 5;
    int m_buttonGap = 10;

    Click m_click = Click::None;
    Resizing m_resizing;
    RowDrag m_rowDrag;
    QPoint m_mousePoint{-1, -1};
    int m_mouseState = 0;
    int m_mouseRow = -1;
    QPersistentModelIndex m_pressedRow;  // where a button was pressed
    QWidget *m_pressedButton = nullptr;
    bool m_nameTipArmed = true;  // the mouse was outside of the name since its tip was shown
};
