#pragma once

#include "DrawnComboBox.h"
#include "QComboBoxItemAttribute.h"

class QListWidget;
class QVXComboBoxItem;

/// Combo box whose popup shows a widget of its own for each row. That list comes with the
/// background image: set it before the items. Without one the items are Qt's.
class QVXComboBox : public DrawnComboBox
{
    Q_OBJECT

public:
    explicit QVXComboBox(QWidget *parent = nullptr);

    /// Editable with a hidden line edit, as the box is at first: its popup then opens when the
    /// mouse is released.
    void InitMacStyle();

    void setBackgroundImage(QString file) override;
    void setButtonImage(QString file, bool keepSize);
    void setEditable(bool editable);

    void addItem(const QString &text, const QVariant &data = QVariant());
    void addItem(const QImage *image, const QString &text, const QVariant &data = QVariant());
    void insertItem(int index, const QString &text, const QVariant &data = QVariant());
    void insertItem(int index, const QImage *image, const QString &text,
                    const QVariant &data = QVariant());
    void addItems(const QStringList &texts);
    void insertItems(int index, const QStringList &texts);
    void removeItem(int index);
    void setItemText(int index, const QString &text);

    /// Of the closed box. The rows follow until they get colours of their own.
    void setTextColor(QColor color);
    void setTextColor(QColor normal, QColor hover, QColor pressed, QColor disabled);
    /// The rows follow until `setItemFont`.
    void setFont(const QFont &font);

    void setItemHeight(int height);
    int itemHeight() const { return m_itemHeight; }
    /// Until it is set the rows are as wide as the box or the longest text.
    void setItemWidth(int width);
    int itemWidth() const { return m_itemWidth; }
    void setItemBorder(int width, QColor color);
    void setItemBgColor(QColor color);
    void setItemHoverColor(QColor color);
    QColor itemHoverColor() const { return m_attribute.hoverColor; }
    void setItemSelectedColor(QColor color);
    void setItemAlignment(Qt::Alignment alignment);
    void setItemSpacing(int spacing, QColor color);
    void setSeparatorColor(QColor color);
    void setItemTextMargins(int left, int top, int right, int bottom);
    void setItemIconRect(QRect rect);
    void setItemFont(const QFont &font);
    void setItemTextColor(QColor color);
    void setItemTextColor(QColor normal, QColor hover, QColor pressed, QColor disabled);

    /// Place of the widgets that are embedded in rows.
    void setItemWidgtPos(QPoint position);
    QPoint itemWidgtPos() const { return m_attribute.widgetPosition; }
    QWidget *getItemWidgt(int index) const;
    bool IsValid(int index) const;
    /// A line below the last row, or below the given one.
    void addSeparator();
    void setItemSeparator(int index, bool on);

    /// Moves the popup sideways and puts it directly below the box. (0, 0) leaves it to Qt.
    void setPopupOffestPoint(QPoint offset) { m_popupOffset = offset; }

public slots:
    void showPopup() override;
    void hidePopup() override;
    /// Gives the line edit the text colour of the rows.
    void changeEditColor(QString) { dressLineEdit(); }
    void currentIndexChangeSlot(int) {}

protected:
    void keyPressEvent(QKeyEvent *event) override;

    /// For subclasses: a row was made, or is about to go.
    virtual void AddItemWidget(QVXComboBoxItem *, int /*index*/) {}
    virtual void removeItemWidgt(QVXComboBoxItem *) {}

    QColor lineEditColor() const override { return m_itemTextColors[0]; }

private:
    void makeList();
    QVXComboBoxItem *rowWidget(int index) const;
    template <typename Function>
    void forEachRow(Function function) const;
    void pushAttribute() const;
    void resetItemSize();
    int calcItemMaxWidth() const;
    void applyItemWidth(int width);
    void applyItemTextColors(QColor normal, QColor hover, QColor pressed, QColor disabled);

    QListWidget *m_list = nullptr;  // the box's view
    QComboBoxItemAttribute m_attribute;
    int m_itemHeight = 19;
    int m_itemWidth = 0;
    bool m_automaticWidth = true;
    int m_itemBorderWidth = 0;
    QRect m_itemIconRect;
    QMargins m_itemTextMargins{1, 1, 1, 1};
    QFont m_itemFont;
    bool m_itemFontSet = false;
    QColor m_itemTextColors[4]{Qt::black, Qt::black, Qt::black, Qt::black};
    bool m_itemTextColorsSet = false;
    QPoint m_popupOffset;
};
