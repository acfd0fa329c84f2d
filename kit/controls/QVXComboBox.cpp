#include "QVXComboBox.h"

#include "QVXBaseButton.h"
#include "QVXComboBoxItem.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QListWidget>

#include <algorithm>

QVXComboBox::QVXComboBox(QWidget *parent)
    : DrawnComboBox(parent)
    , m_itemFont(font())
{
    setWindowFlags(Qt::FramelessWindowHint);
    setTextColor(QPalette().color(QPalette::Text));
    connect(this, qOverload<int>(&QComboBox::currentIndexChanged), this,
            &QVXComboBox::currentIndexChangeSlot);
    InitMacStyle();
    connect(this, &DrawnComboBox::emitShowPopup, this, &QVXComboBox::showPopup);
}

void QVXComboBox::InitMacStyle()
{
    setEditable(true);
    lineEdit()->setReadOnly(true);  // hidden, it must not take text
    lineEdit()->hide();
}

void QVXComboBox::setEditable(bool editable)
{
    DrawnComboBox::setEditable(editable);
    if (!lineEdit())
        return;
    lineEdit()->setReadOnly(false);
    connect(lineEdit(), &QLineEdit::textChanged, this, &QVXComboBox::changeEditColor,
            Qt::UniqueConnection);
}

void QVXComboBox::setBackgroundImage(QString file)
{
    DrawnComboBox::setBackgroundImage(file);
    if (isCustomDraw())
        makeList();
}

void QVXComboBox::setButtonImage(QString file, bool keepSize)
{
    DrawnComboBox::setButtonImage(file, keepSize);
    if (imageButton())
        connect(imageButton(), &QPushButton::clicked, this, &DrawnComboBox::emitClicked);
}

void QVXComboBox::makeList()
{
    if (m_list)
        return;
    m_list = new QListWidget;
    setModel(m_list->model());
    setView(m_list);
}

// Items

void QVXComboBox::addItem(const QString &text, const QVariant &data)
{
    insertItem(count(), text, data);
}

void QVXComboBox::addItem(const QImage *image, const QString &text, const QVariant &data)
{
    insertItem(count(), image, text, data);
}

void QVXComboBox::insertItem(int index, const QString &text, const QVariant &data)
{
    if (m_list)
        insertItem(index, nullptr, text, data);
    else
        QComboBox::insertItem(index, text, data);
}

void QVXComboBox::addItems(const QStringList &texts)
{
    insertItems(count(), texts);
}

void QVXComboBox::insertItems(int index, const QStringList &texts)
{
    for (const QString &text : texts)
        insertItem(index++, text);
}

void QVXComboBox::insertItem(int index, const QImage *image, const QString &text,
                             const QVariant &data)
{
    makeList();
    if (m_itemWidth == 0)
        m_itemWidth = width();
    auto *item = new QListWidgetItem(text);
    item->setData(Qt::UserRole, data);
    item->setSizeHint(QSize(m_itemWidth, m_itemHeight));

    auto *row = new QVXComboBoxItem(nullptr, item);
    row->setItemAttribute(m_attribute);
    row->setDrawTextMargins(m_itemTextMargins);
    row->setFont(m_itemFont);
    row->setTextColor(m_itemTextColors[0], m_itemTextColors[1], m_itemTextColors[2],
                      m_itemTextColors[3]);
    if (image) {
        row->setRectIcon(*image);
        row->setIconRect(m_itemIconRect);
    }
    m_list->insertItem(index, item);
    m_list->setItemWidget(item, row);
    AddItemWidget(row, index);
    if (m_list->count() == 1)
        drawTextChange(text);
}

void QVXComboBox::removeItem(int index)
{
    if (!m_list) {
        QComboBox::removeItem(index);
        return;
    }
    if (!IsValid(index))
        return;
    if (QVXComboBoxItem *row = rowWidget(index)) {
        removeItemWidgt(row);
        delete row;
    }
    delete m_list->takeItem(index);
}

