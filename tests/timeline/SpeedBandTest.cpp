#include "EffectTimeline.h"
#include "QBlockTipsWgt.h"
#include "QMediaBlockChunk.h"
#include "QTLSpeedRateController.h"
#include "QTLSpeedRateDelegate.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTrackView.h"
#include "RealInput.h"
#include "RegisterTest.h"

#include <QApplication>
#include <QMenu>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTest>

namespace {

constexpr auto us = EffectTimeline::us;
constexpr qint64 kRoundingUs = 20;
const QColor kOutline(255, 200, 46);

using Sections = QList<QTLSpeedRateInfo>;

Sections sectionsOf(QMediaBlockChunk *block)
{
    return block->getSpeedRateController()->getMultiSpeedRate();
}

/// Pixels that are lighter than both fills and the line.
int lightPixels(const QImage &image, const QRect &area)
{
    int count = 0;
    for (int y = area.top(); y <= area.bottom(); ++y) {
        for (int x = area.left(); x <= area.right(); ++x)
            count += qGray(image.pixel(x, y)) > 90;
    }
    return count;
}

QMenu *openMenu()
{
    return qobject_cast<QMenu *>(QApplication::activePopupWidget());
}

void clickEntry(const QString &text)
{
    QTRY_VERIFY(openMenu());
    const QPointer<QMenu> menu = openMenu();
    QVERIFY(QTest::qWaitForWindowExposed(menu));
    for (QAction *action : menu->actions()) {
        if (action->text() != text)
            continue;
        RealInput::click(menu, menu->actionGeometry(action).center());
        QTRY_VERIFY(openMenu() != menu);
        return;
    }
    QFAIL(qPrintable("no entry " + text));
}

}  // namespace

/// The speed band as it is drawn, and the mouse on it.
class SpeedBandTest : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void bandIsDrawn();
    void labels();
    void labelButton();
    void pressSelectsSection();
    void edgeIsDragged_data();
    void edgeIsDragged();
    void dragThatReturnsLeavesNothing();
    void dragIsInterrupted_data();
    void dragIsInterrupted();
    void shrinkingDoesNotScroll();
    void realDrag();
    void realMenus();

private:
    QTLSpeedRateEventFilter &filter() const { return *m_host->view()->speedRateFilter(); }
    QTLSpeedRateDelegate &painter() const { return *filter().speedRateDelegate(); }
    /// In the band of the block, that many pixels right of a time.
    QPoint band(double seconds, int offsetPx = 0) const;
    qint64 selectedSection() const { return m_block->getSpeedRateController()->getSelectSection(); }

    std::unique_ptr<EffectTimeline> m_host;
    /// From 1 s on: 2 s fast, 4 s normal, a freeze frame of 2 s.
    QMediaBlockChunk *m_block = nullptr;
};

void SpeedBandTest::init()
{
    m_host = std::make_unique<EffectTimeline>();
    m_block = m_host->addBlock(MediaVideo, 1, 1, 8, "video");
    Sections sections{{us(4), us(2)}, {us(4), us(4)}, {0, us(2)}};
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(m_block, sections);
}

void SpeedBandTest::cleanup()
{
    RealInput::release();
    RealInput::moveTo(&m_host->timeline, {-20, -20});
    m_host.reset();
}

QPoint SpeedBandTest::band(double seconds, int offsetPx) const
{
    return {m_host->at(seconds).x() + offsetPx, m_host->rectOf(m_block).top() + 10};
}

