#include "QVXStandardDialog.h"

#include "QProjectConfig.h"
#include "QVXBaseButton.h"
#include "QVXProjectPath.h"

QVXStandardDialog::QVXStandardDialog(QWidget *parent)
    : QVXDialog(parent)
{
    setStretchPolicy(0);
}

void QVXStandardDialog::replaceButton(QVXBaseButton *&button, const QString &image, bool show)
{
    delete button;
    button = new QVXBaseButton(this);
    button->setButtonImage(image, true);
    button->setFocusPolicy(Qt::NoFocus);  // Escape does the same
    button->setVisible(show);
}

void QVXStandardDialog::addCloseBtn(QString image, bool show)
{
    replaceButton(m_closeBtn, image, show);
    m_closeBtn->setToolTip(tr("Close"));
}

void QVXStandardDialog::addClosingBtn()
{
    addCloseBtn(QVXProjectPath::getResourcePath() + QLatin1String("/image/btn_close.png"), true);
    connect(m_closeBtn, &QVXBaseButton::clicked, this, &QWidget::close);
}

void QVXStandardDialog::addMinBtn(QString image, bool show)
{
    replaceButton(m_minBtn, image, show);
    m_minBtn->setEnabled(false);
}

void QVXStandardDialog::addMaxBtn(QString image, bool show)
{
    replaceButton(m_maxBtn, image, show);
    m_maxBtn->setEnabled(false);
}

void QVXStandardDialog::resetControlLocation()
{
    QVXDialog::resetControlLocation();
    const QMargins margins = QProjectConfig::getProjectConfig()->getTransparentMargins();
    QPoint place = m_transparent ? QPoint(margins.left() + 8, margins.top() + 5) : QPoint(9, 6);
    for (QVXBaseButton *button : {m_closeBtn, m_minBtn, m_maxBtn}) {
        if (button)
            button->move(place);
        place.rx() += 20;
    }
}
