#pragma once

#include "QDataStorage.h"

#include <memory>
#include <mutex>
#include <string>

class QChunkControl;

/// The record behind one row of an item view. GUI thread only.
///
/// The check state has Qt's numbers: 0 unchecked, 1 partially checked, 2 checked.
class IBaseChunk : public QDataStorage
{
public:
    /// With `withMutex`, `Lock` and `UnLock` guard whatever the callers agree on; the record itself
    /// never locks.
    explicit IBaseChunk(bool withMutex = false);
    ~IBaseChunk() override;

    virtual void SetCheck(int state);
    virtual int GetCheck() const { return m_checkState; }
    /// Whether the item model may change the check state.
    virtual void setCheckEnable(bool enable) { m_checkEnable = enable; }
    virtual bool getCheckEnable() const { return m_checkEnable; }

    virtual void SetTitle(std::string title) { m_title = std::move(title); }
    virtual std::string GetTitle() const { return m_title; }
    virtual void SetID(int id) { m_id = id; }
    virtual int GetID() const { return m_id; }
    virtual void SetOwner(void *owner) { m_owner = owner; }
    virtual void *GetOwner() const { return m_owner; }
    virtual void setDate(std::string date);
    virtual std::string getDate() const;
    virtual void setHash(std::string hash) { m_hash = std::move(hash); }
    virtual std::string getHash() const { return m_hash; }
    virtual void setLocation(std::string location) { m_location = std::move(location); }
    virtual std::string getLocation() const { return m_location; }
    virtual void setEnable(bool enable) { m_enable = enable; }
    virtual bool getEnable() const { return m_enable; }
    /// What the filter of the sort model looks for.
    virtual void SetFilterId(std::string id) { m_filterId = std::move(id); }
    virtual std::string GetFilterId() const { return m_filterId; }
    virtual void setItemSearchText(std::string text) { m_itemSearchText = std::move(text); }
    virtual std::string getItemSearchText() const { return m_itemSearchText; }
    virtual void setImage(std::string image) { m_image = std::move(image); }
    virtual std::string GetImage() const { return m_image; }
    virtual void setThumbnailImage(std::string image) { m_thumbnailImage = std::move(image); }
    virtual std::string getThumbnailImage() const { return m_thumbnailImage; }
    virtual void SetImageLen(int length) { m_imageLen = length; }
    virtual int GetImageLen() const { return m_imageLen; }
    virtual void setData(void *data) { m_data = data; }
    virtual void *getData() const { return m_data; }
    virtual void setIsDeleted(bool deleted) { m_isDeleted = deleted; }
    virtual bool isDeleted() const { return m_isDeleted; }
    /// Key of `QTreeNode::addChildrenSort`.
    virtual void setSortValue(double value) { m_sortValue = value; }
    virtual double getSortValue() const { return m_sortValue; }
    virtual void setControlShow(bool show) { m_controlShow = show; }
    virtual bool getControlShow() const { return m_controlShow; }
    virtual void setToolTipText(std::string text) { m_toolTipText = std::move(text); }
    virtual std::string getToolTipText() const { return m_toolTipText; }
    virtual void setItemMaskImage(std::string image) { m_itemMaskImage = std::move(image); }
    virtual std::string getItemMakeImage() const { return m_itemMaskImage; }

    /// Clears id, owner and title; everything else stays.
    virtual void Reset();
    virtual bool remove() { return true; }

    void Lock();
    void UnLock();

    /// Columns 0 to 31 can be disabled; all others are always enabled.
    void setColumnEnable(int column, bool enable);
    bool getColumnEnable(int column) const;

    /// Made on the first call, owned by the record.
    QChunkControl *getChunkControl();

protected:
    void valueStored(const std::string &key) override;

private:
    int m_checkState = 0;  // mirrors the stored value: views and timeline ask for it all the time
    int m_id = 0;
    void *m_owner = nullptr;
    bool m_checkEnable = true;
    bool m_enable = true;
    bool m_isDeleted = false;
    bool m_controlShow = true;
    quint32 m_columnEnable = ~0u;  // one bit for each column
    int m_imageLen = 0;
    double m_sortValue = 0.0;
    void *m_data = nullptr;
    std::string m_image;
    std::string m_thumbnailImage;
    std::string m_location;
    std::string m_hash;
    std::string m_title;
    std::string m_filterId;
    std::string m_toolTipText;
    std::string m_itemMaskImage;
    std::string m_itemSearchText;
    std::unique_ptr<std::mutex> m_mutex;
    std::unique_ptr<QChunkControl> m_chunkControl;
};
