#pragma once

#include <QFile>

/// A file with an advisory lock over all of it. The lock belongs to the process: it ends with it,
/// and also when any other handle of the process to the same file is closed.
class QVXInstanceLockFile : public QFile
{
    Q_OBJECT

public:
    enum LockMode {
        NoLock = 0,
        ReadLock = 1,  // shared
        WriteLock = 2,
    };

    QVXInstanceLockFile() = default;
    explicit QVXInstanceLockFile(const QString &name);
    ~QVXInstanceLockFile() override;

    /// Refuses to truncate: another process may hold the lock. Refuses also what is no file of this
    /// user's: in a shared folder others may have put a link, a pipe or a file of theirs there.
    bool open(QIODevice::OpenMode mode) override;

    /// Replaces the lock held before. Without `block` it fails at once when another process is in
    /// the way.
    bool lock(LockMode mode, bool block = true);
    bool unlock();
    /// After `lock` failed: whether that was because of another instance, which may just have
    /// ended. It was not when the system knows no locks there, or when somebody only reads the
    /// file.
    bool isHeldByInstance() const;

    bool isLocked() const { return m_mode != NoLock; }
    LockMode lockMode() const { return m_mode; }

private:
    LockMode m_mode = NoLock;
};
