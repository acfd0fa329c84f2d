#pragma once

#include "QTLAudioDrawAttribute.h"
#include "QTLBasePrivateCommonApi.h"

#include <QObject>
#include <QPainterPath>
#include <QRect>

#include <memory>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTLSpeedRateDelegate;
class QTrackOptionItem;
class QVXStyleButton;

/// Paints the sound of a block: waveform, volume line and fades. Switched off until
/// `setAudioDrawEnable`; the areas are given in any case.
///
/// Colours of its palette, in the Active group:
///   Window       background of the sound of a block with video
///   Link         waveform
///   LinkVisited  volume line under the mouse; the Inactive one elsewhere
///   Mid          fades
///   Button, Shadow  fill and outline of the fade handles
class QTLAudioDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    explicit QTLAudioDelegate(QObject *parent);
    ~QTLAudioDelegate() override;

    /// Volume line and fades. The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    virtual void paintRect(QPainter *painter, const QRect &blockRect, QMediaBlockChunk *block);
    /// The waveform. False when the block has none.
    virtual bool drawAudioData(QPainter *painter, const QRect &blockRect, QMediaBlockChunk *block);

    void setSpeedDelegate(QTLSpeedRateDelegate *delegate) { m_speed = delegate; }
    void setAudioDrawEnable(bool enable) { m_drawEnable = enable; }
    bool getAudioDrawEnable() const { return m_drawEnable; }
    void setAudioDrawAttribute(const QTLAudioDrawAttribute &attribute) { m_attribute = attribute; }
    const QTLAudioDrawAttribute &audioDrawAttribute() const { return m_attribute; }

    /// Four states side by side, at double pixel density. Without one the handles are drawn.
    void setFadeButtonImage(const QString &path);
    int fadeBtnWidth() const;
    int fadeBtnHeight() const;

    /// The part of a block that its sound takes.
    QRect audioDrawRect(const QRect &blockRect, QMediaBlockChunk *block) const;
    /// The part of that in which the volume line moves.
    QRect audioVolumeRect(const QRect &audioRect) const;
    /// Outline of a fade handle whose upper edge has its middle at `point`.
    QPainterPath btnPath(const QPoint &point) const;
    QImage createIconImg(QMediaBlockChunk *block, bool fadeIn) const;

protected:
    virtual void drawAudioFadeArae(QPainter *painter, const QRect &area, QMediaBlockChunk *block);
    virtual void drawAudioVolumeArae(QPainter *painter, const QRect &area, QMediaBlockChunk *block);

private:
    void drawFadeHandle(QPainter &painter, const QPoint &point, QMediaBlockChunk *block,
                        bool fadeIn) const;

    QTLAudioDrawAttribute m_attribute;
    std::unique_ptr<QVXStyleButton> m_fadeButton;  // never shown: painted with its image and size
    bool m_drawEnable = false;
    QTLSpeedRateDelegate *m_speed = nullptr;  // not owned
};
