#pragma once

#include "QVXMenuStyleAttribute.h"

#include <QMenu>

class QVXMenuStyle;

/// Popup menu of the whole application, drawn by a style of its own from plain attributes. Except
/// for `setBackgroundImage` no setter repaints: set them before the menu is shown.
class QVXMenu : public QMenu
{
    Q_OBJECT

public:
    explicit QVXMenu(QWidget *parent = nullptr);
    explicit QVXMenu(const QString &title, QWidget *parent = nullptr);

    /// Gives the menu a new style with the default look, as it has at first.
    void InitMenu();

    QAction *addMenu(QVXMenu *menu);
    /// The new sub-menu has the default look, not that of this menu.
    QVXMenu *addMenu(const QString &title);
    QVXMenu *addMenu(const QIcon &icon, const QString &title);

    /// Takes a copy.
    void setStyleAttribute(const QVXMenuStyleAttribute *attribute);
    /// The live record, for changing in place.
    QVXMenuStyleAttribute *styleAttribute();

    /// Nine-grid that the frame is drawn from. An unreadable file means no picture, here and below.
    void setBackgroundImage(QString file, bool stretch = true);
    void setRadioImage(QString file);
    void setCheckStateImage(QString checkedFile, QString uncheckedFile);

    void setFrameWidth(int width) { styleAttribute()->frameWidth = width; }
    void setFrameColor(QColor color) { styleAttribute()->frameColor = color; }
    void setAreaColor(QColor color) { styleAttribute()->areaColor = color; }
    void setSeparatorColor(QColor color) { styleAttribute()->separatorColor = color; }
    void setItemColor(QColor color) { styleAttribute()->itemColor = color; }
    void setItemTextColor(QColor color) { styleAttribute()->itemTextColor = color; }
    void setItemSelectColor(QColor color) { styleAttribute()->itemSelectColor = color; }
    void setItemTextSelectColor(QColor color) { styleAttribute()->itemTextSelectColor = color; }
    void setItemEabledColor(QColor color) { styleAttribute()->itemDisabledColor = color; }
    void setItemTextEabledColor(QColor color) { styleAttribute()->itemTextDisabledColor = color; }
    void setItemWidth(int width) { styleAttribute()->itemWidth = width; }
    void setItemHeight(int height) { styleAttribute()->itemHeight = height; }

protected:
    bool event(QEvent *event) override;

private:
    QVXMenuStyle *m_style = nullptr;  // child
};
