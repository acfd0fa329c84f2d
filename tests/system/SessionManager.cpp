#include "SessionManager.h"

#include <QSocketNotifier>

#include <cstdlib>

// These define macros like "Bool", so they come last.
#include <X11/SM/SMlib.h>

namespace {

SessionManager &managerOf(SmPointer pointer)
{
    return *static_cast<SessionManager *>(pointer);
}

/// The test's display is as open as this.
Bool isHostWelcome(char *)
{
    return True;
}

}  // namespace

/// What the library calls for the messages that Qt's programs send.
struct SessionManager::Callbacks
{
    static Status greet(SmsConn program, SmPointer manager, unsigned long *mask,
                        SmsCallbacks *callbacks, char **)
    {
        managerOf(manager).m_program = program;
        *mask = SmsRegisterClientProcMask | SmsInteractRequestProcMask | SmsInteractDoneProcMask |
                SmsSaveYourselfDoneProcMask | SmsCloseConnectionProcMask |
                SmsSetPropertiesProcMask | SmsDeletePropertiesProcMask;
        callbacks->register_client = {registerProgram, manager};
        callbacks->interact_request = {allowInteraction, manager};
        callbacks->interact_done = {endInteraction, manager};
        callbacks->save_yourself_done = {takeAnswer, manager};
        callbacks->close_connection = {forget, manager};
        callbacks->set_properties = {freeProperties, manager};
        callbacks->delete_properties = {freeNames, manager};
        return 1;
    }

    static Status registerProgram(SmsConn program, SmPointer, char *previousId)
    {
        std::free(previousId);
        char *id = SmsGenerateClientID(program);
        SmsRegisterClientReply(program, id);
        std::free(id);
        return 1;
    }

    static void allowInteraction(SmsConn program, SmPointer, int) { SmsInteract(program); }

    static void endInteraction(SmsConn, SmPointer manager, Bool refuses)
    {
        managerOf(manager).m_refuses = refuses;
    }

    static void takeAnswer(SmsConn, SmPointer pointer, Bool)
    {
        SessionManager &manager = managerOf(pointer);
        manager.m_answer = manager.m_refuses ? Refuses : Agrees;
        if (manager.m_refuses)
            manager.cancelLogOut();
    }

    static void forget(SmsConn program, SmPointer manager, int count, char **reasons)
    {
        managerOf(manager).m_program = nullptr;
        SmFreeReasons(count, reasons);
        SmsCleanUp(program);
    }

    static void freeProperties(SmsConn, SmPointer, int count, SmProp **properties)
    {
        for (int i = 0; i < count; ++i)
            SmFreeProperty(properties[i]);
        std::free(properties);
    }

    static void freeNames(SmsConn, SmPointer, int count, char **names)
    {
        SmFreeReasons(count, names);
    }
};

SessionManager::SessionManager()
{
    char error[256] = "";
    if (!SmsInitialize("test", "1", Callbacks::greet, this, isHostWelcome, sizeof error, error))
        qFatal("%s", error);
    IceSetIOErrorHandler(
        [](IceConn) {});  // the library's own ends this program together with the other one
    listen();
}

void SessionManager::listen()
{
    char error[256] = "";
    int count = 0;
    IceListenObj *listeners = nullptr;
    if (!IceListenForConnections(&count, &listeners, sizeof error, error))
        qFatal("%s", error);
    char *address = IceComposeNetworkIdList(count, listeners);
    m_address = address;
    std::free(address);
    for (int i = 0; i < count; ++i) {
        IceListenObj listener = listeners[i];
        IceSetHostBasedAuthProc(listener, isHostWelcome);
        auto *calls = new QSocketNotifier(IceGetListenConnectionNumber(listener),
                                          QSocketNotifier::Read, this);
        connect(calls, &QSocketNotifier::activated, this, [this, listener] {
            IceAcceptStatus status;
            IceConn connection = IceAcceptConnection(listener, &status);
            if (!connection)
                return;
            auto *messages =
                new QSocketNotifier(IceConnectionNumber(connection), QSocketNotifier::Read, this);
            connect(messages, &QSocketNotifier::activated, this, [connection, messages] {
                if (IceProcessMessages(connection, nullptr, nullptr) == IceProcessMessagesSuccess)
                    return;
                messages->setEnabled(false);
                messages->deleteLater();
            });
        });
    }
}

void SessionManager::logOut(bool mayAsk)
{
    m_answer = NoAnswer;
    m_refuses = false;
    SmsSaveYourself(static_cast<SmsConn>(m_program), SmSaveBoth, True,
                    mayAsk ? SmInteractStyleAny : SmInteractStyleNone, !mayAsk);
}

void SessionManager::cancelLogOut()
{
    SmsShutdownCancelled(static_cast<SmsConn>(m_program));
}

void SessionManager::endSession()
{
    SmsDie(static_cast<SmsConn>(m_program));
}
