#include "QDialogColseAnimation.h"

#include <QPropertyAnimation>
#include <QWidget>

namespace {

const QString kName = QStringLiteral("closing animation");

QPropertyAnimation *runningAnimation(const QWidget &window)
{
    return window.findChild<QPropertyAnimation *>(kName, Qt::FindDirectChildrenOnly);
}

}  // namespace

void QDialogColseAnimation::ColseTransparentAnimation(QWidget &window)
{
    if (runningAnimation(window))
        return;
    auto *animation = new QPropertyAnimation(&window, "windowOpacity", &window);
    animation->setObjectName(kName);
    animation->setDuration(400);
    animation->setStartValue(1.0);
    animation->setEndValue(0.0);
    QObject::connect(animation, &QPropertyAnimation::finished, &window, [&window, animation] {
        // A window that refuses to close, or is shown again, can fade out once more.
        animation->setObjectName(QString());
        animation->deleteLater();
        window.close();
        window.setWindowOpacity(1.0);
    });
    animation->start();
}

bool QDialogColseAnimation::isRunning(const QWidget &window)
{
    return runningAnimation(window) != nullptr;
}

void QDialogColseAnimation::keepOpen(QWidget &window)
{
    if (QPropertyAnimation *animation = runningAnimation(window)) {
        delete animation;
        window.setWindowOpacity(1.0);
    }
}