void SpeedBandTest::bandIsDrawn()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *audio = host.addBlock(MediaAudio, 2, 2, 5, "audio", 2, 2);
    for (const double time : {1.0, 3.0, 3.4})
        filter().addSpeedToMedia(audio, us(time), false);
    filter().setMediaSpeedDuration(audio, us(4), us(16.8));
    host.addBlock(MediaVideo, 3, 1, 20, "plain");
    host.screenshot("speed-rest");

    const int top = host.rectOf(m_block).top();
    const QColor freezeFill(32, 36, 42);
    QCOMPARE(host.colorAt(band(1, 10)), QColor(42, 49, 55));
    QCOMPARE(host.colorAt(band(3)), QColor(53, 60, 65));
    QCOMPARE(host.colorAt({band(7, 10).x(), top + 19}), freezeFill);
    QVERIFY(host.colorAt({band(7, 10).x(), top + 20}) != freezeFill);
    const QImage rows = host.viewport()->grab().toImage();
    QVERIFY(lightPixels(rows, QRect(band(5, -30), QSize(60, 5))) > 20);
    QCOMPARE(lightPixels(rows, QRect(band(3, 5), QSize(100, 5))), 0);

    host.click(band(3.2));
    host.screenshot("speed-selected");
    for (const QPoint &point : {band(3), band(7, -1), QPoint(band(4).x(), top + 19)})
        QCOMPARE(host.colorAt(point), kOutline);
    host.view()->viewHScrollBar()->setValue(250);
    host.screenshot("speed-scrolled");
    QCOMPARE(band(3).x(), 50);
    QCOMPARE(host.colorAt(band(3)), kOutline);

    // The first section of the audio is hidden, the second half hidden.
    const QRect audioRect = host.rectOf(audio);
    QVERIFY(painter().speedSectionRect(audio, audioRect, 0).isNull());
    QCOMPARE(painter().speedSectionRect(audio, audioRect, us(1)),
             QRect(audioRect.topLeft(), QSize(100, 20)));
    QVERIFY(painter().speedSectionRect(audio, audioRect, us(99)).isNull());
    QVERIFY(painter().speedSectionRect(host.line("plain"), audioRect, 0).isNull());
    painter().setSpeedDrawAtrribute({30});
    QCOMPARE(host.colorAt({band(7, 10).x(), top + 29}), freezeFill);
}

void SpeedBandTest::labels()
{
    QCOMPARE(painter().getSpeedText(4, 2), "Fast 2.00x");
    QCOMPARE(painter().getSpeedText(1, 3), "Slow 0.33x");
    QCOMPARE(painter().getSpeedText(2, 2), "Normal 1.00x");
    QCOMPARE(painter().getSpeedText(0, 1), "Freeze Frame");
    painter().setToolTipCallBack(
        [](const qint64 &source, const qint64 &play) { return QString::number(source - play); });
    QCOMPARE(painter().getSpeedText(4, 1), "3");
}

void SpeedBandTest::labelButton()
{
    const QRect cell(band(3).x(), m_host->rectOf(m_block).top(), 400, 20);
    const QRect bare = painter().getResponseRect(cell, 1, 1);
    QVERIFY(qAbs(bare.center().x() - cell.center().x()) <= 1);
    const QTemporaryDir folder;
    const QString path = folder.filePath("button.png");
    painter().setSpeedButtonImage(path);
    QCOMPARE(painter().getResponseRect(cell, 1, 1), bare);

    QImage strip(8 * 12, 2 * 8, QImage::Format_RGB32);
    strip.fill(Qt::blue);
    for (int i = 0; i < 24 * 16; ++i)
        strip.setPixelColor(i % 24, i / 24, Qt::red);
    QVERIFY(strip.save(path));
    painter().setSpeedButtonImage(path);
    const QRect label = painter().getResponseRect(cell, 1, 1);
    QCOMPARE(label.width(), bare.width() + 12 + 10);
    const QRect room = painter().getSpeedBtnRect(label);
    m_host->screenshot("speed-button");
    QCOMPARE(m_host->colorAt(room.center() + QPoint(4, 0)), QColor(Qt::red));
    QCOMPARE(m_host->colorAt(room.center() + QPoint(8, 0)), QColor(42, 49, 55));
}

