#pragma once

#include <QWidget>

/// The transparent surface over the picture. Each event becomes a signal with the size of the
/// widget.
class QVXGOGestureWidget : public QWidget
{
    Q_OBJECT

public:
    explicit QVXGOGestureWidget(QWidget *parent = nullptr);

signals:
    /// Draw before returning.
    void emitGesturePaintEvent(QPainter *painter, QSize size);
    void emitGestureMouseMovePoint(QMouseEvent *event, QSize size);
    void emitGestureMousePressPoint(QPoint pressPoint, QSize size);
    void emitGestureMouseRelease(QSize size);
    void emitDeleteSeletedGestureData();
    void emitKeyPressEvent(QKeyEvent *event);
    void emitKeyReleaseEvent(QKeyEvent *event);
    void emitFocusOutEvent(QFocusEvent *event);
    // Positions are fractions of the widget. The receiver accepts the events or not.
    void emitDragEnterEvent(QDragEnterEvent *event, QPointF pos);
    void emitDragLeaveEvent(QDragLeaveEvent *event);
    void emitDragMoveEvent(QDragMoveEvent *event, QPointF pos);
    void emitDropEvent(QDropEvent *event, QPointF pos);

protected:
    bool event(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    QPointF fraction(const QPoint &position) const;
};