void QVXComboBox::setItemText(int index, const QString &text)
{
    QComboBox::setItemText(index, text);
    if (IsValid(index) && index == currentIndex())
        drawTextChange(text);
}

// Rows

QVXComboBoxItem *QVXComboBox::rowWidget(int index) const
{
    return IsValid(index) ? qobject_cast<QVXComboBoxItem *>(m_list->itemWidget(m_list->item(index)))
                          : nullptr;
}

template <typename Function>
void QVXComboBox::forEachRow(Function function) const
{
    for (int index = 0; IsValid(index); ++index) {
        if (QVXComboBoxItem *row = rowWidget(index))
            function(row);
    }
}

void QVXComboBox::pushAttribute() const
{
    forEachRow([this](QVXComboBoxItem *row) { row->setItemAttribute(m_attribute); });
}

bool QVXComboBox::IsValid(int index) const
{
    return m_list && index >= 0 && index < m_list->count();
}

QWidget *QVXComboBox::getItemWidgt(int index) const
{
    const QVXComboBoxItem *row = rowWidget(index);
    return row ? row->getWidgt() : nullptr;
}

void QVXComboBox::addSeparator()
{
    setItemSeparator(count() - 1, true);
}

void QVXComboBox::setItemSeparator(int index, bool on)
{
    if (QVXComboBoxItem *row = rowWidget(index))
        row->setSeparatorHeight(on ? 1 : 0);
}

void QVXComboBox::setItemWidgtPos(QPoint position)
{
    m_attribute.widgetPosition = position;
    forEachRow([position](QVXComboBoxItem *row) { row->setWidgtPos(position); });
}

// Look

void QVXComboBox::setTextColor(QColor color)
{
    QVXBaseRectImageDraw::setTextColor(color, color, color, color);
    dressLineEdit();
}

void QVXComboBox::setTextColor(QColor normal, QColor hover, QColor pressed, QColor disabled)
{
    QVXBaseRectImageDraw::setTextColor(normal, hover, pressed, disabled);
    if (!m_itemTextColorsSet)
        applyItemTextColors(normal, hover, pressed, disabled);
    dressLineEdit();
}

void QVXComboBox::setItemTextColor(QColor color)
{
    setItemTextColor(color, color, color, color);
}

void QVXComboBox::setItemTextColor(QColor normal, QColor hover, QColor pressed, QColor disabled)
{
    m_itemTextColorsSet = true;
    applyItemTextColors(normal, hover, pressed, disabled);
    dressLineEdit();
}

void QVXComboBox::applyItemTextColors(QColor normal, QColor hover, QColor pressed, QColor disabled)
{
    const QColor colors[] = {normal, hover, pressed, disabled};
    std::copy(std::begin(colors), std::end(colors), m_itemTextColors);
    forEachRow([&](QVXComboBoxItem *row) { row->setTextColor(normal, hover, pressed, disabled); });
}

void QVXComboBox::setFont(const QFont &font)
{
    DrawnComboBox::setFont(font);
    if (m_itemFontSet)
        return;
    setItemFont(font);
    m_itemFontSet = false;
}

void QVXComboBox::setItemFont(const QFont &font)
{
    m_itemFontSet = true;
    m_itemFont = font;
    forEachRow([&font](QVXComboBoxItem *row) { row->setFont(font); });
}

void QVXComboBox::setItemHeight(int height)
{
    m_itemHeight = height;
}

void QVXComboBox::setItemAlignment(Qt::Alignment alignment)
{
    m_attribute.alignment = alignment;
    pushAttribute();
}

void QVXComboBox::setItemSpacing(int spacing, QColor color)
{
    m_attribute.spacing = spacing;
    m_attribute.spacingColor = color;
    pushAttribute();
}

void QVXComboBox::setSeparatorColor(QColor color)
{
    m_attribute.separatorColor = color;
    pushAttribute();
}

void QVXComboBox::setItemTextMargins(int left, int top, int right, int bottom)
{
    m_itemTextMargins = QMargins(left, top, right, bottom);
    forEachRow([this](QVXComboBoxItem *row) { row->setDrawTextMargins(m_itemTextMargins); });
}

