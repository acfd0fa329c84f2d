#pragma once

#include "QVXStandardDialog.h"

class QToolTipWgt;
class QVXTextEdit;

/// Takes a text of which each line becomes a subtitle. New subtitles have a common length and lie
/// end to end, so the video has room for a certain number of lines; what is beyond it shows red and
/// must go before the dialog accepts.
class QTextToSubtitles : public QVXStandardDialog
{
    Q_OBJECT

public:
    /// `duration` of the video in milliseconds, here and below.
    explicit QTextToSubtitles(qint64 duration, QWidget *parent = nullptr);

    void setMaxLineCount(qint64 duration);
    /// The lines that fit.
    QString effectText() const { return m_acceptedText; }
    /// There is something to lose.
    bool hasText() const;

    void resetControlLocation() override;

public slots:
    void textChange(QString text);
    /// Finds the lines that fit and shows the others red.
    void changeEditColor();
    void OnBtnCancel() { reject(); }
    void OnBtnOk();
    /// Every way out but OK leads here. Asks before a text is lost.
    void reject() override;

private:
    void initControls();
    void initTextEdit();

    QVXTextEdit *m_edit;
    QVXBaseButton *m_ok;
    QVXBaseButton *m_cancel;
    QToolTipWgt *m_help;
    int m_maxLineCount = 0;
    QString m_acceptedText;
    QString m_excessText;
};

/// Index of the separator (of one character) that ends the n-th segment of the text, counted from
/// 1 and without the blank ones; -1 when there is none.
int indexOfNthStr1(const QString &text, const QString &separator, unsigned int n);
