#include "ActiveWindow.h"
#include "QMediaPlayControlWgt.h"
#include "QVXSDComboBox.h"
#include "RegisterTest.h"

#include <QLabel>
#include <QSignalSpy>
#include <QTest>

/// The bar below the preview, by itself.
class ControlBarTest : public QObject
{
    Q_OBJECT

private slots:
    void writesTimes_data();
    void writesTimes();
    void tellsSpeeds();
    void keepsItsPlaceFree();
    void buttonsHandOnTheFocus();
};

void ControlBarTest::writesTimes_data()
{
    QTest::addColumn<qint64>("time");
    QTest::addColumn<qint64>("duration");
    QTest::addColumn<QString>("text");
    QTest::newRow("usual") << 65250999LL << 600000000LL << "00:01:05.250 / 00:10:00.000";
    QTest::newRow("no length") << 65250999LL << 0LL << "00:00:00.000 / 00:00:00.000";
    QTest::newRow("long") << 0LL << 360000000000LL << "00:00:00.000 / 100:00:00.000";
}

void ControlBarTest::writesTimes()
{
    QFETCH(qint64, time);
    QFETCH(qint64, duration);
    QMediaPlayControlWgt bar;
    bar.resize(800, 46);
    bar.show();
    bar.setPlayLabelTime(quint64(time), quint64(duration));
    const auto *label = bar.findChild<QLabel *>();
    QTEST(label->text(), "text");
    QVERIFY(label->sizeHint().width() <= label->width());
}

void ControlBarTest::tellsSpeeds()
{
    QMediaPlayControlWgt bar;
    auto *list = bar.findChild<QVXSDComboBox *>();
    QSignalSpy speed(&bar, &QMediaPlayControlWgt::emitPlaySpeed);
    for (int index : {0, 1, 3, 4})
        list->setCurrentIndex(index);
    bar.resetUi();
    bar.resetUi();
    QList<int> speeds;
    for (const QVariantList &call : speed)
        speeds << call[0].toInt();
    QCOMPARE(speeds, (QList<int>{50, 75, 150, 200, 100}));
}

/// No two of the visible controls touch each other, and none leaves the bar.
void ControlBarTest::keepsItsPlaceFree()
{
    QMediaPlayControlWgt bar;
    bar.resize(620, 46);
    bar.show();
    QVector<QRect> places;
    for (const QObject *child : bar.children()) {
        const auto *widget = qobject_cast<const QWidget *>(child);
        if (!widget || !widget->isVisible())
            continue;
        QVERIFY(bar.rect().contains(widget->geometry()));
        for (const QRect &other : places)
            QVERIFY(!other.intersects(widget->geometry()));
        places << widget->geometry();
    }
    QCOMPARE(places.size(), 5);
}

void ControlBarTest::buttonsHandOnTheFocus()
{
    QMediaPlayControlWgt bar;
    bar.resize(800, 46);
    QVERIFY(showActive(&bar));
    connect(&bar, &QBasePlayControl::emitPlay, &bar, [&bar] { bar.showPlayOrPause(true); });
    connect(&bar, &QBasePlayControl::emitPause, &bar, [&bar] { bar.showPlayOrPause(false); });
    QSignalSpy state(&bar, &QMediaPlayControlWgt::emitPlayState);
    const auto leftButton = [&bar] {
        return bar.childAt(32, 23);
    };
    for (int click = 1; click <= 4; ++click) {
        QTest::mouseClick(leftButton(), Qt::LeftButton);
        QCOMPARE(state.count(), click);
        QCOMPARE(state.last()[0].toBool(), click % 2 == 1);
        QCOMPARE(bar.focusWidget(), leftButton());
    }
}

static const RegisterTest<ControlBarTest> s_registered;

#include "ControlBarTest.moc"
