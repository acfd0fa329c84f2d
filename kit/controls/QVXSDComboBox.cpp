#include "QVXSDComboBox.h"

#include "QComboBoxItemDelegate.h"
#include "QVXComboboxStyle.h"

#include <QAbstractItemView>
#include <QLineEdit>

QVXSDComboBox::QVXSDComboBox(QWidget *parent)
    : DrawnComboBox(parent)
    , m_delegate(new QComboBoxItemDelegate(this))
    , m_style(new QVXComboboxStyle(this))
{
    m_delegate->setItemBgColor(Qt::white);
    m_delegate->setSelectedBackgroundColor(QColor(0, 125, 215));
    m_delegate->setItemTextColor(Qt::black);
    m_delegate->setSelectTextColor(Qt::white);
    m_delegate->setFont(font());
    setItemDelegate(m_delegate);
    setStyle(m_style);
    connect(this, qOverload<int>(&QComboBox::currentIndexChanged), m_delegate,
            &QComboBoxItemDelegate::changeIndex);
    InitMacStyle();
}

QVXSDComboBox::~QVXSDComboBox()
{
    // The style is a child as the popup is, and would otherwise go first.
    setStyle(nullptr);
}

void QVXSDComboBox::InitMacStyle()
{
    if (lineEdit())
        lineEdit()->show();
    view()->setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
}

void QVXSDComboBox::setTextColor(QColor color)
{
    QVXBaseRectImageDraw::setTextColor(color, color, color, color);
    m_textColor = color;
    m_disabledTextColor = color;
    dressLineEdit();
}

void QVXSDComboBox::setTextColor(QColor normal, QColor hover, QColor pressed, QColor disabled)
{
    QVXBaseRectImageDraw::setTextColor(normal, hover, pressed, disabled);
    m_textColor = normal;
    m_disabledTextColor = disabled;
    QPalette colors = palette();
    colors.setColor(QPalette::Text, normal);
    colors.setColor(QPalette::Disabled, QPalette::Text, disabled);
    setPalette(colors);
    dressLineEdit();
}

QColor QVXSDComboBox::lineEditColor() const
{
    return isEnabled() ? m_textColor : m_disabledTextColor;
}

void QVXSDComboBox::setItemTextColor(QColor text, QColor selectedText)
{
    m_delegate->setItemTextColor(text);
    m_delegate->setSelectTextColor(selectedText);
}

void QVXSDComboBox::setItemBgColor(QColor color)
{
    m_delegate->setItemBgColor(color);
}

void QVXSDComboBox::setItemSelectedColor(QColor color)
{
    m_delegate->setSelectedBackgroundColor(color);
}

void QVXSDComboBox::setItemTextMargins(int left, int top, int right, int bottom)
{
    m_delegate->setDrawTextMargins(left, top, right, bottom);
}

void QVXSDComboBox::setItemHeight(int height)
{
    m_delegate->setItemHeight(height);
}

void QVXSDComboBox::setItemFont(const QFont &font)
{
    m_delegate->setFont(font);
}

void QVXSDComboBox::setItemWidth(int width)
{
    m_style->setItemWidth(width);
}

void QVXSDComboBox::setItemBorder(int width, QColor color)
{
    // Qt may go on drawing the frame of a popup by the style that was there before the rule.
    m_style->setViewBorder(width, color);
    setStyleRule(QStringLiteral("QComboBox QAbstractItemView{background-color:gray; border: "),
                 QStringLiteral("%1px solid %2").arg(width).arg(color.name()), QStringLiteral("}"));
}
