#include "QTLCutEventFilter.h"

#include "QTLCutBtnDrawWgt.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

QTLCutEventFilter::QTLCutEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
{
    InstallEventFilter();
    connect(this->trackView(), &QTrackView::emitIsCanSplit, this, &QTLCutEventFilter::isCanSplit);
}

QTLCutEventFilter::~QTLCutEventFilter() = default;

QTLCutBtnDrawWgt *QTLCutEventFilter::cutBtnWgt() const
{
    return trackView()->timelineWgt()->findChild<QTLCutBtnDrawWgt *>();
}

void QTLCutEventFilter::setButtonImage(const QString &path)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setButtonImage(path);
}

void QTLCutEventFilter::setToolTip(const QString &text)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setToolTip(text);
}

void QTLCutEventFilter::setCutOperateEnable(bool enable)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setVisible(enable);
}

bool QTLCutEventFilter::cutEnable() const
{
    const QTLCutBtnDrawWgt *button = cutBtnWgt();
    return button && !button->isHidden();
}

void QTLCutEventFilter::isCanSplit(bool bCan)
{
    if (QTLCutBtnDrawWgt *button = cutBtnWgt())
        button->setCutEnable(bCan);
}

void QTLCutEventFilter::mediaBlockSelectChange()
{
    isCanSplit(trackView()->checkIsSelectInPlayhead());
}
