#pragma once

#include <cstring>

/// Looks things up in a provider's table with what an outside caller hands in: every name may be
/// null and every index wrong, and the answer is then null, 0 or false.
///
/// A `Row` has `name`, `paramCount` and the array `params`, whose descriptors have a `name`. The
/// row without a name ends the table.
template <class Row>
class ParamTable
{
public:
    constexpr explicit ParamTable(Row *rows)
        : m_rows(rows)
    {
    }

    int count() const
    {
        int count = 0;
        while (m_rows[count].name)
            ++count;
        return count;
    }

    const char *name(int index) const
    {
        return index >= 0 && index < count() ? m_rows[index].name : nullptr;
    }

    /// The first row for which `matches(row)` holds.
    template <class Predicate>
    Row *find(Predicate matches) const
    {
        for (Row *row = m_rows; row->name; ++row) {
            if (matches(*row))
                return row;
        }
        return nullptr;
    }

    /// The first row of exactly this name.
    Row *row(const char *name) const
    {
        return find([name](const Row &row) { return name && std::strcmp(row.name, name) == 0; });
    }

    int paramCount(const char *name) const
    {
        const Row *found = row(name);
        return found ? found->paramCount : 0;
    }

    /// The place of a parameter, given by index or by name, in a row; -1 when there is none.
    static int paramIndex(const Row *row, int index)
    {
        return row && index >= 0 && index < row->paramCount ? index : -1;
    }

    static int paramIndex(const Row *row, const char *paramName)
    {
        for (int index = 0; row && paramName && index < row->paramCount; ++index) {
            if (std::strcmp(row->params[index].name, paramName) == 0)
                return index;
        }
        return -1;
    }

    /// A field of the descriptor `key`, an index or a name: `get("Blur", 0, &Param::minValue)`.
    template <class Key, class Param, class Value>
    Value get(const char *name, Key key, Value Param::*field) const
    {
        const Row *found = row(name);
        const int index = paramIndex(found, key);
        return index < 0 ? Value() : found->params[index].*field;
    }

    template <class Key, class Param>
    bool set(const char *name, Key key, double Param::*field, double value) const
    {
        Row *found = row(name);
        const int index = paramIndex(found, key);
        if (index >= 0)
            found->params[index].*field = value;
        return index >= 0;
    }

private:
    Row *m_rows;
};