void SpeedBandTest::pressSelectsSection()
{
    EffectTimeline &host = *m_host;
    QMediaBlockChunk *plain = host.addBlock(MediaVideo, 2, 1, 4, "plain");
    const QPoint plainTop = host.rectOf(plain).topLeft() + QPoint(50, 5);
    QVERIFY(!filter().fineOpearteMediaChunk(plainTop));
    host.select({plain});
    host.hover(band(7, -2));
    QCOMPARE(host.viewport()->cursor().shape(), Qt::SplitHCursor);
    host.hover(band(7, -3));
    QCOMPARE(host.viewport()->cursor().shape(), Qt::ArrowCursor);

    QCOMPARE(host.noStep([&] { host.dragMouse(band(7, -3), band(8)); }), QString());
    QCOMPARE(host.selected(), std::vector{m_block});
    QCOMPARE(selectedSection(), us(2));
    QVERIFY(!openMenu());
    host.view()->setContentMenuEnable(false);
    host.click(band(1.1), Qt::RightButton);
    QCOMPARE(selectedSection(), us(2));
    host.click(plainTop);
    QCOMPARE(selectedSection(), -1);

    // The outline goes with the selection of its block, whoever takes that.
    host.click(band(3.5));
    QCOMPARE(selectedSection(), us(2));
    host.click(plainTop, Qt::RightButton);
    QCOMPARE(selectedSection(), -1);
}

void SpeedBandTest::edgeIsDragged_data()
{
    QTest::addColumn<double>("trimRight");
    QTest::addColumn<double>("edge");
    QTest::addColumn<double>("to");
    QTest::addColumn<int>("section");
    QTest::addColumn<double>("play");
    QTest::newRow("slower") << 0.0 << 7.0 << 8.0 << 1 << 5.0;
    QTest::newRow("faster") << 0.0 << 7.0 << 4.0 << 1 << 1.0;
    QTest::newRow("freeze frame") << 0.0 << 9.0 << 8.5 << 2 << 1.5;
    QTest::newRow("half hidden") << 4.0 << 5.0 << 6.0 << 1 << 6.0;
    QTest::newRow("up to the next block") << 0.0 << 3.0 << 9.0 << 0 << 4.0;
}

void SpeedBandTest::edgeIsDragged()
{
    QFETCH(double, trimRight);
    QFETCH(double, edge);
    QFETCH(double, to);
    QFETCH(int, section);
    QFETCH(double, play);
    EffectTimeline &host = *m_host;
    host.addBlock(MediaVideo, 1, 11, 1, "next");
    host.view()->trimBkChunk(m_block, us(9 - trimRight), false);
    Sections expected = sectionsOf(m_block);
    QCOMPARE(host.oneStep([&] { host.dragMouse(band(edge, -2), band(to, -2), 20); }), QString());
    expected[section].playDuration = sectionsOf(m_block)[section].playDuration;
    QCOMPARE(sectionsOf(m_block), expected);
    QVERIFY(qAbs(expected[section].playDuration - us(play)) <= kRoundingUs);
    QCOMPARE(host.stack.undoText(), "mouse Operate Relase Undo");
}

/// Every move rounds the visible and the hidden parts anew.
void SpeedBandTest::dragThatReturnsLeavesNothing()
{
    EffectTimeline &host = *m_host;
    host.view()->trimBkChunk(m_block, 1777777, true);
    host.view()->trimBkChunk(m_block, 5432109, false);
    for (const QPoint &edge : {band(3, -1), band(5.432109, -1)}) {
        const QString fault = host.noStep([&] {
            host.press(edge);
            for (const int way : {37, -91, 113, -53, 0})
                host.move(edge + QPoint(way, 0));
            host.release(edge);
        });
        QCOMPARE(fault, QString());
    }
}

void SpeedBandTest::dragIsInterrupted_data()
{
    QTest::addColumn<QString>("event");
    QTest::addColumn<int>("steps");
    QTest::newRow("lost release") << "hover" << 1;
    QTest::newRow("another edit") << "edit" << 2;
    QTest::newRow("delete") << "delete" << 2;
    QTest::newRow("unannounced delete") << "remove" << 0;
    QTest::newRow("reset") << "reset" << 0;
}

