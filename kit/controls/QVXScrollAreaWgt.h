#pragma once

#include <QWidget>

class QScrollArea;
class QVBoxLayout;

/// A column of widgets that scrolls vertically and fills this widget.
class QVXScrollAreaWgt : public QWidget
{
    Q_OBJECT

public:
    explicit QVXScrollAreaWgt(QWidget *parent = nullptr);

    /// Takes the widget into the column, below the others; its minimum size is kept.
    void addItemWgt(QWidget *item);
    QScrollArea *scrollArea() const { return m_area; }

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QScrollArea *m_area;
    QVBoxLayout *m_column;
};
