#pragma once

#include "QTLBaseTrackViewEventFilter.h"

#include <optional>

class QTLCutBtnDrawWgt;

/// Lets the split button on the play head be clicked, to split the selected blocks, and dragged, to
/// move the play head; and enables it while there is something to split.
class QTLCutEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLCutEventFilter(QWidget *trackView);
    ~QTLCutEventFilter() override;

    /// The button, which the overlay of lines owns; null without one.
    QTLCutBtnDrawWgt *cutBtnWgt() const;
    void setButtonImage(const QString &path);
    void setToolTip(const QString &text);
    /// Shows or hides the button.
    void setCutOperateEnable(bool enable);
    bool cutEnable() const;
    /// Pixels of the image that the mouse does not see. The rest stays centred.
    void setBtnLRMargins(int left, int right);

    /// What the mouse sees of the button.
    QRect btnRectRelativeCentre() const;
    /// The middle of its upper edge.
    void moveBtnTo(const QPoint &position);
    /// Where the tracks begin in the overlay.
    int btnTopOffset() const;

    bool eventFilter(QObject *watched, QEvent *event) override;
    bool mousePress(QMouseEvent *event) override;
    bool mouseMove(QMouseEvent *event) override;
    bool mouseRelease(QMouseEvent *event) override;
    bool mouseDoubleClick(QMouseEvent *event) override;

public slots:
    void isCanSplit(bool bCan);
    void mediaBlockSelectChange();

signals:
    void emitCutOperate();

protected:
    Qt::Orientations dragDirections() const override { return Qt::Horizontal | Qt::Vertical; }
    void mouseLeave() override;
    void forgetGesture() override;

private:
    bool isOnButton(const QPoint &position) const;
    void drag(const QPoint &position);
    void setHovered(bool hovered);

    int m_leftMargin = 0;
    int m_rightMargin = 0;
    bool m_hovered = false;  // and the tool tip was shown
    QPoint m_pressPoint;
    Qt::MouseButton m_heldButton = Qt::NoButton;  // the play control waits for its release
    std::optional<QPoint> m_dragOffset;  // from the middle of the upper edge; none in a click
};
