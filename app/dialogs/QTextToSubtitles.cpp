#include "QTextToSubtitles.h"

#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QToolTipWgt.h"
#include "QVXBaseButton.h"
#include "QVXMessageBox.h"
#include "QVXProjectPath.h"
#include "QVXTextEdit.h"
#include "SubTiTleInfoTransform.h"

#include <QRegularExpression>
#include <QWindow>

#include <algorithm>
#include <limits>

int indexOfNthStr1(const QString &text, const QString &separator, unsigned int n)
{
    int start = 0;
    unsigned int count = 0;
    for (int end = text.indexOf(separator); end >= 0; end = text.indexOf(separator, start)) {
        if (!QStringView(text).mid(start, end - start).trimmed().isEmpty() && ++count == n)
            return end;
        start = end + 1;
    }
    return -1;
}

QTextToSubtitles::QTextToSubtitles(qint64 duration, QWidget *parent)
    : QVXStandardDialog(parent)
    , m_edit(new QVXTextEdit(this))
    , m_ok(new QVXBaseButton(this))
    , m_cancel(new QVXBaseButton(this))
    , m_help(new QToolTipWgt(this))
{
    QInitCtrlStyle::InitBg2(this);
    setDlgTitle(tr("Text to Subtitles"));
    addClosingBtn();
    setFixedSize(430, 530);
    initControls();
    setMaxLineCount(duration);

    connect(m_ok, &QVXBaseButton::clicked, this, &QTextToSubtitles::OnBtnOk);
    connect(m_cancel, &QVXBaseButton::clicked, this, &QTextToSubtitles::OnBtnCancel);
    connect(m_edit, &QVXTextEdit::textChanged, this, &QTextToSubtitles::textChange);
}

void QTextToSubtitles::initControls()
{
    QInitCtrlStyle::InitVXButton1(m_ok, 76, 25);
    m_ok->setText(tr("OK"));
    m_ok->setEnabled(false);
    m_ok->setAutoDefault(true);
    QInitCtrlStyle::InitVXButton(m_cancel, 76, 25);
    m_cancel->setText(tr("Cancel"));
    m_cancel->setAutoDefault(true);

    m_help->setBackgroundImage(QVXProjectPath::getResourcePath() +
                                   QLatin1String("/image/Toolbar/btn_toText_tip.png"),
                               true);
    m_help->setToolTipText(tr("1.Enter or paste the text here to create\n"
                              "subtitles in bulk.\n"
                              "2.Line breaks automatically separate subtitle\n"
                              "blocks.\n"
                              "3.The default length of each subtitle block\n"
                              "can be changed in the Preferences.\n"
                              "4.Text that exceeds the length of the video\n"
                              "will turn red, please delete it while creating\n"
                              "the subtitles.\n"));
    initTextEdit();
}

void QTextToSubtitles::initTextEdit()
{
    QInitCtrlStyle::InitFont(m_edit, 13);
    QInitCtrlStyle::InitPalette(m_edit, QPalette::WindowText, ProductColors::kInk);
    m_edit->setBackgroundImage(QVXProjectPath::getResourcePath() +
                               QLatin1String("/image/Toolbar/edit_text_to.png"));
    m_edit->setEditMargins(5, 2, 5, 2);

    QTextEdit *edit = m_edit->textEdit();
    edit->setPlaceholderText(tr("Enter or paste the text here to create subtitles in bulk."));
    QInitCtrlStyle::InitTextEdit(edit);
}

void QTextToSubtitles::setMaxLineCount(qint64 duration)
{
    m_maxLineCount = int(std::clamp<qint64>(duration / SubTiTleInfoTransform::getCommomDuration(),
                                            0, std::numeric_limits<int>::max()));
    changeEditColor();
}

void QTextToSubtitles::textChange(QString text)
{
    m_ok->setEnabled(!text.remove(QLatin1String("\\n")).trimmed().isEmpty());
    changeEditColor();
}

void QTextToSubtitles::changeEditColor()
{
    QTextEdit *edit = m_edit->textEdit();
    // Word processors have breaks of their own for new rows and pages.
    static const QRegularExpression otherBreaks(QStringLiteral("[\\x0B\\f\\x85]"));
    // Web pages also indent with no-break blanks, which would push a subtitle aside, or have them
    // between all words, which would keep it from wrapping. After a single letter they are meant.
    static const QRegularExpression looseBlanks(
        QStringLiteral("(?<!\\S)\\xA0|\\xA0(?!\\S)|(\\p{L}\\p{M}*){2}\\K\\xA0(?=\\p{L})"),
        QRegularExpression::UseUnicodePropertiesOption);
    const QString text = QVXBaseTextEdit::plainText(edit->document()->toRawText())
                             .replace(otherBreaks, QStringLiteral("\n"))
                             .replace(looseBlanks, QStringLiteral(" "));
    const int end =
        m_maxLineCount > 0 ? indexOfNthStr1(text, QStringLiteral("\n"), m_maxLineCount) : 0;
    m_acceptedText = end < 0 ? text : text.left(end);
    m_excessText = end < 0 ? QString() : text.mid(end).trimmed();

    // Laid over the text: formats in the document would fill the undo list.
    QList<QTextEdit::ExtraSelection> selections;
    if (end >= 0) {
        QTextEdit::ExtraSelection excess;
        excess.format.setForeground(Qt::red);
        excess.cursor = QTextCursor(edit->document());
        excess.cursor.setPosition(end);
        excess.cursor.movePosition(QTextCursor::End, QTextCursor::KeepAnchor);
        selections.append(excess);
    }
    edit->setExtraSelections(selections);
}

bool QTextToSubtitles::hasText() const
{
    return !m_edit->textEdit()->document()->isEmpty();
}

void QTextToSubtitles::OnBtnOk()
{
    if (m_excessText.isEmpty()) {
        accept();
        return;
    }
    QVXMessageBox::ShowMessage(this,
                               tr("The red text has exceeded the subtitle length of the\n"
                                  "video. please delete it and create subtitle again."),
                               QString(), QVXMessageBox::WarningIcon, QVXMessageBox::OkButton);
}

void QTextToSubtitles::reject()
{
    const bool isAsked = hasText();
    if (isAsked &&
        QVXMessageBox::ShowMessage(this,
                                   tr("Cancellation will not retain the text, are you sure\n"
                                      "you want to cancel it anyway?"),
                                   QString(), QVXMessageBox::HelpIcon,
                                   QVXMessageBox::YesNoButtons | QVXMessageBox::YesLosesWork) !=
            QVXMessageBox::YesResult)
        return;
    QVXStandardDialog::reject();
    // The window manager may just be handing the keyboard from the question to this dialog. With
    // both gone it would belong to nobody.
    const QWindow *window = windowHandle();  // none before the dialog has shown
    QWindow *below = isAsked && window ? window->transientParent() : nullptr;
    if (below)
        below->requestActivate();
}

void QTextToSubtitles::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_edit->setGeometry(20, 42, width() - 42, 422);
    m_cancel->move(width() - 21 - m_cancel->width(), bandTop(m_cancel));
    m_ok->move(m_cancel->x() - 20 - m_ok->width(), m_cancel->y());
    m_help->move(26, bandTop(m_help));
}
