#include "QTreeNode.h"

#include <algorithm>

namespace {

using NodeList = std::vector<IBaseChunk *>;

constexpr char kHoverKey[] = "b_tree_node_hover";
constexpr char kExpandedKey[] = "Item_expanded_key";
constexpr char kFileKey[] = "Item_is_file_key";
constexpr int kChecked = 2;

/// All members of the lists are nodes; they are lists of records for the item models.
QTreeNode *nodeAt(const NodeList &list, int index)
{
    return index < 0 || index >= int(list.size()) ? nullptr : static_cast<QTreeNode *>(list[index]);
}

int indexIn(const NodeList &list, const IBaseChunk *node)
{
    const auto found = std::find(list.begin(), list.end(), node);
    return found == list.end() ? -1 : int(found - list.begin());
}

bool removeFrom(NodeList &list, const IBaseChunk *node)
{
    // Undo takes away what came last, so that place is looked at first.
    const auto found = !list.empty() && list.back() == node
                           ? std::prev(list.end())
                           : std::find(list.begin(), list.end(), node);
    if (found == list.end())
        return false;
    list.erase(found);
    return true;
}

void insertSorted(NodeList &list, IBaseChunk *node, bool ascending)
{
    const double value = node->getSortValue();
    const auto place = std::partition_point(list.begin(), list.end(), [&](const IBaseChunk *other) {
        return ascending ? other->getSortValue() <= value : other->getSortValue() > value;
    });
    list.insert(place, node);
}

void insertAt(NodeList &list, IBaseChunk *node, int index)
{
    const bool inside = index >= 0 && index < int(list.size());
    list.insert(inside ? list.begin() + index : list.end(), node);
}

int combinedState(const NodeList &list)
{
    int checked = 0;
    for (const IBaseChunk *node : list) {
        const int state = node->GetCheck();
        if (state == 1)
            return 1;
        checked += state == kChecked;
    }
    if (checked == int(list.size()))
        return kChecked;
    return checked > 0 ? 1 : 0;
}

}  // namespace

bool QTreeNode::m_bNewCorrect = false;

QTreeNode::QTreeNode(std::string name, int columns, QTreeNode *parent, bool withMutex)
    : IBaseChunk(withMutex)
    , m_itemName(std::move(name))
    , m_columns(columns)
    , m_parent(parent)
{
    setBoolValue(kHoverKey, false);
    QTreeNode::setIsFile(false);
}

QTreeNode::~QTreeNode() = default;

void QTreeNode::useCorrectVersion(bool correct)
{
    m_bNewCorrect = correct;
}

void QTreeNode::SetCheck(int state)
{
    const int old = GetCheck();
    if (old == state)
        return;
    IBaseChunk::SetCheck(state);
    const int change = (state == kChecked) - (old == kChecked);
    if (change == 0)
        return;
    if (m_bNewCorrect) {
        if (isFile())
            m_checkCount += change;
        if (m_parent)
            m_parent->addCheckCount(change);
    } else if (m_parent && isFile()) {
        addCheckCount(change);
    }
}

void QTreeNode::setNodeState(tagNodeState state)
{
    if (state >= NodeStateNone && state <= NodeStateSecond)
        m_nodeState = state;
}

void QTreeNode::setParent(QTreeNode *parent)
{
    if (m_parent) {
        m_parent->addCheckCount(-m_checkCount);
        m_parent->addFileShare(this, -1);
    }
    m_parent = parent;
    if (m_parent) {
        m_parent->addCheckCount(m_checkCount);
        m_parent->addFileShare(this, 1);
    }
}

void QTreeNode::setExpanded(bool expanded)
{
    setBoolValue(kExpandedKey, expanded);
}

bool QTreeNode::getExpanded() const
{
    return getBoolValue(kExpandedKey);
}

void QTreeNode::setIsFile(bool file)
{
    setBoolValue(kFileKey, file);
}

bool QTreeNode::isFile() const
{
    return getBoolValue(kFileKey);
}

QTreeNode *QTreeNode::getChildren(unsigned int index) const
{
    return nodeAt(m_children, int(index));
}

QTreeNode *QTreeNode::getChildren(unsigned int row, unsigned int column) const
{
    return nodeAt(m_children, int(row * unsigned(m_columns) + column));
}

