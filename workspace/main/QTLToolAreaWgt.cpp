#include "QTLToolAreaWgt.h"

#include "QVXBaseButton.h"
#include "QVXProjectPath.h"
#include "TimelineColors.h"

#include <QPainter>

QTLToolAreaWgt::QTLToolAreaWgt(QWidget *parent)
    : QWidget(parent)
    , m_addTrack(new QVXBaseButton(this))
{
    setAttribute(Qt::WA_StyledBackground);
    InitBtn();
}

void QTLToolAreaWgt::InitBtn()
{
    m_addTrack->setButtonImage(QVXProjectPath::getResourcePath("image/Toolbar/btn_add_track.png"),
                               true);
    connect(m_addTrack, &QVXBaseButton::clicked, this, &QTLToolAreaWgt::emitOnBtnAddTrack);
    retranslateUi();
}

void QTLToolAreaWgt::retranslateUi()
{
    m_addTrack->setToolTip(tr("Add Track"));
}

void QTLToolAreaWgt::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    m_addTrack->move(width() / 2 - m_addTrack->width() / 2,
                     height() / 2 - m_addTrack->height() / 2);
}

void QTLToolAreaWgt::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setPen(TimelineColors::kRule);
    painter.drawLine(width() - 1, 0, width() - 1, height());
    painter.drawLine(0, height() - 1, width() - 1, height() - 1);
}