void SpeedBandTest::dragIsInterrupted()
{
    QFETCH(QString, event);
    QFETCH(int, steps);
    EffectTimeline &host = *m_host;
    const QStringList before = host.state();
    const QPoint edge = band(7, -1);
    host.press(edge);
    host.move(edge + QPoint(100, 0));
    QVERIFY(host.view()->getIsOperating());
    if (event == "hover") {
        host.hover(edge);
    } else if (event == "edit") {
        QVERIFY(filter().deleteMediaSpeed(m_block, 0));
    } else if (event == "delete") {
        host.key(Qt::Key_Delete);
    } else if (event == "remove") {
        host.timeline.removeBlockChunkRefresh(host.track(1), m_block, true);
        delete m_block;
    } else {
        host.timeline.recreateRefresh();
    }
    QVERIFY(!host.view()->getIsOperating());
    QVERIFY(host.view()->blockResizeTipsWgt()->isHidden());
    const QString fault = host.noStep([&] {
        host.move(edge + QPoint(200, 0));
        host.release(edge);
        host.click(edge + QPoint(500, 0));
    });
    QCOMPARE(fault, QString());
    QCOMPARE(host.stack.count(), steps);
    host.stack.setIndex(0);
    if (steps > 0)
        QCOMPARE(host.state(), before);
}

void SpeedBandTest::shrinkingDoesNotScroll()
{
    EffectTimeline &host = *m_host;
    QVERIFY(filter().setMediaSpeedDuration(m_block, us(6), us(20)));
    QScrollBar *bar = host.view()->viewHScrollBar();
    const int maximum = bar->maximum();
    bar->setValue(maximum);
    host.dragMouse(band(27, -1), band(26, -1), 10);
    QVERIFY(qAbs(m_block->getBlockDuration() - us(25)) <= kRoundingUs);
    QCOMPARE(bar->maximum(), maximum - 100);
}

void SpeedBandTest::realDrag()
{
    EffectTimeline &host = *m_host;
    const QWidget *tip = host.view()->blockResizeTipsWgt();
    RealInput::moveTo(host.viewport(), band(7, -1));
    QTRY_COMPARE(host.viewport()->cursor().shape(), Qt::SplitHCursor);
    RealInput::press();
    RealInput::moveTo(host.viewport(), band(8, -1));
    QTRY_COMPARE(m_block->getBlockDuration(), us(9));
    QVERIFY(tip->isVisible());
    QCOMPARE(tip->pos(), QPoint(band(8, 1).x(), host.rectOf(m_block).top() + 22));
    host.screenshot("speed-drag");
    RealInput::release();
    QTRY_COMPARE(host.stack.count(), 1);

    // Outside of the view the section goes on growing.
    RealInput::moveTo(host.viewport(), band(10, -1));
    RealInput::press();
    QTRY_VERIFY(host.tipSays("Duration: 00:00:02.000"));
    RealInput::moveTo(host.viewport(), {host.viewport()->width() + 10, band(0).y()});
    QTRY_VERIFY(host.view()->viewHScrollBar()->value() > 100);
    host.screenshot("speed-drag-scrolled");
    RealInput::release();
    QTRY_COMPARE(host.stack.count(), 2);
    QVERIFY(sectionsOf(m_block)[2].playDuration > us(5.5));
}

void SpeedBandTest::realMenus()
{
    EffectTimeline &host = *m_host;
    m_block = host.addBlock(MediaVideo, 2, 1, 10, "longer");
    Sections sections{{us(4), us(2)}, {us(6), us(6)}, {0, us(2)}};
    QTLSpeedRateEventFilter::initMediaMultiSpeedData(m_block, sections);
    RealInput::click(host.viewport(), band(6));
    clickEntry("Fast");
    clickEntry("2x");
    QTRY_COMPARE(sectionsOf(m_block)[1], (QTLSpeedRateInfo{us(6), us(3)}));
    QCOMPARE(host.stack.undoText(), "set Media Speed Duration");
    QVERIFY(!host.view()->getIsOperating());

    RealInput::click(host.viewport(), band(2));
    clickEntry("Normal");
    QTRY_COMPARE(sectionsOf(m_block)[0], (QTLSpeedRateInfo{us(4), us(4)}));
    RealInput::click(host.viewport(), band(9));
    clickEntry("Delete");
    QTRY_COMPARE(sectionsOf(m_block).size(), 2);
    QCOMPARE(m_block->getBlockDuration(), us(7));
    QCOMPARE(host.stack.count(), 3);
}

static const RegisterTest<SpeedBandTest> s_registered("asan");

#include "SpeedBandTest.moc"
