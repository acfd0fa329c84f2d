#include "MainWindow.h"
#include "PopupKeys.h"
#include "QUiAnyUtiliy.h"
#include "QVXSingleApplication.h"

#include <QLoggingCategory>

int main(int argc, char **argv)
{
    QLoggingCategory::setFilterRules("default.debug=false");
    QUiAnyUtiliy::QDpiScaleInit();
    QVXSingleApplication application(argc, argv, true);
    QUiAnyUtiliy::restoreVariables();
    if (application.isRunning()) {
        if (application.sendMessage(QString(), 5000))
            return 0;
        // The other instance may have ended meanwhile; then this one has taken its place.
        if (application.isRunning())
            return 1;
    }

    QFont font = QApplication::font();
    font.setFamily(QStringLiteral("helvetica neue"));
    font.setPixelSize(13);
    QApplication::setFont(font);

    const PopupKeys popupKeys;
    MainWindow window;
    application.setActivationWindow(&window, true);
    window.show();
    return application.exec();
}
