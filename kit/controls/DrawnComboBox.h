#pragma once

#include "QVXBaseRectImageDraw.h"
#include "WheelSteps.h"

#include <QComboBox>
#include <QMargins>

class QVXBaseButton;

/// What the drawn combo boxes share: the closed box is painted from pictures once it has a
/// background image, and an image button takes the place of the drop arrow. The popup's look is
/// patched through style-sheet rules, which are kept as one text.
class DrawnComboBox : public QComboBox, public QVXBaseRectImageDraw
{
    Q_OBJECT

public:
    explicit DrawnComboBox(QWidget *parent = nullptr);

    /// Removes the first rule that starts with `begin`, up to the next `end` (without one, only
    /// `begin`). False when there is no such rule.
    static bool cutStyleString(QString &text, QString begin, QString end);

    /// A missing file leaves the box as Qt draws it.
    virtual void setBackgroundImage(QString file);

    /// The drop button: a strip of four cells, from which it takes its size. With `keepSize` it is
    /// only moved, else also stretched to the right and bottom margins.
    void setButtonImage(QString file, bool keepSize);
    void setButtonKeepSize(bool keepSize);
    bool buttonKeepSize() const { return m_buttonKeepsSize; }
    /// A left or top margin below 0 is computed the next time the box is shown or resized, and
    /// stays as it was computed then.
    void setBtnMargins(int left, int top, int right, int bottom);
    void setBtnMargins(const QMargins &margins);

    /// The line edit stays visible.
    void setEditable(bool editable);

    /// Text and tool tip of the closed box.
    virtual void setShowText(QString text);

public slots:
    void showPopup() override;
    void drawTextChange(QString text) { setShowText(text); }

signals:
    void emitShowPopup();
    void emitClicked();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void changeEvent(QEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;

    QVXBaseButton *imageButton() const { return m_button; }
    /// Text colour of the line edit in a box with a background image.
    virtual QColor lineEditColor() const = 0;
    void dressLineEdit();

    /// Takes the rule `begin` + `value` + `end` into the style sheet, in place of a former one.
    void setStyleRule(const QString &begin, const QString &value, const QString &end);

private:
    void applyStyle();
    void placeButton();
    void placeLineEdit();
    bool isOnBox(const QMouseEvent &event) const;

    QVXBaseButton *m_button = nullptr;  // child
    QMargins m_buttonMargins{-1, -1, 0, 0};
    bool m_buttonKeepsSize = true;
    WheelSteps m_wheelSteps;
    ulong m_pressTime = 0;  // milliseconds, on the clock of the mouse events
    QString m_styleText;
};