void QTreeNode::addChildren(QTreeNode *child)
{
    if (!child)
        return;
    m_children.push_back(child);
    if (child->getIsValid())
        m_validChildren.push_back(child);
    countAdded(child);
    childChanged(child, ChildChange::Appended);
}

void QTreeNode::addChildrenSort(QTreeNode *child, bool ascending)
{
    if (!child)
        return;
    insertSorted(m_children, child, ascending);
    insertSorted(m_validChildren, child, ascending);
    countAdded(child);
    childChanged(child, m_children.back() == child ? ChildChange::Appended : ChildChange::List);
}

void QTreeNode::insertChildren(QTreeNode *child, int index)
{
    if (!child)
        return;
    insertAt(m_children, child, index);
    insertAt(m_validChildren, child, index);
    countAdded(child);
    childChanged(child, m_children.back() == child ? ChildChange::Appended : ChildChange::List);
}

bool QTreeNode::removeChildNote(QTreeNode *child, bool)
{
    if (!child)
        return false;
    const bool found = removeFrom(m_children, child);
    if (found) {
        child->setParent(nullptr);
        childChanged(child, ChildChange::Removed);
    }
    removeFrom(m_validChildren, child);
    return found;
}

void QTreeNode::removeAllchildren()
{
    for (IBaseChunk *child : m_children)
        static_cast<QTreeNode *>(child)->setParent(nullptr);
    m_children.clear();
    m_validChildren.clear();
    childChanged(nullptr, ChildChange::List);
}

int QTreeNode::indexOf(const QTreeNode *child) const
{
    return indexIn(m_children, child);
}

void QTreeNode::setCheckAllItem(bool checked)
{
    for (IBaseChunk *record : m_children) {
        auto *child = static_cast<QTreeNode *>(record);
        child->setCheckAllItem(checked);
        child->SetCheck(checked ? kChecked : 0);
    }
}

int QTreeNode::getCheckStateForChild() const
{
    return combinedState(m_children);
}

int QTreeNode::indexOfValid(const QTreeNode *child) const
{
    return indexIn(m_validChildren, child);
}

QTreeNode *QTreeNode::getValidChildren(unsigned int index) const
{
    return nodeAt(m_validChildren, int(index));
}

QTreeNode *QTreeNode::getValidChildren(unsigned int row, unsigned int column) const
{
    return nodeAt(m_validChildren, int(row * unsigned(m_columns) + column));
}

void QTreeNode::setCheckAllValidItem(bool checked)
{
    for (IBaseChunk *record : m_validChildren) {
        auto *child = static_cast<QTreeNode *>(record);
        child->setCheckAllValidItem(checked);
        child->SetCheck(checked ? kChecked : 0);
    }
}

int QTreeNode::getValidCheckStateForChild() const
{
    return combinedState(m_validChildren);
}

void QTreeNode::childChanged(QTreeNode *, ChildChange) {}

void QTreeNode::addCheckCount(int count)
{
    for (QTreeNode *node = this; node; node = node->m_parent)
        node->m_checkCount += count;
}

void QTreeNode::addFileCount(int count)
{
    for (QTreeNode *node = this; node; node = node->m_parent)
        node->m_fileCount += count;
}

void QTreeNode::addDeleteCount(int count)
{
    for (QTreeNode *node = this; node; node = node->m_parent)
        node->m_deleteCount += count;
}

void QTreeNode::addValidItem(QTreeNode *child)
{
    if (child)
        m_validChildren.push_back(child);
}

bool QTreeNode::checkupValid(int index, const std::vector<IBaseChunk *> *list) const
{
    return list && index >= 0 && index < int(list->size());
}

/// Counts a child that has just been put into the lists.
void QTreeNode::countAdded(QTreeNode *child)
{
    if (!m_bNewCorrect)
        addCheckCount(child->m_checkCount);
    if (child->m_parent != this)
        child->setParent(this);
    else  // made with this parent: its checks were counted here as they changed
        addFileShare(child, 1);
}

void QTreeNode::addFileShare(const QTreeNode *child, int sign)
{
    if (child->isFile()) {
        addFileCount(sign);
        if (child->isDeleted())
            addDeleteCount(sign);
    } else {
        addFileCount(sign * child->m_fileCount);
        addDeleteCount(sign * child->m_deleteCount);
    }
}
