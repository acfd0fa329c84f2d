#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "ThreeRows.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"
#include "QCheckHeaderView.h"
#include "QVXBaseSortModel.h"
#include "QVXCheckBox.h"
#include "QVXProjectPath.h"
#include "QVXTableView.h"

#include <QPainter>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QToolTip>

#include <memory>

namespace {

QString tipOf(const QModelIndex &index)
{
    return QString("Row %1").arg(index.row());
}

}  // namespace

/// The table view and the header with the check box, under a real mouse.
class TableViewTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_model = std::make_unique<ThreeRows>();
        m_sorted = std::make_unique<QVXBaseSortModel>();
        m_sorted->setSourceModel(m_model.get());
        m_view = std::make_unique<QVXTableView>();
        m_view->setModel(m_sorted.get());
        m_view->setSourceModel(m_model.get());
        m_view->setSortModel(m_sorted.get());
        m_view->resize(300, 200);
    }
    void cleanup() { m_view.reset(); }

    void rowUnderTheMouseIsHighlighted()
    {
        m_sorted->setHoverBgColor(Qt::red, Qt::white);
        show();
        const auto row = [&](int y) {
            return m_view->viewport()->grab().toImage().pixelColor(2, y);
        };
        const QColor plain = row(5);
        RealInput::moveTo(m_view->viewport(), {150, 40});
        QTRY_COMPARE(row(30), QColor(Qt::red));
        QCOMPARE(row(5), plain);
        RealInput::moveTo(m_view->viewport(), {150, 10});
        QTRY_COMPARE(row(5), QColor(Qt::red));
        QCOMPARE(row(30), plain);
        RealInput::moveTo(m_view.get(), {600, 500});
        QTRY_COMPARE(row(5), plain);
    }

    void tipsShowOnceForEachCell()
    {
        m_view->setToolTipCallBack(tipOf);
        m_view->SetToolTipShowTime(150);
        m_view->SetToolTip(true);
        show();
        RealInput::moveTo(m_view->viewport(), {20, 10});
        QTRY_COMPARE(QToolTip::text(), QString("Row 0"));
        RealInput::moveTo(m_view->viewport(), {20, 40});
        QTRY_COMPARE(QToolTip::text(), QString("Row 1"));
        QToolTip::hideText();
        QTRY_VERIFY(!QToolTip::isVisible());
        RealInput::moveTo(m_view->viewport(), {25, 42});  // the same cell
        QTest::qWait(400);
        QVERIFY(!QToolTip::isVisible());
    }

    void returnReportsTheSelection()
    {
        show();
        QSignalSpy chosen(m_view.get(), &QVXTableView::emitEnterSelect);
        QTest::keyClick(m_view.get(), Qt::Key_Return);
        QCOMPARE(chosen.count(), 0);
        QSignalSpy current(m_view.get(), &QVXTableView::emitCurrentChanged);
        RealInput::click(m_view->viewport(), {20, 40});
        QTRY_COMPARE(current.count(), 1);
        RealInput::key("Return");
        QTRY_COMPARE(chosen.count(), 1);
        QTest::keyClick(m_view.get(), Qt::Key_Tab);
        QCOMPARE(m_view->currentIndex(), m_sorted->index(1, 0));
    }

    void viewportFollowsTheSize()
    {
        show();
        for (int width : {500, 200, 400}) {
            m_view->resize(width, 200);
            QTRY_COMPARE(m_view->viewport()->width(), width);
        }
        m_view->resize(300, 60);
        QTRY_VERIFY(m_view->verticalScrollBar()->isVisible());
        QTRY_COMPARE(m_view->viewport()->width(), 300 - m_view->verticalScrollBar()->width());
    }

    void headerChecksAllRows()
    {
        QCheckHeaderView *header = useCheckHeader();
        show();
        m_model->chunks[1].setCheckEnable(false);
        const auto *box = header->findChild<QVXCheckBox *>();
        QCOMPARE(box->x(), 5);
        RealInput::click(box);
        QTRY_COMPARE(m_model->chunks[2].GetCheck(), 2);
        QCOMPARE(m_model->chunks[0].GetCheck(), 2);
        QCOMPARE(m_model->chunks[1].GetCheck(), 0);
        QCOMPARE(header->getCheckState(), Qt::PartiallyChecked);

        m_model->chunks[1].SetCheck(2);
        m_model->refreshCheckState();
        QCOMPARE(header->getCheckState(), Qt::Checked);
        m_model->setData(m_model->index(0, 0), 0, Qt::CheckStateRole);
        QCOMPARE(header->getCheckState(), Qt::PartiallyChecked);
        RealInput::click(box);  // from partially to all
        QTRY_COMPARE(m_model->chunks[0].GetCheck(), 2);
        RealInput::click(box);
        QTRY_COMPARE(m_model->chunks[0].GetCheck(), 0);

        header->setTristate(false);
        header->OnStateChanged(1);
        QCOMPARE(header->getCheckState(), Qt::Unchecked);
    }

    void headerIsDrawnFromPictures()
    {
        const QTemporaryDir folder;
        const auto picture = [&](const QSize &size, QColor color, QColor lowerHalf) {
            QImage image(size, QImage::Format_ARGB32);
            image.fill(color);
            QPainter(&image).fillRect(0, size.height() / 2, size.width(), size.height(), lowerHalf);
            const QString file = folder.filePath(color.name().mid(1) + ".png");
            image.save(file);
            return file;
        };
        QCheckHeaderView *header = useCheckHeader();
        QVERIFY(!header->setBackgroundImage(folder.filePath("missing.png")));
        QVERIFY(header->setBackgroundImage(picture({10, 30}, Qt::red, Qt::red)));
        QVERIFY(header->setSelBackgroundImage(picture({10, 30}, Qt::green, Qt::green)));
        QVERIFY(header->setSlipImage(picture({2, 10}, Qt::blue, Qt::blue)));
        QVERIFY(header->setOrderFlagsImage(picture({16, 12}, Qt::white, Qt::black)));
        m_view->setColumnWidth(0, 120);
        m_view->sortByColumn(0, Qt::AscendingOrder);
        show();
        QCOMPARE(header->height(), 30);
        const auto color = [&](int x, int y) {
            return header->viewport()->grab().toImage().pixelColor(x, y);
        };
        QCOMPARE(color(1, 1), QColor(Qt::red));
        QCOMPARE(color(119, 15), QColor(Qt::blue));
        QCOMPARE(color(118, 9), QColor(Qt::red));
        // The arrow of 16 x 12 pixels takes 9 x 6 points and ends 3 before the last one.
        QCOMPARE(color(107, 12), QColor(Qt::red));
        QCOMPARE(color(112, 12), QColor(Qt::white));
        QCOMPARE(color(112, 17), QColor(Qt::black));
        QCOMPARE(color(112, 18), QColor(Qt::red));
        QCOMPARE(color(117, 15), QColor(Qt::red));

        // No sorting here: the press shows, the order stays.
        header->setSortEnable(0, false);
        RealInput::moveTo(header->viewport(), {60, 15});
        RealInput::press();
        QTRY_COMPARE(color(1, 1), QColor(Qt::green));
        RealInput::release();
        QTRY_COMPARE(color(1, 1), QColor(Qt::red));
        QCOMPARE(header->sortIndicatorOrder(), Qt::AscendingOrder);
        header->setSortEnable(0, true);
        RealInput::click(header->viewport(), {30, 15});  // far enough for no double click
        QTRY_COMPARE(header->sortIndicatorOrder(), Qt::DescendingOrder);
        QCOMPARE(color(112, 12), QColor(Qt::black));
    }

private:
    QCheckHeaderView *useCheckHeader()
    {
        const QString images = QVXProjectPath::getResourcePath("") + "/image/common/";
        auto *header = new QCheckHeaderView(Qt::Horizontal, m_view.get());
        header->setCheckImage(images + "btn_check.png", images + "btn_uncheck.png",
                              images + "btn_partially.png");
        header->setTristate(true);
        m_view->setHorizontalHeader(header);
        connect(header, &QCheckHeaderView::checkChange, m_model.get(),
                qOverload<bool>(&QBaseDetailsModel::OnStateChanged));
        connect(m_model.get(), &QBaseDetailsModel::itemCheckChange, header,
                &QCheckHeaderView::OnStateChanged);
        return header;
    }
    void show()
    {
        RealInput::moveTo(m_view.get(), {600, 500});
        QVERIFY(showActive(m_view.get()));
    }

    std::unique_ptr<ThreeRows> m_model;
    std::unique_ptr<QVXBaseSortModel> m_sorted;
    std::unique_ptr<QVXTableView> m_view;
};

static const RegisterTest<TableViewTest> s_registered;
#include "TableViewTest.moc"
