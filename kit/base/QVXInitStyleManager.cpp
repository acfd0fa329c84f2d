#include "QVXInitStyleManager.h"

#include <QWidget>

namespace {

QPair<int, QString> keyOf(VX_UI::VXControlStyleType type, const QString &tag)
{
    return {type, tag.isEmpty() ? QStringLiteral("Common") : tag};
}

}  // namespace

QVXInitStyleManager *QVXInitStyleManager::getInstance()
{
    static QVXInitStyleManager manager;
    return &manager;
}

void QVXInitStyleManager::setControlStyleFun(VX_UI::VXControlStyleType type, StyleFunction function,
                                             const QString &tag)
{
    m_functions[keyOf(type, tag)] = function;
}

void QVXInitStyleManager::InitStyle(QWidget *widget, VX_UI::VXControlStyleType type,
                                    const QString &tag, const QString &) const
{
    const auto found = m_functions.find(keyOf(type, tag));
    if (widget && found != m_functions.end() && found->second)
        found->second(widget);
}
