#pragma once

#include "QVXWidget.h"

/// Row of the subtitle list dialog.
class QBaseSubtitleItemWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QBaseSubtitleItemWgt(QWidget *parent = nullptr);

    /// Place of the list in the registry.
    int getIndex() const { return m_index; }
    void setIndex(int index) { m_index = index; }

    /// Rows are never disabled, so the last colour does not show.
    void setWgtColor(const QColor &normal, const QColor &hover, const QColor &selected,
                     const QColor &disabled);

    virtual void setName(QString name) = 0;
    virtual void setSelected(bool bselect) = 0;
    /// The whole name, also when less of it is shown.
    virtual QString getName() const = 0;

public slots:
    /// Ends renaming when something was typed.
    virtual void finishChangeName() = 0;

signals:
    void emitChangeItemName();
    void emitDeleteItem();
    void emitSelectItem();

protected:
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    int m_index = -1;
    QColor m_normalColor = Qt::white;
    QColor m_hoverColor = Qt::white;
    QColor m_selectedColor = Qt::white;
};
