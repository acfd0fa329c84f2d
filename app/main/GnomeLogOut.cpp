#include "GnomeLogOut.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>

namespace {

const QString kManager = QStringLiteral("org.gnome.SessionManager");
const QString kClient = QStringLiteral("org.gnome.SessionManager.ClientPrivate");

}  // namespace

bool GnomeLogOut::isGnome()
{
    return qgetenv("XDG_CURRENT_DESKTOP").split(':').contains("GNOME");
}

GnomeLogOut::GnomeLogOut(std::function<bool()> hasWorkToLose, QObject *parent)
    : QObject(parent)
    , m_hasWorkToLose(std::move(hasWorkToLose))
{
    QDBusMessage call =
        QDBusMessage::createMethodCall(kManager, QStringLiteral("/org/gnome/SessionManager"),
                                       kManager, QStringLiteral("RegisterClient"));
    call << QString() << QString();  // neither a desktop file nor started by the session
    QDBusConnection::sessionBus().callWithCallback(call, this, SLOT(OnRegistered(QDBusObjectPath)));
}

void GnomeLogOut::OnRegistered(const QDBusObjectPath &client)
{
    m_client = client.path();
    QDBusConnection bus = QDBusConnection::sessionBus();
    bus.connect(kManager, m_client, kClient, QStringLiteral("QueryEndSession"), this,
                SLOT(OnQueryEndSession(uint)));
    bus.connect(kManager, m_client, kClient, QStringLiteral("EndSession"), this, SLOT(agree()));
}

void GnomeLogOut::OnQueryEndSession(uint flags)
{
    constexpr uint kForced = 1;
    if (flags & kForced || !m_hasWorkToLose())
        agree();
}

void GnomeLogOut::agree()
{
    QDBusMessage answer = QDBusMessage::createMethodCall(kManager, m_client, kClient,
                                                         QStringLiteral("EndSessionResponse"));
    answer << true << QString();
    QDBusConnection::sessionBus().send(answer);
}
