#pragma once

#include <QtGlobal>

/// Shares the decoded data that blocks show. Whoever makes a controller holds its first reference;
/// every other holder adds one and releases it, and the last release deletes the controller.
class QBaseMediaDataController
{
public:
    explicit QBaseMediaDataController(void *mediaData);
    virtual ~QBaseMediaDataController();

    virtual void *mediaData() { return m_mediaData; }
    /// A controller with a copy of the data, whose first reference is the caller's; may be null.
    virtual QBaseMediaDataController *mediaClone() = 0;
    virtual bool compare(QBaseMediaDataController &other);
    virtual void addRef();
    virtual void release();

private:
    Q_DISABLE_COPY(QBaseMediaDataController)

    void *m_mediaData;
    quint32 m_references = 1;
};
