#pragma once

#include "ButtonCellDelegate.h"

#include <QColor>
#include <QFont>

class QDelegateControl;

/// How a picture fills its rectangle in an icon list.
enum drawPhotoType {
    PhotoOwnSize = 0,  // at its own size in the top left corner
    PhotoStretch = 1,
    PhotoFit = 2,   // whole, centred
    PhotoFill = 3,  // covers the rectangle, the overflow is cut off on both sides
};

/// Delegate for lists of pictures with a caption: background, picture, mask, gradient band,
/// caption, image buttons and a check box, each drawn by a hook that a subclass may replace.
///
/// Roles it reads: display (caption), decoration (a file, or "0x" and the address of a QImage that
/// the model keeps alive; only the program itself may fill it), background, foreground, edit
/// (buttons enabled), user role (file of a mask) and those of `QBaseDetailsModel`.
class QBaseIconListDelegate : public ButtonCellDelegate
{
    Q_OBJECT

public:
    explicit QBaseIconListDelegate(QObject *parent = nullptr);

    void setSelectedBackgroundColor(QColor color) { m_selectedBgColor = color; }
    QColor getSelectedBgColor() const { return m_selectedBgColor; }
    void setFrameWidth(int width) { m_frameWidth = width; }  // of the selected item
    int getFrameWidth() const { return m_frameWidth; }
    void setFrameColor(QColor color) { m_frameColor = color; }
    QColor getFrameColor() const { return m_frameColor; }
    void setFrameMargins(int left, int top, int right, int bottom);
    QMargins getFrameMargins() const { return m_frameMargins; }
    void setHoverFrameWidth(int width) { m_hoverFrameWidth = width; }
    int getHoverFrameWidth() const { return m_hoverFrameWidth; }
    void setHoverFrameColor(QColor color) { m_hoverFrameColor = color; }
    QColor getHoverFrameColor() const { return m_hoverFrameColor; }

    void setImageMargins(int left, int top, int right, int bottom);
    void setImageMargins(const QMargins &margins) { m_imageMargins = margins; }
    QMargins ImageMargins() const { return m_imageMargins; }
    void setImageDrawType(drawPhotoType type) { m_imageDrawType = type; }
    drawPhotoType getImageDrawType() const { return m_imageDrawType; }
    void setImageBgColor(QColor color) { m_imageBgColor = color; }
    QColor getImageBgColor() const { return m_imageBgColor; }
    /// Fill the picture's rectangle even without a picture.
    void setImageBgShow(bool show) { m_imageBgShow = show; }

    void setFont(QFont font) { m_font = font; }
    QFont getFont() const { return m_font; }
    void setSelectTextColor(QColor color) { m_selectedTextColor = color; }
    QColor getSelectTextColor() const { return m_selectedTextColor; }
    void setDrawTextMargins(int left, int top, int right, int bottom);
    void setDrawTextMargins(const QMargins &margins) { m_textMargins = margins; }
    QMargins drawTextMargins() const { return m_textMargins; }
    void setAlignment(Qt::Alignment alignment) { m_alignment = alignment; }
    Qt::Alignment getAlignment() const { return m_alignment; }
    void setTextElideMode(Qt::TextElideMode mode) { m_elideMode = mode; }
    Qt::TextElideMode textElideMode() const { return m_elideMode; }
    /// Band behind the caption, relative to the item; null for none.
    void setTextShadowRect(QRect rect) { m_shadowRect = rect; }
    QRect getTextShadowRect() const { return m_shadowRect; }
    void setShadowGradualColor(QColor first, QColor second, bool vertical);

    void setHideCtrl(bool hide) { m_hideControl = hide; }
    bool isHideCtrl() const { return m_hideControl; }
    void setIndexPress(QModelIndex index) { m_pressedIndex = index; }
    QModelIndex getIndexPress() const { return m_pressedIndex; }

    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override;
    bool editorEvent(QEvent *event, QAbstractItemModel *model, const QStyleOptionViewItem &option,
                     const QModelIndex &index) override;

signals:
    void emitPaintIndex(const QModelIndex &index) const;
    void clickWidgt(const QModelIndex &index);
    /// The user asks for this check state; the delegate itself never changes the record.
    void emitCheckStateChange(const QModelIndex &index, int state);

protected:
    virtual QImage getDrawImage(const QModelIndex &index) const;
    virtual QRect getImgDrawRect(const QStyleOptionViewItem &option,
                                 const QModelIndex &index) const;
    virtual void drawImage(QPainter *painter, const QStyleOptionViewItem &option,
                           const QModelIndex &index) const;
    virtual void DrawBackground(QPainter *painter, const QStyleOptionViewItem &option,
                                const QModelIndex &index) const;
    virtual void DrawTextShadow(QPainter *painter, const QStyleOptionViewItem &option,
                                const QModelIndex &index) const;
    virtual void drawItemText(QPainter *painter, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const;
    virtual void drawControl(QPainter *painter, const QStyleOptionViewItem &option,
                             const QModelIndex &index) const;
    virtual void DrawCheckbox(QPainter *painter, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const;
    virtual bool editorControlEvent(QEvent *event, QAbstractItemModel *model,
                                    const QStyleOptionViewItem &option, const QModelIndex &index);
    /// Draws nothing here: for subclasses, between the background's colour and the frame.
    virtual void DrawItemBackground(QPainter *painter, const QStyleOptionViewItem &option,
                                    const QModelIndex &index) const;
    virtual QColor itemBgColor(const QModelIndex &index) const;

private:
    void drawPhoto(QPainter *painter, const QRect &rect, const QImage &image) const;
    void drawMask(QPainter *painter, const QRect &item, const QString &file) const;
    /// The buttons of the item; null when it has none or hides them.
    QDelegateControl *itemControl(const QModelIndex &index) const;

    QColor m_selectedBgColor{135, 135, 135};
    int m_frameWidth = 0;
    QColor m_frameColor{0, 0, 255};
    QMargins m_frameMargins;
    int m_hoverFrameWidth = 0;
    QColor m_hoverFrameColor{0, 0, 255};

    QMargins m_imageMargins;
    drawPhotoType m_imageDrawType = PhotoFit;
    QColor m_imageBgColor{0, 0, 0};
    bool m_imageBgShow = false;

    QFont m_font;
    QColor m_selectedTextColor{255, 255, 255};
    QMargins m_textMargins{1, 1, 1, 1};
    Qt::Alignment m_alignment = Qt::AlignCenter;
    Qt::TextElideMode m_elideMode = Qt::ElideRight;
    QRect m_shadowRect;
    QColor m_shadowColors[2]{{0, 0, 0, 0}, {0, 0, 0}};
    bool m_shadowVertical = true;

    bool m_hideControl = false;
    QModelIndex m_pressedIndex;
};
