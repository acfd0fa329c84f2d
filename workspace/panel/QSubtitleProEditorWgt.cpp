#include "QSubtitleProEditorWgt.h"

#include "QInitCtrlStyle.h"
#include "QSubtitleProEditorView.h"
#include "QSubtitleToolWgt.h"
#include "QVXScrollAreaWgt.h"
#include "QVXScrollBar.h"

#include <QApplication>
#include <QScrollArea>
#include <QVBoxLayout>

QSubtitleProEditorWgt::QSubtitleProEditorWgt(QWidget *parent)
    : QVXWidget(parent)
    , m_scrollArea(new QVXScrollAreaWgt(this))
    , m_proView(new QSubtitleProEditorView(this))
    , m_toolWgt(new QSubtitleToolWgt(this))
{
    setBackgrounColor(Qt::white);
    m_proView->setMinimumHeight(381);
    m_proView->setFixedWidth(376);
    m_scrollArea->addItemWgt(m_proView);
    m_scrollArea->scrollArea()->setFocusProxy(m_proView);  // its ground looks the same

    auto *bar = new QVXScrollBar(Qt::Vertical);
    QInitCtrlStyle::InitVxScrollBar(bar, 2);
    bar->setFixedWidth(12);
    m_scrollArea->scrollArea()->setVerticalScrollBar(bar);
    connect(bar, &QScrollBar::rangeChanged, m_toolWgt, &QSubtitleToolWgt::OnSliderChanged);

    // Qt scrolls to a field only on the way from another one.
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *from, QWidget *to) {
        if (from && m_proView->isAncestorOf(to) && !to->underMouse())
            m_scrollArea->scrollArea()->ensureWidgetVisible(to);
    });

    m_toolWgt->setFixedHeight(50);
    auto *layout = new QVBoxLayout(this);
    layout->setSpacing(0);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_scrollArea);
    layout->addWidget(m_toolWgt);
}

QSubtitleProEditorWgt::~QSubtitleProEditorWgt()
{
    // The focus leaves the panel only when the view may be gone.
    disconnect(qApp, &QApplication::focusChanged, this, nullptr);
}

void QSubtitleProEditorWgt::setSubtitleProEditorCtrl(QSubtitleProEditorCtrl *ctrl)
{
    m_proView->setSubtitleProEditorCtrl(ctrl);
    m_toolWgt->setSubtitleProEditorCtrl(ctrl);
}
