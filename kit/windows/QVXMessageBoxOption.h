#pragma once

#include <QColor>
#include <QFont>
#include <QPalette>
#include <QString>

/// Texts and look of a message box. Colours of texts stand in the order normal, hover, pressed,
/// disabled; pictures are full paths.
struct QVXMessageBoxOption
{
    QString okText;
    QString cancelText;
    QString yesText;
    QString noText;

    QColor btnTextColor[4] = {Qt::black, Qt::black, Qt::black, Qt::gray};
    QColor defaultBtnTextColor[4] = {Qt::black, Qt::black, Qt::black, Qt::gray};
    QString btnImage;
    QString defaultBtnImage;

    QString bgImage;
    QString closeImage;
    QString iconImage[6];  // by QVXMessageBox::Icon

    QPalette palette;
    QFont titleFont;
    QFont messageFont;

    int topHeight = 22;     // title band
    int bottomHeight = 50;  // button band
    int iconOffset = 0;     // moves icon and message, which are centred between the bands
};
