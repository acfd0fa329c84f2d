#pragma once

#include <QCoreApplication>
#include <QFile>

#include <dlfcn.h>

/// Reaches the effect providers and the filter plug-in as a media library does: by the plain names
/// of their functions, at run time.
class OutsideCaller
{
public:
    /// Looks among what the running program exports.
    OutsideCaller()
        : m_handle(dlopen(nullptr, RTLD_NOW))
    {
    }

    /// Looks in the library of this file name, which lies beside the program.
    explicit OutsideCaller(const QString &fileName)
        : m_handle(
              dlopen(QFile::encodeName(QCoreApplication::applicationDirPath() + '/' + fileName),
                     RTLD_NOW | RTLD_NODELETE))
    {
    }

    OutsideCaller(const OutsideCaller &) = delete;
    OutsideCaller &operator=(const OutsideCaller &) = delete;

    ~OutsideCaller()
    {
        if (m_handle)
            dlclose(m_handle);
    }

    /// A function or variable: `find<ISubManager *(int)>("GetSubManager")`. It stays valid after
    /// this object's end. A name that is not exported ends the test.
    template <class Symbol>
    Symbol *find(const char *name) const
    {
        void *symbol = m_handle ? dlsym(m_handle, name) : nullptr;
        if (!symbol)
            qFatal("%s is not exported: %s", name, dlerror());
        return reinterpret_cast<Symbol *>(symbol);
    }

private:
    void *m_handle;
};
