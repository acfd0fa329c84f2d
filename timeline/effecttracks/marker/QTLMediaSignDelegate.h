#pragma once

#include "QTLBasePrivateCommonApi.h"
#include "QTLMediaSignDrawAttribute.h"

#include <QImage>
#include <QObject>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTimeSignInfo;
class QTrackOptionItem;

/// Draws the markers of a block: a tag for each, along its top.
class QTLMediaSignDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLMediaSignDelegate(QObject *parent);
    ~QTLMediaSignDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);

    /// Strip of four cells at double pixel density, of which the first is drawn at rest and the
    /// second for a selected marker. An unreadable file changes nothing.
    void setSignBtnImage(const QString &path);
    QTLMediaSignDrawAttribute *signDrawAttribute() { return &m_attribute; }
    void setSignDrawAttribute(const QTLMediaSignDrawAttribute &attribute);

    int signButtonWidth() const;
    int signButtonHeight() const;
    /// The whole tag in the viewport. Only what lies inside `blockRect` is drawn.
    QRect signRect(const QRect &blockRect, const QMediaBlockChunk &block,
                   const QTimeSignInfo &sign) const;

private:
    QImage m_image;
    QTLMediaSignDrawAttribute m_attribute;
};
