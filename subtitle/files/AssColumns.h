#pragma once

#include <QStringView>

#include <array>
#include <vector>

/// Finds the wanted fields in the lines of an ASS section, whose order a "Format:" line gives.
/// `Count` is the number of wanted fields; their names are lower case without blanks.
template <int Count>
class AssColumns
{
public:
    using Names = std::array<const char *, Count>;

    /// `format` is the list of names after "Format:".
    AssColumns(const Names &names, QStringView format)
        : m_names(names)
    {
        setFormat(format);
    }

    void setFormat(QStringView format)
    {
        m_places.fill(-1);
        m_columns = 0;
        while (m_columns < kMaxColumns) {
            const auto comma = format.indexOf(QLatin1Char(','));
            const QString name = (comma < 0 ? format : format.left(comma))
                                     .toString()
                                     .simplified()
                                     .toLower()
                                     .remove(QLatin1Char(' '));
            for (int i = 0; i < Count; ++i) {
                if (m_places[i] < 0 && name == QLatin1String(m_names[i]))
                    m_places[i] = m_columns;
            }
            ++m_columns;
            if (comma < 0)
                break;
            format = format.mid(comma + 1);
        }
    }

    /// Takes a line apart; the last field keeps its commas. False when fields are missing.
    bool split(QStringView line)
    {
        m_fields.clear();
        while (static_cast<int>(m_fields.size()) < m_columns - 1) {
            const auto comma = line.indexOf(QLatin1Char(','));
            if (comma < 0)
                break;
            m_fields.push_back(line.left(comma));
            line = line.mid(comma + 1);
        }
        m_fields.push_back(line);
        return static_cast<int>(m_fields.size()) == m_columns;
    }

    /// Empty when the line has no such field.
    QStringView operator[](int field) const
    {
        const int place = m_places[field];
        return place >= 0 && place < static_cast<int>(m_fields.size()) ? m_fields[place]
                                                                       : QStringView();
    }

private:
    static constexpr int kMaxColumns = 64;

    Names m_names;
    std::array<int, Count> m_places;
    int m_columns = 0;
    std::vector<QStringView> m_fields;
};
