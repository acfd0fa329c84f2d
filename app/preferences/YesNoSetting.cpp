#include "YesNoSetting.h"

#include "QVXProjectSetting.h"

namespace {

QString textOf(bool on)
{
    return on ? QStringLiteral("Y") : QStringLiteral("N");
}

}  // namespace

bool YesNoSetting::isOn() const
{
    const QString stored =
        QVXProjectSetting::GetItemValue(QLatin1String(group), QLatin1String(key), QString())
            .trimmed();
    return stored.compare(textOf(!usually), Qt::CaseInsensitive) == 0 ? !usually : usually;
}

void YesNoSetting::store(bool on) const
{
    QVXProjectSetting::SetItemValue(QLatin1String(group), QLatin1String(key), textOf(on));
}
