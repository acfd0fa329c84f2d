#include "QDataStorage.h"

#include <algorithm>
#include <cstring>

template <class T>
void QDataStorage::store(const std::string &key, T value)
{
    m_values[key].assign(reinterpret_cast<const char *>(&value), sizeof value);
    valueStored(key);
}

template <class T>
T QDataStorage::load(const std::string &key) const
{
    T value{};
    const auto found = m_values.find(key);
    if (found != m_values.end())  // a shorter value fills the low bytes only
        std::memcpy(&value, found->second.data(), std::min(sizeof value, found->second.size()));
    return value;
}

void QDataStorage::setStringValue(const std::string &key, const std::string &value)
{
    m_values[key] = value;
    valueStored(key);
}

void QDataStorage::setIntValue(const std::string &key, int value)
{
    store(key, value);
}

void QDataStorage::setInt64Value(const std::string &key, qint64 value)
{
    store(key, value);
}

void QDataStorage::setBoolValue(const std::string &key, bool value)
{
    store(key, static_cast<unsigned char>(value));
}

void QDataStorage::setDoubleValue(const std::string &key, double value)
{
    store(key, value);
}

std::string QDataStorage::getStringValue(const std::string &key) const
{
    const auto found = m_values.find(key);
    return found == m_values.end() ? std::string() : found->second;
}

int QDataStorage::getIntValue(const std::string &key) const
{
    return load<int>(key);
}

qint64 QDataStorage::getInt64Value(const std::string &key) const
{
    return load<qint64>(key);
}

bool QDataStorage::getBoolValue(const std::string &key) const
{
    return load<unsigned char>(key) != 0;
}

double QDataStorage::getDoubleValue(const std::string &key) const
{
    return load<double>(key);
}

void QDataStorage::valueStored(const std::string &) {}
