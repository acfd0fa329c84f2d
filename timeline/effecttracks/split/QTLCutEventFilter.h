#pragma once

#include "QTLBaseTrackViewEventFilter.h"

class QTLCutBtnDrawWgt;

/// Lets the split button on the play head be clicked, to split the selected blocks, and dragged, to
/// move the play head; and enables it while there is something to split.
class QTLCutEventFilter : public QTLBaseTrackViewEventFilter
{
    Q_OBJECT

public:
    explicit QTLCutEventFilter(QWidget *trackView);
    ~QTLCutEventFilter() override;

    /// The button, which the overlay of lines owns; null without one.
    QTLCutBtnDrawWgt *cutBtnWgt() const;
    void setButtonImage(const QString &path);
    void setToolTip(const QString &text);
    /// Shows or hides the button.
    void setCutOperateEnable(bool enable);
    bool cutEnable() const;

public slots:
    void isCanSplit(bool bCan);
    void mediaBlockSelectChange();

signals:
    void emitCutOperate();
};
