#pragma once

#include <QElapsedTimer>
#include <QTableView>
#include <QTimer>

class QBaseDetailsModel;
class QVXBaseSortModel;
class QVXBaseStyleDelegate;

/// Table view that tells its models and its delegate which row lies under the mouse, shows a tip
/// for the cell on which the mouse rests, and reports Return on a selection.
class QVXTableView : public QTableView
{
    Q_OBJECT

public:
    using ToolTipCallBack = QString (*)(const QModelIndex &index);

    explicit QVXTableView(QWidget *parent = nullptr);

    /// These three are only told of the hover row. The owner still sets the view's own model and
    /// delegate, and keeps all of them alive as long as the view.
    void setSourceModel(QBaseDetailsModel *model) { m_sourceModel = model; }
    void setSortModel(QVXBaseSortModel *model) { m_sortModel = model; }
    void setStyleDelegate(QVXBaseStyleDelegate *delegate) { m_styleDelegate = delegate; }

    void SetToolTip(bool on);
    /// Milliseconds for which the mouse rests on a cell before its tip shows.
    void SetToolTipShowTime(int ms) { m_toolTipDelay = ms; }
    /// Supplies the text of the tips for an index of the view's own model.
    void setToolTipCallBack(ToolTipCallBack callBack) { m_toolTipCallBack = callBack; }

    /// Whether the mouse is on a control that the delegate draws into a cell.
    bool mouseIsInCtrlRect() const;
    /// A drag has ended: the next mouse move tells an old position.
    void dragFinish() { m_dragFinished = true; }

public slots:
    virtual bool isReShowToolTipText(int row, int column);
    virtual QString showToolTipText(const QModelIndex &index);

signals:
    void emitCurrentChanged(QModelIndex current);
    void emitEnterSelect();

protected:
    bool event(QEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void startDrag(Qt::DropActions actions) override;

protected slots:
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    void showToolTip(int row, int column);

private slots:
    void OnToolTipTimer();

private:
    void InitView();
    void updateRow(int row);
    void repaintRow(int row);

    QBaseDetailsModel *m_sourceModel = nullptr;
    QVXBaseSortModel *m_sortModel = nullptr;
    QVXBaseStyleDelegate *m_styleDelegate = nullptr;
    int m_hoverRow = -1;
    int m_hoverColumn = -1;
    bool m_dragFinished = false;

    bool m_toolTipOn = false;
    bool m_toolTipShown = false;  // for the cell under the mouse
    int m_toolTipDelay = 1000;
    QTimer m_toolTipTimer;
    QElapsedTimer m_cellEntered;
    ToolTipCallBack m_toolTipCallBack = nullptr;
};
