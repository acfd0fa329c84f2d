#pragma once

#include <QtGlobal>

#include <map>
#include <string>

/// Values under string keys, kept as raw bytes: an int as 4, a qint64 or double as 8, a bool as 1.
///
/// The store does not remember the type of a key; it is read with the type it was written with.
/// A key that was never written reads as 0, false, 0.0 or an empty string.
class QDataStorage
{
public:
    virtual ~QDataStorage() = default;

    virtual void setStringValue(const std::string &key, const std::string &value);
    virtual void setIntValue(const std::string &key, int value);
    virtual void setInt64Value(const std::string &key, qint64 value);
    virtual void setBoolValue(const std::string &key, bool value);
    virtual void setDoubleValue(const std::string &key, double value);

    virtual std::string getStringValue(const std::string &key) const;
    virtual int getIntValue(const std::string &key) const;
    virtual qint64 getInt64Value(const std::string &key) const;
    virtual bool getBoolValue(const std::string &key) const;
    virtual double getDoubleValue(const std::string &key) const;

protected:
    /// Called after each write. Records that read a key very often mirror it in a plain member.
    virtual void valueStored(const std::string &key);

private:
    template <class T>
    void store(const std::string &key, T value);
    template <class T>
    T load(const std::string &key) const;

    std::map<std::string, std::string> m_values;
};
