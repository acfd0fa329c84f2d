#include "QDialogColseAnimation.h"

#include <QPropertyAnimation>
#include <QWidget>

void QDialogColseAnimation::ColseTransparentAnimation(QWidget &window)
{
    const QString name = QStringLiteral("closing animation");
    if (window.findChild<QPropertyAnimation *>(name, Qt::FindDirectChildrenOnly))
        return;
    auto *animation = new QPropertyAnimation(&window, "windowOpacity", &window);
    animation->setObjectName(name);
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
