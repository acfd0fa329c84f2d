#include "FusionProxyStyle.h"

#include <QWidget>

FusionProxyStyle::FusionProxyStyle(QWidget *control)
    : QProxyStyle(QStringLiteral("Fusion"))
{
    setParent(control);
}
