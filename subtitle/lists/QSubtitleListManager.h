#pragma once

#include "QSubtitleInfoList.h"

#include <QObject>

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

/// The subtitle lists of the open video and which of them is current.
///
/// Any thread may call it: the import thread fills the registry while the toolbars answer its
/// signals. Signals are sent without the lock held. A list that another thread removes lives on
/// until the registry's own thread is back in its event loop, so a pointer to it stays good within
/// one slot there.
class QSubtitleListManager : public QObject
{
    Q_OBJECT

public:
    /// The one registry, made on the first call, which comes from the GUI thread.
    static QSubtitleListManager *getSubtitleListManagerObject(QObject *parent);

    ~QSubtitleListManager() override;

    /// Set: every list is exported. Clear: only the current one.
    static std::atomic_bool IsKeepAllSubtitle;

    /// Adds a list in front of the one at `index`, or at the end when the index is negative or too
    /// large. An empty name becomes "Custom Subtitle"; a name that is taken gets a number. Returns
    /// the index of the new list.
    int AddSubtitleList(std::vector<QBaseSubtitleInfo> lines, int index, QString name);
    int AddSubtitleList(std::vector<QBaseSubtitleInfo> lines, int index, AssFileScriptInfo script,
                        QString name);
    void DeleteItemAt(int index);
    void ClearItems();

    /// An index out of range leaves no list current.
    void setCurItem(int index);
    /// Ignores null, the current list and lists of which the registry knows nothing.
    void setCurItem(QSubtitleInfoList *list);

    QSubtitleInfoList *getCurItem() const;
    QSubtitleInfoList *GetItem(int index) const;
    int GetItemCount() const;
    int GetItemIndex(QSubtitleInfoList *list) const;
    /// All, or only the current one, if there is one.
    std::vector<QSubtitleInfoList *> listsToExport() const;
    /// Whether a list has edits that no export has written. GUI thread only.
    bool hasEditedList() const;

    /// Script resolution of the current list, 768 x 576 where there is none.
    void getCurItemResXResY(int &x, int &y) const;

public slots:
    void setKeepAllSubtitleList(bool bKeep);

signals:
    /// Whether the registry holds a list.
    void emitHaveSubtitleList(bool bHave);
    /// Whether a list is current.
    void emitSelectSubtitleList(bool bSelect);
    /// To the registry's own thread: another one has removed lists.
    void emitListsDiscarded(QPrivateSignal);

private:
    using Lists = std::vector<std::unique_ptr<QSubtitleInfoList>>;

    explicit QSubtitleListManager(QObject *parent);
    int insert(std::unique_ptr<QSubtitleInfoList> list, int index, QString name);
    void discard(Lists removed);
    void OnListsDiscarded();

    // The following need m_mutex.
    QString freeName(const QString &wanted) const;
    bool isTaken(const QString &name) const;
    void renumber();

    mutable std::mutex m_mutex;
    Lists m_lists;
    Lists m_discarded;  // until the registry's thread frees them
    QSubtitleInfoList *m_current = nullptr;
};
