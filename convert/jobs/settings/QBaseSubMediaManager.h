#pragma once

#include "CountedObject.h"
#include "QSubMediaSetting.h"

#include <memory>
#include <vector>

/// Owns the records of one kind of sub-media, for all conversions that hold it. It has no lock: it
/// is filled before a job starts and left alone while one runs.
class QBaseSubMediaManager : public CountedObject
{
public:
    virtual void clearMedia() { m_records.clear(); }

    /// Appends a new record of the manager's kind.
    virtual VX_MEDIA_COM::QSubMediaSetting *addMedia() { return nullptr; }

    /// Null outside the list.
    virtual VX_MEDIA_COM::QSubMediaSetting *findMedia(int index);
    virtual int mediaCount() { return int(m_records.size()); }

    /// Writes a record of the manager's kind into the selected slot of an `OrvConvParams`.
    virtual void refreshMediaConfig(void * /*params*/, VX_MEDIA_COM::QSubMediaSetting *) {}

    /// Takes a record over and appends it; null is ignored.
    virtual void addSubMedia(VX_MEDIA_COM::QSubMediaSetting *record);

    void releaseSetting() { clearMedia(); }

protected:
    template <class Record>
    Record *addNew()
    {
        auto *const record = new Record;
        addSubMedia(record);
        return record;
    }

private:
    std::vector<std::unique_ptr<VX_MEDIA_COM::QSubMediaSetting>> m_records;
};
