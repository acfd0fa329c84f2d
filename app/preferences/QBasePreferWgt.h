#pragma once

#include "QVXWidget.h"

class QLabel;

/// A page of the preferences. It shows the stored values when it is made and writes those that
/// changed when the dialog is accepted.
class QBasePreferWgt : public QVXWidget
{
    Q_OBJECT

public:
    explicit QBasePreferWgt(QWidget *parent = nullptr);

    virtual void retranslateUi() {}
    virtual void saveSetting() = 0;
    virtual QString getTagName() const = 0;
    /// Least height in pixels.
    virtual int getWgtHeight() const = 0;
    /// Shows the defaults; only `saveSetting` stores them.
    virtual void resetDefault() = 0;

    /// Whether files can be made in a folder.
    static bool isWritableDir(const QString &dir);

protected:
    /// The page's heading, with a rule to its right. Further calls have no effect.
    void addTitleLab(const QString &text, int pixelSize);
    const QLabel *titleLab() const { return m_title; }
    /// To the right of its neighbour, usually a label.
    static void placeAfter(const QWidget *neighbour, QWidget *control, int gap = 8);

    void paintEvent(QPaintEvent *event) override;

private:
    QLabel *m_title = nullptr;
};
