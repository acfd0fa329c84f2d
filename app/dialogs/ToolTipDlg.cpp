#include "ToolTipDlg.h"

#include "QInitCtrlStyle.h"
#include "QVXProjectPath.h"

#include <QLabel>

ToolTipDlg::ToolTipDlg(QWidget *parent)
    : QVXStandardDialog(parent)
    , m_label(new QLabel(this))
{
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    setBackgroundImage(
        QVXProjectPath::getResourcePath() + QLatin1String("/image/common/toolTip_bg.png"), true);
    setStretchPolicy(0);
    setMoveTopHeight(0);
    QInitCtrlStyle::InitLabel(m_label, 13);
    resetDlg();
}

void ToolTipDlg::setText(const QString &text)
{
    m_label->setText(text);
    resetDlg();
}

void ToolTipDlg::resetDlg()
{
    m_label->adjustSize();
    resize(m_label->width() + 20, m_label->height());
    // Long texts end with an empty line; half of it goes above them.
    const int down = m_label->height() > 40 ? 8 : 0;
    m_label->move(width() / 2 - m_label->width() / 2, height() / 2 - m_label->height() / 2 + down);
}
