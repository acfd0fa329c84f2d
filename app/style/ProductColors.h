#pragma once

#include <QColor>

/// The colours that the program's surfaces share.
namespace ProductColors {

inline const QColor ink(18, 18, 18);      // texts
inline const QColor grey(200, 200, 200);  // disabled texts
inline const QColor hint(153, 153, 153);  // texts in empty places
inline const QColor white(255, 255, 255);
inline const QColor blue(0, 105, 191);         // what is selected, below white text
inline const QColor lightBlue(176, 210, 237);  // frames
inline const QColor bar(240, 243, 250);        // toolbars and menu bar
inline const QColor rule(222, 223, 227);       // lines on bars
inline const QColor dialogRule(239, 239, 241);

}  // namespace ProductColors
