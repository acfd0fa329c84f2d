#include "QVXMenu.h"

#include "QVXMenuStyle.h"

#include <QFile>

namespace {
QImage markImage(const QString &file)
{
    QImage image = QFile::exists(file) ? QImage(file) : QImage();
    image.setDevicePixelRatio(2.0);
    return image;
}
}  // namespace

QVXMenu::QVXMenu(QWidget *parent)
    : QMenu(parent)
{
    InitMenu();
}

QVXMenu::QVXMenu(const QString &title, QWidget *parent)
    : QMenu(title, parent)
{
    InitMenu();
}

void QVXMenu::InitMenu()
{
    setWindowFlags(Qt::Popup | Qt::FramelessWindowHint);
    setAttribute(Qt::WA_TranslucentBackground);
    m_style = new QVXMenuStyle(this);
    setStyle(m_style);
}

QAction *QVXMenu::addMenu(QVXMenu *menu)
{
    return QMenu::addMenu(menu);
}

QVXMenu *QVXMenu::addMenu(const QString &title)
{
    return addMenu(QIcon(), title);
}

QVXMenu *QVXMenu::addMenu(const QIcon &icon, const QString &title)
{
    auto *menu = new QVXMenu(title, this);
    menu->setIcon(icon);
    addMenu(menu);
    return menu;
}

void QVXMenu::setStyleAttribute(const QVXMenuStyleAttribute *attribute)
{
    m_style->attribute() = *attribute;
}

QVXMenuStyleAttribute *QVXMenu::styleAttribute()
{
    return &m_style->attribute();
}

void QVXMenu::setBackgroundImage(QString file, bool)
{
    styleAttribute()->backgroundImage = QFile::exists(file) ? QImage(file) : QImage();
    update();
}

void QVXMenu::setRadioImage(QString file)
{
    styleAttribute()->radioImage = markImage(file);
}

void QVXMenu::setCheckStateImage(QString checkedFile, QString uncheckedFile)
{
    styleAttribute()->checkedImage = markImage(checkedFile);
    styleAttribute()->uncheckedImage = markImage(uncheckedFile);
}

bool QVXMenu::event(QEvent *event)
{
    // Leaves out what QMenu adds here: Tab as a navigation key and the tool tips of actions. Mouse,
    // keys and sub-menus arrive through the single handlers.
    return QWidget::event(event);
}
