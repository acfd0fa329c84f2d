#include "QProIndicatorDlg.h"

#include "ProductColors.h"
#include "QInitCtrlStyle.h"
#include "QProgressIndicator.h"

#include <QCloseEvent>
#include <QKeyEvent>
#include <QLabel>

QProIndicatorDlg::QProIndicatorDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_label(new QLabel(this))
    , m_spinner(new QProgressIndicator(this))
{
    m_timer.setInterval(20);
    connect(&m_timer, &QTimer::timeout, this, &QProIndicatorDlg::showTimer);
    Init();
    InitBtn();
}

void QProIndicatorDlg::Init()
{
    setAttribute(Qt::WA_TranslucentBackground);
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    setFixedSize(167, 134);
    setBackgrounColor(Qt::white);
}

void QProIndicatorDlg::InitBtn()
{
    QInitCtrlStyle::InitLabel(m_label, 13);
    QInitCtrlStyle::InitPalette(m_label, QPalette::WindowText, ProductColors::kBlue);
    m_label->setText(tr("Loading..."));
    m_label->adjustSize();

    m_spinner->setColor(ProductColors::kBlue);
    m_spinner->resize(50, 50);
    m_spinner->startAnimation();

    const int spinnerTop = int(height() / 2 - 0.7 * m_spinner->height());
    m_spinner->move(width() / 2 - m_spinner->width() / 2, spinnerTop);
    m_label->move(width() / 2 - m_label->width() / 2, m_spinner->geometry().bottom() + 20);
}

void QProIndicatorDlg::showEvent(QShowEvent *event)
{
    QVXStandardDialog::showEvent(event);
    m_timer.start();
}

void QProIndicatorDlg::showTimer()
{
    m_timer.stop();  // first: the receiver may run an event loop
    emit emitShowDlg();
}

void QProIndicatorDlg::hideEvent(QHideEvent *event)
{
    m_timer.stop();
    QVXStandardDialog::hideEvent(event);
}

void QProIndicatorDlg::keyPressEvent(QKeyEvent *event)
{
    if (m_closableByUser || event->key() != Qt::Key_Escape)
        QVXStandardDialog::keyPressEvent(event);
}

void QProIndicatorDlg::closeEvent(QCloseEvent *event)
{
    if (m_closableByUser || !event->spontaneous())
        QVXStandardDialog::closeEvent(event);
    else
        event->ignore();
}
