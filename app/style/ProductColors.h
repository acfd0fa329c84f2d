#pragma once

#include <QColor>

/// The colours that the program's surfaces share.
namespace ProductColors {

inline const QColor kInk(18, 18, 18);      // texts
inline const QColor kGrey(200, 200, 200);  // disabled texts
inline const QColor kHint(153, 153, 153);  // texts in empty places
inline const QColor kWhite(255, 255, 255);
inline const QColor kBlue(0, 105, 191);         // what is selected, below white text
inline const QColor kLightBlue(176, 210, 237);  // frames
inline const QColor kBar(240, 243, 250);        // toolbars and menu bar
inline const QColor kRule(222, 223, 227);       // lines on bars
inline const QColor kDialogRule(239, 239, 241);

}  // namespace ProductColors
