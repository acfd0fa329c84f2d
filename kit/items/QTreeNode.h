#pragma once

#include "IBaseChunk.h"

#include <vector>

/// A state that callers may attach to a node; the node only keeps it.
enum tagNodeState : int {
    NodeStateNone = 0,
    NodeStateFirst = 1,
    NodeStateSecond = 2,
};

/// A record in a tree: ordered children, and counters of checked, file and deleted nodes that every
/// change pushes up to the root. GUI thread only.
///
/// Children are never owned: whoever builds a tree removes and deletes its nodes. A "file" is a
/// node that counts by itself, such as a block of a timeline; other nodes pass on what lies below
/// them.
class QTreeNode : public IBaseChunk
{
public:
    enum class ChildChange {
        Appended,  // joined as the last child
        Removed,   // left; only the pointer may still be used
        Value,     // a value by which the parent may order its children
        List,      // anything else, the child may be null
    };

    /// `parent` is only remembered: the node joins its children with one of the adding functions.
    explicit QTreeNode(std::string name = std::string(), int columns = 1,
                       QTreeNode *parent = nullptr, bool withMutex = false);
    ~QTreeNode() override;

    /// Selects how checked nodes are counted: corrected (true), or the first way, which counts
    /// nodes without a parent too late. To be set before any node is checked.
    static void useCorrectVersion(bool correct);

    void SetCheck(int state) override;

    /// Stores only known states.
    virtual void setNodeState(tagNodeState state);
    virtual tagNodeState getNodeState() const { return m_nodeState; }
    virtual void setItemName(std::string name) { m_itemName = std::move(name); }
    virtual std::string getItemName() const { return m_itemName; }
    /// Moves the node's share of the counters; the lists of children stay as they are.
    virtual void setParent(QTreeNode *parent);
    virtual QTreeNode *getParent() const { return m_parent; }
    virtual void setExpanded(bool expanded);
    virtual bool getExpanded() const;
    virtual void setIsFile(bool file);
    virtual bool isFile() const;

    virtual int getChildrenCount() const { return int(m_children.size()); }
    /// Null outside the list.
    virtual QTreeNode *getChildren(unsigned int index) const;
    virtual QTreeNode *getChildren(unsigned int row, unsigned int column) const;
    virtual void addChildren(QTreeNode *child);
    /// Into a list kept in order of the sort values. A child with an equal value goes last when
    /// ascending, first when descending.
    virtual void addChildrenSort(QTreeNode *child, bool ascending);
    /// Appends when `index` lies outside the list.
    virtual void insertChildren(QTreeNode *child, int index);
    /// False when `child` is none of the children. The flag has no effect.
    virtual bool removeChildNote(QTreeNode *child, bool flag = false);
    virtual void removeAllchildren();
    /// Leaves row and column as they are.
    virtual void getChildRowColumn(QTreeNode *, int & /*row*/, int & /*column*/) const {}
    /// -1 for a node that is no child.
    virtual int indexOf(const QTreeNode *child) const;
    /// Everything below the node, but not the node itself.
    virtual void setCheckAllItem(bool checked);
    /// 2 all (also without children), 1 some, 0 none.
    virtual int getCheckStateForChild() const;

    // The same for the children that were valid when they were added.
    virtual int getValidChildrenCount() const { return int(m_validChildren.size()); }
    virtual int indexOfValid(const QTreeNode *child) const;
    virtual QTreeNode *getValidChildren(unsigned int index) const;
    virtual QTreeNode *getValidChildren(unsigned int row, unsigned int column) const;
    virtual void setCheckAllValidItem(bool checked);
    virtual int getValidCheckStateForChild() const;

    /// A second node that this one stands for.
    virtual void setDataNode(QTreeNode *node) { m_dataNode = node; }
    virtual QTreeNode *getDataNode() const { return m_dataNode; }

    /// The list itself. Who changes it directly goes round the counters and reports the change with
    /// `childChanged(nullptr, ChildChange::List)`.
    std::vector<IBaseChunk *> *getChildrenList() { return &m_children; }
    const std::vector<IBaseChunk *> *getChildrenList() const { return &m_children; }

    /// Keeps an index over the children in step; a node without one ignores it.
    virtual void childChanged(QTreeNode *child, ChildChange change);

    int getCheckCount() const { return m_checkCount; }
    int getFileCount() const { return m_fileCount; }
    int getDeleteFileCount() const { return m_deleteCount; }
    // These add to the node and to all its ancestors.
    void addCheckCount(int count);
    void addFileCount(int count);
    void addDeleteCount(int count);

    bool getIsValid() const { return m_isValid; }
    void setIsValid(bool valid) { m_isValid = valid; }
    /// Changes only the list of valid children.
    void addValidItem(QTreeNode *child);
    void removeAllValidItem() { m_validChildren.clear(); }
    /// Whether `index` lies inside `list`.
    bool checkupValid(int index, const std::vector<IBaseChunk *> *list) const;

private:
    void countAdded(QTreeNode *child);
    void addFileShare(const QTreeNode *child, int sign);

    static bool m_bNewCorrect;

    std::string m_itemName;
    int m_columns;
    tagNodeState m_nodeState = NodeStateNone;
    QTreeNode *m_parent;              // not owned
    QTreeNode *m_dataNode = nullptr;  // not owned
    std::vector<IBaseChunk *> m_children;
    std::vector<IBaseChunk *> m_validChildren;
    bool m_isValid = true;
    int m_checkCount = 0;
    int m_fileCount = 0;
    int m_deleteCount = 0;
};