void QVXComboBox::setItemIconRect(QRect rect)
{
    m_itemIconRect = rect;
    forEachRow([&rect](QVXComboBoxItem *row) { row->setIconRect(rect); });
}

void QVXComboBox::setItemBgColor(QColor color)
{
    m_attribute.backgroundColor = color;
    pushAttribute();
    setStyleRule(QStringLiteral("QListView::item {background: "), color.name(),
                 QStringLiteral(";}"));
}

void QVXComboBox::setItemHoverColor(QColor color)
{
    m_attribute.hoverColor = color;
    m_attribute.hoverColorSet = true;
    pushAttribute();
    setStyleRule(QStringLiteral("QListView::item:hover {background: "), color.name(),
                 QStringLiteral(";}"));
}

void QVXComboBox::setItemSelectedColor(QColor color)
{
    m_attribute.selectedColor = color;
    pushAttribute();
    setStyleRule(QStringLiteral("QListView::item:selected{background-color: "), color.name(),
                 QStringLiteral(";}"));
}

void QVXComboBox::setItemBorder(int width, QColor color)
{
    m_itemBorderWidth = width;
    setStyleRule(QStringLiteral("QComboBox QAbstractItemView{background-color:gray; border: "),
                 QStringLiteral("%1px solid %2").arg(width).arg(color.name()), QStringLiteral("}"));
}

void QVXComboBox::setItemWidth(int width)
{
    m_automaticWidth = false;
    applyItemWidth(width);
}

void QVXComboBox::applyItemWidth(int width)
{
    m_itemWidth = width;
    setStyleRule(QStringLiteral("QComboBox QAbstractItemView { min-height: 10px; min-width: "),
                 QString::number(width), QStringLiteral("px}"));
}

// Popup

void QVXComboBox::keyPressEvent(QKeyEvent *event)
{
    // Qt takes the hidden line edit for one that wants the blank.
    if (event->key() == Qt::Key_Space && lineEdit() && lineEdit()->isHidden())
        showPopup();
    else
        DrawnComboBox::keyPressEvent(event);
}

void QVXComboBox::showPopup()
{
    resetBtnState();
    resetItemSize();
    DrawnComboBox::showPopup();

    QWidget *popup = view()->window();
    const int top = mapToGlobal(QPoint()).y();
    // Without room below the box the popup stands above it, and stays there.
    if (!m_popupOffset.isNull() && popup->y() >= top)
        popup->move(popup->x() + m_popupOffset.x(), top + height());
    if (m_list)
        m_list->scrollToTop();
}

void QVXComboBox::hidePopup()
{
    if (m_list)
        m_list->scrollToTop();
    DrawnComboBox::hidePopup();
}

void QVXComboBox::resetItemSize()
{
    if (!m_list)
        return;
    if (m_automaticWidth || m_itemWidth == 0) {
        const int width = calcItemMaxWidth();
        if (width != m_itemWidth)
            applyItemWidth(width);
    }
    // The current row follows the mouse, unless that has a colour of its own. To be set each time:
    // a style sheet switches it on again.
    m_list->setMouseTracking(!m_attribute.hoverColorSet);

    const int rows = m_list->count();
    const int spacing = m_attribute.spacing;
    for (int index = 0; index < rows; ++index) {
        QVXComboBoxItem *row = rowWidget(index);
        int height = m_itemHeight;
        if (index > 0)
            height += spacing / 2;
        if (index + 1 < rows)
            height += (spacing + 1) / 2;
        if (row) {
            height += row->separatorHeight();
            row->setFixedWidth(m_itemWidth);
        }
        m_list->item(index)->setSizeHint(QSize(m_itemWidth, height));
    }
}

int QVXComboBox::calcItemMaxWidth() const
{
    int width = this->width() - 2 * m_itemBorderWidth;
    for (int index = 0; IsValid(index); ++index) {
        if (const QVXComboBoxItem *row = rowWidget(index))
            width = std::max(width, row->calcItemWidth(itemText(index), m_itemFont));
    }
    return width;
}
