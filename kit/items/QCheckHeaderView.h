#pragma once

#include <QColor>
#include <QHeaderView>
#include <QList>
#include <QPixmap>

class QVXCheckBox;

/// Header drawn from pictures, with a check box in one column that shows the combined check state
/// of the rows and asks for all of them to be checked or unchecked. Whoever builds a view connects
/// `checkChange` with the model's `OnStateChanged(bool)` (or the sort model's `setAllItemCheck`)
/// and the model's `itemCheckChange` with `OnStateChanged` here.
class QCheckHeaderView : public QHeaderView
{
    Q_OBJECT

public:
    explicit QCheckHeaderView(Qt::Orientation orientation, QWidget *parent = nullptr);

    void setCheckState(Qt::CheckState state);
    Qt::CheckState getCheckState() const;
    void setTristate(bool on);
    bool isTristate() const;
    void setCheckVisable(bool visible);
    bool getCheckVisable() const;
    void setCheckboxEnable(bool enable);
    bool checkboxEnable() const;
    void setCheckImage(QString checked, QString unchecked, QString partiallyChecked);
    /// Offset inside the section; y -1 centres the box.
    void setCheckPos(int x, int y);
    void setCheckInColumn(int column);

    /// Whether a click on the column's section sorts.
    void setSortEnable(int column, bool enable);
    bool sortEnable(int column) const { return !m_unsortedColumns.contains(column); }

    /// These answer whether the picture could be read; without one the old picture is dropped, and
    /// without a background the header looks like any other. The background also fixes the height.
    bool setBackgroundImage(QString path);
    bool setSlipImage(QString path);           // between the sections
    bool setSelBackgroundImage(QString path);  // of the pressed section
    bool setOrderFlagsImage(QString path);     // arrow of the ascending order, double density
    /// Distance of the sort arrow from the section's right edge.
    void setOrderRightWidth(int width) { m_arrowInset = width; }

    void setTextColor(QColor color) { m_textColor = color; }
    QColor getTextColor() const { return m_textColor; }

public slots:
    /// Shows the combined check state of the rows: 0 none, 1 some, 2 all.
    void OnStateChanged(int state);

signals:
    void checkChange(bool checkAll);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void paintSection(QPainter *painter, const QRect &rect, int logicalIndex) const override;

protected slots:
    void OnClickCheckBox();

private:
    void placeCheckBox(const QRect &section) const;
    void drawText(QPainter *painter, const QRect &section, int logicalIndex) const;
    void drawArrow(QPainter *painter, const QRect &section) const;

    QPixmap m_background;
    QPixmap m_separator;
    QPixmap m_pressedBackground;
    QPixmap m_ascendingArrow;
    QPixmap m_descendingArrow;
    QColor m_textColor{0, 0, 0};
    int m_arrowInset = 3;
    int m_pressedSection = -1;
    QList<int> m_unsortedColumns;

    QVXCheckBox *m_checkBox;  // child
    QPoint m_checkPos{5, -1};
    int m_checkColumn = 0;
};
