#pragma once

#include <QProxyStyle>

/// Base of the styles with which single controls draw themselves. Each stands before a style of its
/// own: a proxy deletes the style it is made over, so it must never get that of the application,
/// and one made over none takes the desktop's, with other sizes on every desktop.
class FusionProxyStyle : public QProxyStyle
{
    Q_OBJECT

public:
    /// `control` is the widget that is drawn; as its child the style outlives every paint.
    explicit FusionProxyStyle(QWidget *control);
};
