#pragma once

#include <QVector>

/// The effect media types that a block accepts when an effect is dragged onto it. Copied by value.
class QTLEffectAcceptTypeMgr
{
public:
    /// Replaces the numbers of `target`, which may be null.
    void copyListToMgr(QTLEffectAcceptTypeMgr *target) const;
    /// A number may stand in the list more than once; `removeType` takes out the first.
    void addType(int type) { m_types.append(type); }
    void removeType(int type) { m_types.removeOne(type); }
    bool findType(int type) const { return m_types.contains(type); }
    bool isEmpty() const { return m_types.isEmpty(); }
    int count() const { return m_types.size(); }
    void reset() { m_types.clear(); }

private:
    QVector<int> m_types;
};
