#include "QSearchSubtitleDlg.h"

#include "PlaceBeside.h"
#include "QInitCtrlStyle.h"
#include "QVXBaseButton.h"
#include "QVXCheckBox.h"
#include "QVXLineEdit.h"
#include "QVXProjectPath.h"

#include <QLabel>

QSearchSubtitleDlg::QSearchSubtitleDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_label(new QLabel(this))
    , m_text(new QVXLineEdit(this))
    , m_cancel(new QVXBaseButton(this))
    , m_next(new QVXBaseButton(this))
    , m_previous(new QVXBaseButton(this))
    , m_ignoreCase(new QVXCheckBox(this))
{
    QInitCtrlStyle::InitBg2(this);
    setFixedSize(437, 180);
    addClosingBtn();
    initControls();
    OnTextChange(QString());

    connect(m_next, &QVXBaseButton::clicked, this, &QSearchSubtitleDlg::OnBtnSearch);
    connect(m_previous, &QVXBaseButton::clicked, this, &QSearchSubtitleDlg::OnBtnSearch);
    connect(m_cancel, &QVXBaseButton::clicked, this, &QWidget::close);
    connect(m_text, &QLineEdit::textChanged, this, &QSearchSubtitleDlg::OnTextChange);
    connect(m_ignoreCase, &QVXCheckBox::clicked, this, &QSearchSubtitleDlg::OnChkNote);
}

void QSearchSubtitleDlg::initControls()
{
    QInitCtrlStyle::InitLabel(m_label, 13);
    QInitCtrlStyle::InitLineEdit(m_text, 318, 22);
    QInitCtrlStyle::InitCheckBox(m_ignoreCase);
    QInitCtrlStyle::InitVXButton(m_cancel, 75, 24);
    QInitCtrlStyle::InitVXButton1(m_next, 75, 24);
    QInitCtrlStyle::InitVXButton(m_previous, 93, 24);
    m_previous->setButtonImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/Menu/btn_left.png"), true);
    m_previous->resize(93, 24);

    m_label->setText(tr("Find text:"));
    m_ignoreCase->setText(tr("Case Insensitive"));
    m_ignoreCase->setChecked(true);
    m_cancel->setText(tr("Cancel"));
    m_next->setText(tr("Find Next"));
    m_previous->setText(tr("Find Previous"));

    m_next->setDefault(true);
    m_previous->setAutoDefault(true);
    m_cancel->setAutoDefault(true);
    setTabOrder(m_text, m_ignoreCase);
    setTabOrder(m_ignoreCase, m_previous);
    setTabOrder(m_previous, m_next);
    setTabOrder(m_next, m_cancel);
}

void QSearchSubtitleDlg::OnTextChange(QString text)
{
    const bool enabled = !text.trimmed().isEmpty();
    m_ignoreCase->setEnabled(enabled);
    m_next->setEnabled(enabled);
    m_previous->setEnabled(enabled);
}

void QSearchSubtitleDlg::OnBtnSearch()
{
    const bool next = sender() == m_next;
    if (next || sender() == m_previous)
        emit emitSearchSubtitle(m_text->text().trimmed(), m_ignoreCase->isChecked(), next);
}

void QSearchSubtitleDlg::OnChkNote()
{
    m_next->setEnabled(true);
    m_previous->setEnabled(true);
}

void QSearchSubtitleDlg::resetControlLocation()
{
    QVXStandardDialog::resetControlLocation();
    m_text->move(91, 44);
    m_label->adjustSize();
    placeBeside(m_text, m_label, m_text->x() - 10 - m_label->width());
    m_ignoreCase->move(m_text->x(), m_text->geometry().bottom() + 15);

    m_cancel->move(width() - 21 - m_cancel->width(), bandTop(m_cancel));
    m_next->move(m_cancel->x() - 33 - m_next->width(), m_cancel->y());
    m_previous->move(m_next->x() - 10 - m_previous->width(), m_next->y());
}
