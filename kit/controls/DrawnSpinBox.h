#pragma once

#include "FieldKeys.h"
#include "QVXBaseRectImageDraw.h"
#include "SpinArrows.h"

#include <QAbstractSpinBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QWheelEvent>

/// One of Qt's spin boxes before an image strip and with image buttons as arrows; without these it
/// looks as Qt draws it.
template <class SpinBox>
class DrawnSpinBox : public SpinBox, public QVXBaseRectImageDraw
{
public:
    explicit DrawnSpinBox(QWidget *parent)
        : SpinBox(parent)
        , QVXBaseRectImageDraw(this)
        , m_arrows(new SpinArrows(this, [this](int steps) { stepFromArrow(steps); }))
    {
        setTextDrawable(false);  // the inner line edit draws it
    }

    /// A missing file only takes the former strip away.
    void setBackgroundImage(const QString &file)
    {
        if (!QVXBaseRectImageDraw::setBackgroundImage(file))
            return;
        // Only this colour is the line edit's own: all others still come from the spin box.
        QPalette palette;
        palette.setBrush(QPalette::Base, Qt::transparent);
        this->lineEdit()->setPalette(palette);
        // Below a widget with a style sheet it gets that of the spin box instead.
        palette = this->palette();
        palette.setBrush(QPalette::Base, Qt::transparent);
        this->setPalette(palette);
        placeEdit();
    }

    void setUpAndDownBtnImage(const QString &up, const QString &down, bool nineGrid)
    {
        if (m_arrows->setImages(up, down, nineGrid))
            this->setButtonSymbols(QAbstractSpinBox::NoButtons);
        m_arrows->place();
        placeEdit();
    }

    /// Of the inner line edit, which ends at the arrows.
    void setTextMargins(int left, int top, int right, int bottom)
    {
        this->lineEdit()->setTextMargins(left, top, right, bottom);
    }

    void setAlignment(Qt::Alignment alignment)
    {
        SpinBox::setAlignment(alignment);
        QVXBaseRectImageDraw::setAlignment(alignment);
    }
    Qt::Alignment alignment() const { return SpinBox::alignment(); }

protected:
    /// Width at the right edge that belongs to the arrows.
    int arrowMargin() const { return m_arrows->textMargin(); }

    bool event(QEvent *event) override
    {
        if (FieldKeys::isForeignUndo(*event, this->lineEdit()))
            return false;
        return (!this->isReadOnly() && FieldKeys::overrideShortcut(event, true)) ||
               SpinBox::event(event);
    }

    void keyPressEvent(QKeyEvent *event) override
    {
        if (FieldKeys::isRedo(*event) && !this->isReadOnly())
            this->lineEdit()->redo();
        else
            SpinBox::keyPressEvent(event);
    }

    void wheelEvent(QWheelEvent *event) override
    {
        if (isWheelEnabled())
            SpinBox::wheelEvent(event);
        else
            event->ignore();
    }

    void paintEvent(QPaintEvent *event) override
    {
        if (isCustomDraw())
            QVXBaseRectImageDraw::paintEvent(event);
        else
            SpinBox::paintEvent(event);
    }

    void resizeEvent(QResizeEvent *event) override
    {
        SpinBox::resizeEvent(event);
        m_arrows->place();
        placeEdit();
    }

    void changeEvent(QEvent *event) override
    {
        SpinBox::changeEvent(event);
        changeEventDraw(event);
        placeEdit();  // Qt lays it out anew after a change of font or style
    }

    void mousePressEvent(QMouseEvent *event) override
    {
        SpinBox::mousePressEvent(event);
        mousePressEventDraw(event);
    }

    void mouseReleaseEvent(QMouseEvent *event) override
    {
        SpinBox::mouseReleaseEvent(event);
        mouseReleaseEventDraw(event);
    }

    void enterEvent(QEvent *event) override
    {
        SpinBox::enterEvent(event);
        enterEventDraw(event);
    }

    void leaveEvent(QEvent *event) override
    {
        SpinBox::leaveEvent(event);
        leaveEventDraw(event);
    }

private:
    void placeEdit()
    {
        if (isCustomDraw())
            this->lineEdit()->setGeometry(this->rect().adjusted(0, 0, -arrowMargin(), 0));
    }

    void stepFromArrow(int steps)
    {
        const auto direction =
            steps > 0 ? QAbstractSpinBox::StepUpEnabled : QAbstractSpinBox::StepDownEnabled;
        if (this->stepEnabled() & direction)
            this->stepBy(steps);
    }

    SpinArrows *m_arrows;  // a child
};
