#include "RealInput.h"
#include "RegisterTest.h"

#include "QVXMenu.h"
#include "QVXMenuStyle.h"
#include "QVXProjectPath.h"

#include <QActionGroup>
#include <QPainter>
#include <QSignalSpy>
#include <QStyleOptionMenuItem>
#include <QTest>

#include <memory>

namespace {

const QColor kFrame(176, 210, 237);
const QColor kSelected(0, 105, 191);

}  // namespace

/// The drawn popup menu in the application's look.
class DrawnMenuTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_menu = std::make_unique<QVXMenu>();
        useProjectLook(m_menu.get());
    }
    void cleanup() { m_menu.reset(); }

    void rowsSeparatorAndFrame()
    {
        QAction *first = m_menu->addAction("First");
        QAction *separator = m_menu->addSeparator();
        QAction *last = m_menu->addAction("Last");
        const QImage image = popup();
        QCOMPARE(m_menu->height(), 62);
        QCOMPARE(m_menu->actionGeometry(first), QRect(1, 1, m_menu->width() - 2, 20));
        QCOMPARE(m_menu->actionGeometry(last).top(), 41);
        for (const QPoint &edge : {QPoint(0, 0), QPoint(image.width() - 1, 30), QPoint(20, 61)})
            QCOMPARE(image.pixelColor(edge), kFrame);
        QCOMPARE(image.pixelColor(1, 1), QColor(Qt::white));

        const int middle = m_menu->actionGeometry(separator).top() + 9;
        QCOMPARE(image.pixelColor(5, middle), QColor(Qt::white));
        QCOMPARE(image.pixelColor(6, middle), kFrame);
        QCOMPARE(image.pixelColor(30, middle), kFrame);
        QCOMPARE(image.pixelColor(30, middle - 1), QColor(Qt::white));
        QCOMPARE(image.pixelColor(30, middle + 1), QColor(Qt::white));
    }

    /// In the name "&" marks a key, but as a shortcut it is one.
    void shortcutWithoutMarks()
    {
        m_menu->setMinimumWidth(200);
        m_menu->addAction("Item\t&");
        const QImage shortcut = popup().copy(100, 1, 99, 20);
        QImage blank(shortcut.size(), shortcut.format());
        blank.fill(Qt::white);
        QVERIFY(shortcut != blank);
    }

    void keysChoose()
    {
        QSignalSpy first(m_menu->addAction("First"), &QAction::triggered);
        QSignalSpy second(m_menu->addAction("Second"), &QAction::triggered);
        popup();
        RealInput::key("Down");
        RealInput::key("Down");
        QTRY_COMPARE(m_menu->activeAction(), m_menu->actions()[1]);
        const QImage image = m_menu->grab().toImage();
        QCOMPARE(image.pixelColor(3, 22), kSelected);
        QCOMPARE(image.pixelColor(3, 20), QColor(Qt::white));
        RealInput::key("Return");
        QTRY_COMPARE(second.count(), 1);
        QCOMPARE(first.count(), 0);
        QVERIFY(!m_menu->isVisible());
    }

    void mouseOpensSubMenus()
    {
        m_menu->addAction("First");
        QVXMenu *sub = m_menu->addMenu("More");
        QSignalSpy chosen(sub->addAction("Inside"), &QAction::triggered);
        popup();
        RealInput::moveTo(m_menu.get(), {20, 10});
        RealInput::click(m_menu.get(), {20, 31});
        QTRY_VERIFY(sub->isVisible());
        RealInput::click(sub, sub->actionGeometry(sub->actions()[0]).center());
        QTRY_COMPARE(chosen.count(), 1);
        QTRY_VERIFY(!m_menu->isVisible());
    }

    void marksOfCheckableItems()
    {
        const auto add = [&](bool checked, bool enabled, QActionGroup *group) {
            QAction *action = m_menu->addAction("Item");
            action->setCheckable(true);
            action->setActionGroup(group);
            action->setChecked(checked);
            action->setEnabled(enabled);
        };
        QActionGroup group(this);
        add(true, true, nullptr);
        add(false, true, nullptr);
        add(true, false, nullptr);
        add(true, true, &group);
        add(false, true, &group);
        const auto marked = [&] {
            const QImage image = popup();
            QList<bool> rows;
            for (int row = 0; row < 5; ++row) {
                const QImage mark = image.copy(8, 3 + 20 * row, 14, 15);
                QImage blank(mark.size(), mark.format());
                blank.fill(Qt::white);
                rows << (mark != blank);
            }
            m_menu->hide();
            return rows;
        };
        // The look's veil over disabled items is opaque.
        QCOMPARE(marked(), QList<bool>({true, false, false, true, false}));

        // Without pictures: a box for each item, a dot of 6 x 6 for the exclusive one.
        m_menu->setRadioImage("");
        m_menu->setCheckStateImage("", "");
        QCOMPARE(marked(), QList<bool>({true, true, false, true, false}));
        const QImage image = popup();
        QCOMPARE(image.pixelColor(15, 71), QColor(18, 18, 18));
        QCOMPARE(image.pixelColor(11, 71), QColor(Qt::white));
        QCOMPARE(image.pixelColor(18, 71), QColor(Qt::white));
    }

    void sizesOfItems()
    {
        QVXMenuStyle style(nullptr);
        QStyleOptionMenuItem item;
        item.text = "Copy";
        const auto size = [&](const QStyle *of) {
            return of->sizeFromContents(QStyle::CT_MenuItem, &item, {30, 12});
        };
        QCOMPARE(size(&style), size(style.baseStyle()));
        style.attribute().itemHeight = 20;
        item.menuHasCheckableItems = false;
        QCOMPARE(size(&style), QSize(82, 20));
        item.text = "Copy\tCtrl+C";
        QCOMPARE(size(&style), QSize(114, 20));
        item.menuHasCheckableItems = true;
        QCOMPARE(size(&style), QSize(136, 20));
        style.attribute().itemWidth = 90;
        QCOMPARE(size(&style), QSize(90, 20));
    }

    void colorsMix()
    {
        const QColor a(100, 201, 0, 128);
        QCOMPARE(QVXMenuStyle::mergedColors(a, QColor(51, 0, 255), 50), QColor(75, 100, 127, 128));
        QCOMPARE(QVXMenuStyle::mergedColors(a, Qt::white, 100), a);
    }

private:
    static void useProjectLook(QVXMenu *menu)
    {
        const QString images = QVXProjectPath::getResourcePath("") + "/image/common/";
        menu->setFrameWidth(1);
        menu->setFrameColor(kFrame);
        menu->setAreaColor(Qt::white);
        menu->setItemColor(Qt::white);
        menu->setItemTextColor(QColor(18, 18, 18));
        menu->setItemTextSelectColor(Qt::white);
        menu->setItemSelectColor(kSelected);
        menu->setItemTextEabledColor(QColor(200, 200, 200));
        menu->setItemEabledColor(Qt::white);
        menu->setSeparatorColor(kFrame);
        menu->setItemHeight(20);
        menu->setRadioImage(images + "menu_check.png");
        menu->setCheckStateImage(images + "menu_check.png", images + "menu_uncheck.png");
    }
    QImage popup()
    {
        RealInput::moveTo(m_menu.get(), {900, 900});
        m_menu->popup({100, 100});
        [&] {
            QVERIFY(QTest::qWaitForWindowExposed(m_menu.get()));
        }();
        return m_menu->grab().toImage();
    }

    std::unique_ptr<QVXMenu> m_menu;
};

static const RegisterTest<DrawnMenuTest> s_registered("asan");
#include "DrawnMenuTest.moc"
