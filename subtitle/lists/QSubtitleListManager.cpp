#include "QSubtitleListManager.h"

#include <QPointer>
#include <QThread>

#include <algorithm>
#include <iterator>

std::atomic_bool QSubtitleListManager::IsKeepAllSubtitle{false};

QSubtitleListManager *QSubtitleListManager::getSubtitleListManagerObject(QObject *parent)
{
    static QPointer<QSubtitleListManager> s_registry;
    if (!s_registry)
        s_registry = new QSubtitleListManager(parent);
    return s_registry;
}

QSubtitleListManager::QSubtitleListManager(QObject *parent)
    : QObject(parent)
{
    connect(this, &QSubtitleListManager::emitListsDiscarded, this,
            &QSubtitleListManager::OnListsDiscarded, Qt::QueuedConnection);
}

QSubtitleListManager::~QSubtitleListManager() = default;

int QSubtitleListManager::AddSubtitleList(std::vector<QBaseSubtitleInfo> lines, int index,
                                          QString name)
{
    std::unique_ptr<QSubtitleInfoList> list(new QSubtitleInfoList(std::move(lines)));
    return insert(std::move(list), index, std::move(name));
}

int QSubtitleListManager::AddSubtitleList(std::vector<QBaseSubtitleInfo> lines, int index,
                                          AssFileScriptInfo script, QString name)
{
    std::unique_ptr<QSubtitleInfoList> list(new QSubtitleInfoList(std::move(lines)));
    list->m_script = std::make_unique<AssFileScriptInfo>(std::move(script));
    return insert(std::move(list), index, std::move(name));
}

int QSubtitleListManager::insert(std::unique_ptr<QSubtitleInfoList> list, int index, QString name)
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        const int count = static_cast<int>(m_lists.size());
        if (index < 0 || index > count)
            index = count;
        list->m_name = freeName(name.isEmpty() ? tr("Custom Subtitle") : name);
        m_lists.insert(m_lists.begin() + index, std::move(list));
        renumber();
    }
    emit emitHaveSubtitleList(true);
    return index;
}

void QSubtitleListManager::DeleteItemAt(int index)
{
    Lists removed;
    bool have = false;
    bool selected = false;
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        if (index < 0 || index >= static_cast<int>(m_lists.size()))
            return;
        removed.push_back(std::move(m_lists[index]));
        m_lists.erase(m_lists.begin() + index);
        if (m_current == removed.front().get())
            m_current = nullptr;
        renumber();
        have = !m_lists.empty();
        selected = m_current != nullptr;
    }
    discard(std::move(removed));
    emit emitHaveSubtitleList(have);
    emit emitSelectSubtitleList(selected);
}

void QSubtitleListManager::ClearItems()
{
    Lists removed;
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        removed.swap(m_lists);
        m_current = nullptr;
    }
    discard(std::move(removed));
    emit emitHaveSubtitleList(false);
    emit emitSelectSubtitleList(false);
}

void QSubtitleListManager::discard(Lists removed)
{
    if (removed.empty() || QThread::currentThread() == thread())
        return;
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        std::move(removed.begin(), removed.end(), std::back_inserter(m_discarded));
    }
    emit emitListsDiscarded({});
}

void QSubtitleListManager::OnListsDiscarded()
{
    Lists discarded;  // freed without the lock
    const std::lock_guard<std::mutex> lock(m_mutex);
    discarded.swap(m_discarded);
}

void QSubtitleListManager::setCurItem(int index)
{
    bool selected = false;
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        selected = index >= 0 && index < static_cast<int>(m_lists.size());
        m_current = selected ? m_lists[index].get() : nullptr;
    }
    emit emitSelectSubtitleList(selected);
}

void QSubtitleListManager::setCurItem(QSubtitleInfoList *list)
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        const bool known = std::any_of(m_lists.begin(), m_lists.end(),
                                       [list](const auto &own) { return own.get() == list; });
        if (!known || list == m_current)
            return;
        m_current = list;
    }
    emit emitSelectSubtitleList(true);
}

QSubtitleInfoList *QSubtitleListManager::getCurItem() const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    return m_current;
}

QSubtitleInfoList *QSubtitleListManager::GetItem(int index) const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    return index >= 0 && index < static_cast<int>(m_lists.size()) ? m_lists[index].get() : nullptr;
}

int QSubtitleListManager::GetItemCount() const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    return static_cast<int>(m_lists.size());
}

int QSubtitleListManager::GetItemIndex(QSubtitleInfoList *list) const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    for (std::size_t i = 0; i < m_lists.size(); ++i) {
        if (m_lists[i].get() == list)
            return static_cast<int>(i);
    }
    return -1;
}

std::vector<QSubtitleInfoList *> QSubtitleListManager::listsToExport() const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    std::vector<QSubtitleInfoList *> lists;
    for (const auto &list : m_lists) {
        if (IsKeepAllSubtitle || list.get() == m_current)
            lists.push_back(list.get());
    }
    return lists;
}

bool QSubtitleListManager::hasEditedList() const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    return std::any_of(m_lists.begin(), m_lists.end(),
                       [](const auto &list) { return list->isEdited(); });
}

void QSubtitleListManager::getCurItemResXResY(int &x, int &y) const
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    const AssFileScriptInfo *script = m_current ? m_current->m_script.get() : nullptr;
    const AssFileScriptInfo values = script ? *script : AssFileScriptInfo();
    x = values.playResX;
    y = values.playResY;
}

void QSubtitleListManager::setKeepAllSubtitleList(bool bKeep)
{
    IsKeepAllSubtitle = bKeep;
    emit emitSelectSubtitleList(getCurItem() != nullptr);
}

QString QSubtitleListManager::freeName(const QString &wanted) const
{
    QString name = wanted;
    for (int number = 1; isTaken(name); ++number)
        name = QStringLiteral("%1_%2").arg(wanted, QString::number(number));
    return name;
}

bool QSubtitleListManager::isTaken(const QString &name) const
{
    return std::any_of(m_lists.begin(), m_lists.end(),
                       [&name](const auto &list) { return list->m_name == name; });
}

void QSubtitleListManager::renumber()
{
    for (std::size_t i = 0; i < m_lists.size(); ++i)
        m_lists[i]->m_index = static_cast<int>(i);
}
