#include "QVXProjectPlatform.h"

#include "QVXMessageBox.h"

#include <QApplication>

void QVXProjectPlatform::checkForUpdate()
{
    QVXMessageBox::ShowMessage(
        QApplication::activeWindow(),
        QCoreApplication::translate("QVXProjectPlatform",
                                    "This version cannot look for updates by itself."),
        QString(), QVXMessageBox::PlainIcon,
        QVXMessageBox::OkButton | QVXMessageBox::FirstIsDefault);
}

void QVXProjectPlatform::setAutoCheckUpdate(bool) {}
