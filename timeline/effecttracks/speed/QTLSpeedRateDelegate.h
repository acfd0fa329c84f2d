#pragma once

#include "QTLBasePrivateCommonApi.h"
#include "QTLSpeedRateDrawAttribute.h"

#include <QImage>
#include <QObject>
#include <QRect>

#include <memory>

class QMediaBlockChunk;
class QPainter;
class QStyleOptionViewItem;
class QTrackOptionItem;
class QVXStyleButton;
struct SpeedSection;

/// Draws the speed sections as a band across the top of a block, a cell for each. Other painters
/// start below it. Durations in microseconds, rectangles of the viewport.
///
/// Colours of its palette, in the Active group:
///   Window       cell; the Inactive one for a freeze frame
///   LinkVisited  line between cells
///   Link         outline of the selected cell
///   WindowText   label
class QTLSpeedRateDelegate : public QObject, public QTLBasePrivateCommonApi
{
    Q_OBJECT

public:
    using TextCallback = QString (*)(const qint64 &source, const qint64 &play);

    explicit QTLSpeedRateDelegate(QObject *parent);
    ~QTLSpeedRateDelegate() override;

    /// The option's rectangle is that of the block.
    virtual void paint(QPainter *painter, const QStyleOptionViewItem &option,
                       const QTrackOptionItem &item, QMediaBlockChunk *block);
    virtual void paintSelectSection(QPainter *painter, const QStyleOptionViewItem &option,
                                    const QTrackOptionItem &item, QMediaBlockChunk *block);
    virtual void paintText(QPainter *painter, QRect cell, const qint64 &source, const qint64 &play);

    /// Replaces the labels, also in the tip of a drag.
    void setToolTipCallBack(TextCallback callback) { m_textCallback = callback; }
    /// Four states side by side, at double pixel density. The first is drawn behind each label.
    void setSpeedButtonImage(const QString &path);
    const QTLSpeedRateDrawAttribute &speedDrawAtrribute() const { return m_attribute; }
    void setSpeedDrawAtrribute(const QTLSpeedRateDrawAttribute &attribute);

    /// The block has a band: its speed was changed.
    bool showSpeedDraw(const QMediaBlockChunk *block) const;
    /// Height of the band, in pixels.
    int drawRectBottom() const { return m_attribute.heightPx; }
    QRect speedDrawRect(const QRect &blockRect) const;
    /// The cell of the section at a play time; null when there is none or the trims hide it.
    QRect speedSectionRect(QMediaBlockChunk *block, const QRect &band, const qint64 &time) const;
    /// The label with its button, in the middle of a cell.
    QRect getResponseRect(QRect cell, const qint64 &source, const qint64 &play) const;
    /// The room for the button at the right end of that.
    QRect getSpeedBtnRect(QRect rect) const;
    QString getSpeedText(const qint64 &source, const qint64 &play) const;

private:
    QRect cellOf(const QMediaBlockChunk &block, const SpeedSection &section, int top) const;
    int buttonRoom() const;
    void drawButton(QPainter &painter, const QRect &room) const;

    QTLSpeedRateDrawAttribute m_attribute;
    TextCallback m_textCallback = nullptr;
    std::unique_ptr<QVXStyleButton> m_button;  // never shown: gives the width
    QImage m_buttonImage;
};
