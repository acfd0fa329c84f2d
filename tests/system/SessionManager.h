#pragma once

#include <QByteArray>
#include <QObject>

/// A desktop's part in a log-out, for one program at a time.
class SessionManager : public QObject
{
public:
    enum Answer {
        NoAnswer,
        Agrees,
        Refuses,
    };

    SessionManager();

    /// Where a program finds it, for the variable SESSION_MANAGER.
    const QByteArray &address() const { return m_address; }

    /// Asks the program whether the session may end. Without `mayAsk` it must not ask the user.
    void logOut(bool mayAsk = true);
    /// To the last question.
    Answer answer() const { return m_answer; }
    /// The session goes on, since another program has refused.
    void cancelLogOut();
    void endSession();

private:
    struct Callbacks;

    void listen();

    QByteArray m_address;
    void *m_program = nullptr;  // its connection, which the library owns
    Answer m_answer = NoAnswer;
    bool m_refuses = false;  // which is an answer once the program has also saved its state
};
