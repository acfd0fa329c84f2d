#include "ActiveWindow.h"
#include "RealInput.h"
#include "RegisterTest.h"
#include "ThreeRows.h"

#include "IBaseChunk.h"
#include "QBaseDetailsModel.h"
#include "QBaseIconListDelegate.h"
#include "QChunkControl.h"
#include "QDelegateControl.h"
#include "QVXControlStyleDelegate.h"
#include "QVXStyleButton.h"
#include "QVXStyleProgress.h"
#include "QVXTableView.h"

#include <QPainter>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QToolTip>

#include <memory>

namespace {

const QColor kCells[] = {Qt::red, Qt::green, Qt::blue, Qt::yellow};  // normal ... disabled

QImage strip(const QSize &cell, QColor first = kCells[0])
{
    QImage image(cell.width() * 8, cell.height() * 2, QImage::Format_ARGB32);
    QPainter painter(&image);
    for (int i = 0; i < 4; ++i)
        painter.fillRect(QRect(QPoint(i * cell.width() * 2, 0), cell * 2), i ? kCells[i] : first);
    return image;
}

QImage flat(const QSize &size, QColor color)
{
    QImage image(size, QImage::Format_ARGB32);
    image.fill(color);
    return image;
}

/// The hooks of the icon list delegate, and a picture that needs no file.
class PictureDelegate : public QBaseIconListDelegate
{
public:
    QImage picture;

protected:
    QImage getDrawImage(const QModelIndex &) const override { return picture; }
};

}  // namespace

/// Buttons, check boxes and pictures that delegates draw into the cells of a view.
class CellControlsTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_model = std::make_unique<ThreeRows>();
        m_view = std::make_unique<QVXTableView>();
        m_view->setModel(m_model.get());
        m_view->setSourceModel(m_model.get());
        m_view->setSortingEnabled(false);
        m_view->setDragDropMode(QAbstractItemView::NoDragDrop);
        m_view->resize(300, 200);
    }
    void cleanup() { m_view.reset(); }

    // A button once took the application's style with it.
    void buttonsLeaveTheApplicationStyleAlone()
    {
        QPushButton ordinary("Ordinary");
        ordinary.show();
        QVERIFY(QTest::qWaitForWindowExposed(&ordinary));
        const QImage before = ordinary.grab().toImage();
        for (int i = 0; i < 100; ++i) {
            QVXStyleButton button;
            button.setButtonImage(strip({8, 12}), {});
            button.SetBgSelected(false);
            QCOMPARE(button.size(), QSize(8, 12));
            QCOMPARE(button.grab().toImage().pixelColor(4, 6), kCells[0]);
        }
        QCOMPARE(ordinary.grab().toImage(), before);
    }

    void buttonImagesFromFiles()
    {
        const QTemporaryDir folder;
        const QString file = folder.filePath("strip.png");
        QVERIFY(strip({16, 10}).save(file));
        QVXStyleButton button;
        QVERIFY(!button.setButtonImage(folder.filePath("missing.png"), file));
        QVERIFY(button.setButtonImage(file, folder.filePath("missing.png")));
        QCOMPARE(button.size(), QSize(16, 10));
        button.SetBgSelected(true);
        QCOMPARE(button.grab().toImage().pixelColor(8, 5), kCells[0]);
    }

    void buttonsFollowTheMouse()
    {
        QVXStyleButton first;
        QVXStyleButton second;
        first.setButtonImage(strip({16, 16}), strip({16, 16}, Qt::black));
        second.setButtonImage(strip({20, 16}), {});
        QDelegateControl control(0);
        control.addButton(&first);
        control.addButton(&second);
        control.setDrawSpacing(4);
        QVXBaseStyleDelegate delegate;
        delegate.addButtonWidget(&control);
        show(&delegate);
        m_model->setHoverBgColor(Qt::white, Qt::white);

        QCOMPARE(color(1, {30, 13}), color(1, {1, 13}));  // nothing off the hover row
        RealInput::moveTo(m_view->viewport(), cell(1, {99, 13}));
        QTRY_COMPARE(color(1, {30, 13}), kCells[0]);
        QVERIFY(color(1, {29, 13}) != kCells[0]);
        QVERIFY(color(1, {46, 13}) != kCells[0]);
        QCOMPARE(color(1, {50, 13}), kCells[0]);
        QCOMPARE(color(1, {69, 13}), kCells[0]);
        QVERIFY(color(1, {70, 13}) != kCells[0]);

        QSignalSpy buttonClicked(&second, &QVXStyleButton::emitClickIndex);
        QSignalSpy clicked(&delegate, &QVXBaseStyleDelegate::clickWidgt);
        RealInput::moveTo(m_view->viewport(), cell(1, {60, 13}));
        QTRY_COMPARE(color(1, {60, 13}), kCells[1]);
        QVERIFY(m_view->mouseIsInCtrlRect());
        RealInput::press();
        QTRY_COMPARE(color(1, {60, 13}), kCells[2]);
        RealInput::release();
        QTRY_COMPARE(color(1, {60, 13}), kCells[1]);
        QCOMPARE(buttonClicked.count(), 1);
        QCOMPARE(buttonClicked[0][0].toModelIndex(), m_model->index(1, 0));

        m_model->chunks[1].setColumnEnable(0, false);
        m_model->refeshRow(1);
        QTRY_COMPARE(color(1, {60, 13}), kCells[3]);
        RealInput::press();
        RealInput::release();
        QTRY_COMPARE(clicked.count(), 2);
        QCOMPARE(buttonClicked.count(), 1);

        m_model->chunks[1].setColumnEnable(0, true);
        m_view->selectRow(1);
        QTRY_COMPARE(color(1, {30, 13}), QColor(Qt::black));  // the picture of selected rows
        RealInput::moveTo(m_view->viewport(), QPoint(150, 190));
        QTRY_COMPARE(color(1, {60, 13}), color(1, {1, 13}));
    }

    void recordsDecideOverTheirControls()
    {
        QVXStyleButton button;
        QVXStyleProgress progress;
        button.setButtonImage(strip({16, 16}), {});
        progress.resize(40, 16);
        QDelegateControl control(0);
        control.addProgress(&progress);
        control.addButton(&button);
        control.setHoverShow(false);
        control.setDrawAlignment(Qt::AlignLeft);
        m_model->chunks[0].getChunkControl()->addControl(&button, PushButtonControl);
        m_model->chunks[1].getChunkControl()->addControl(&progress, ProgressBarControl);
        m_model->chunks[1].getChunkControl()->addControl(&button, PushButtonControl);
        QChunkControlAttribute *attribute =
            m_model->chunks[1].getChunkControl()->getControlAttribute(&button);
        attribute->enabled = false;
        attribute->toolTipText = "Only here";
        m_model->chunks[1].getChunkControl()->getControlAttribute(&progress)->value = 80.7;

        QVXControlStyleDelegate delegate;
        delegate.addButtonWidget(&control);
        show(&delegate);
        QCOMPARE(color(0, {8, 13}), kCells[0]);
        QCOMPARE(color(1, {48, 13}), kCells[3]);
        QVERIFY(color(1, {10, 13}) != color(1, {90, 13}));  // the bar's filled part
        QVERIFY(color(2, {8, 13}) != kCells[0]);            // unknown to this record

        QSignalSpy clicked(&button, &QVXStyleButton::emitClickIndex);
        RealInput::moveTo(m_view->viewport(), cell(1, {48, 13}));
        QTRY_COMPARE(QToolTip::text(), QString("Only here"));
        RealInput::click(m_view->viewport(), cell(1, {48, 13}));
        RealInput::click(m_view->viewport(), cell(0, {8, 13}));
        QTRY_COMPARE(clicked.count(), 1);
        QCOMPARE(clicked[0][0].toModelIndex().row(), 0);
    }

    void checkBoxAsksForTheOtherState_data()
    {
        QTest::addColumn<bool>("iconList");
        QTest::newRow("table") << false;
        QTest::newRow("icon list") << true;
    }
    void checkBoxAsksForTheOtherState()
    {
        QFETCH(bool, iconList);
        const QTemporaryDir folder;
        QStringList files;
        for (int state = 0; state < 3; ++state) {
            files << folder.filePath(QString::number(state) + ".png");
            QVERIFY(flat({36, 36}, kCells[state]).save(files.last()));
        }
        QVXBaseStyleDelegate table;
        table.setCheckInColumn(0);
        table.setCheckboxImage(files[0], files[1], files[2]);
        table.setCheckboxOffest(3);
        QBaseIconListDelegate icons;
        icons.setCheckboxImage(files[0], files[1], files[2]);
        icons.setCheckboxOffest(3);
        QList<int> asked;
        const auto answer = [&](const QModelIndex &index, int state) {
            asked << state;
            QBaseDetailsModel::chunkOf(index)->SetCheck(state);
        };
        connect(&table, &QVXBaseStyleDelegate::emitCheckStateChange, m_view.get(), answer);
        connect(&icons, &QBaseIconListDelegate::emitCheckStateChange, m_view.get(), answer);
        show(iconList ? static_cast<QAbstractItemDelegate *>(&icons) : &table);

        m_model->chunks[1].SetCheck(1);
        m_model->chunks[2].setCheckEnable(false);
        QCOMPARE(color(0, {5, 4}), kCells[0]);
        QCOMPARE(color(1, {22, 21}), kCells[1]);
        QVERIFY(color(0, {4, 4}) != kCells[0]);
        QVERIFY(color(0, {23, 21}) != kCells[0]);

        RealInput::click(m_view->viewport(), cell(0, {3, 13}));   // in the margin around the box
        RealInput::click(m_view->viewport(), cell(0, {40, 13}));  // beside it
        RealInput::click(m_view->viewport(), cell(1, {10, 13}));
        RealInput::click(m_view->viewport(), cell(2, {10, 13}));
        RealInput::click(m_view->viewport(), cell(1, {10, 13}));
        QTRY_COMPARE(asked, QList<int>({2, 2, 0}));
    }

    // Views send key presses to their delegates, too; those have no position.
    void keysClickNothing()
    {
        QVXStyleButton button;
        button.setButtonImage(strip({16, 16}), {});
        QDelegateControl control(0);
        control.addButton(&button);
        control.setDrawAlignment(Qt::AlignLeft);
        QVXBaseStyleDelegate table;
        QVXControlStyleDelegate records;
        QBaseIconListDelegate icons;
        table.addButtonWidget(&control);
        records.addButtonWidget(&control);
        icons.addButtonWidget(&control);
        table.setCheckInColumn(0);
        m_model->chunks[0].getChunkControl()->addControl(&button, PushButtonControl);
        QSignalSpy clicked(&button, &QVXStyleButton::emitClickIndex);
        for (QAbstractItemDelegate *delegate :
             std::initializer_list<QAbstractItemDelegate *>{&table, &records, &icons}) {
            show(delegate);
            m_view->setCurrentIndex(m_model->index(0, 0));
            m_view->setFocus();
            for (int key : {Qt::Key_A, Qt::Key_Down, Qt::Key_Up, Qt::Key_F2, Qt::Key_Return})
                QTest::keyClick(m_view.get(), Qt::Key(key));
        }
        QCOMPARE(clicked.count(), 0);
        QCOMPARE(table.getMousePoint(), QPoint());
        QCOMPARE(icons.getMousePoint(), QPoint());
    }

    void releaseOnAnotherRowIsNoClick()
    {
        QVXStyleButton button;
        button.setButtonImage(strip({16, 16}), {});
        button.setPos({10, 5});
        QDelegateControl control(0);
        control.addButton(&button);
        QBaseIconListDelegate delegate;
        delegate.addButtonWidget(&control);
        delegate.setHoverRow(0);
        show(&delegate);
        QCOMPARE(color(0, {10, 5}), kCells[0]);
        QVERIFY(color(0, {9, 5}) != kCells[0]);

        QSignalSpy clicked(&delegate, &QBaseIconListDelegate::clickWidgt);
        RealInput::moveTo(m_view->viewport(), cell(0, {15, 10}));
        RealInput::press();
        RealInput::moveTo(m_view->viewport(), cell(1, {15, 10}));
        RealInput::release();
        RealInput::click(m_view->viewport(), cell(2, {15, 10}));
        QTRY_COMPARE(clicked.count(), 1);
        QCOMPARE(clicked[0][0].toModelIndex().row(), 2);
    }

    void picturesFillTheirRectangle_data()
    {
        QTest::addColumn<int>("type");
        QTest::addColumn<QRect>("left");   // where the picture's red left half shows
        QTest::addColumn<QRect>("right");  // and its green right half
        // A picture of 200 x 100 in 50 x 50.
        QTest::newRow("own size") << 0 << QRect(0, 0, 100, 100) << QRect(100, 0, 100, 100);
        QTest::newRow("stretched") << 1 << QRect(0, 0, 25, 50) << QRect(25, 0, 25, 50);
        QTest::newRow("fitted") << 2 << QRect(0, 12, 25, 25) << QRect(25, 12, 25, 25);
        QTest::newRow("filling") << 3 << QRect(0, 0, 25, 50) << QRect(25, 0, 25, 50);
    }
    void picturesFillTheirRectangle()
    {
        QFETCH(int, type);
        QFETCH(QRect, left);
        QFETCH(QRect, right);
        PictureDelegate delegate;
        delegate.picture = flat({400, 200}, Qt::red);
        QPainter(&delegate.picture).fillRect(200, 0, 200, 200, Qt::green);
        // The outer quarters, which filling cuts off.
        QPainter(&delegate.picture).fillRect(0, 0, 98, 200, type == 3 ? Qt::blue : Qt::red);
        delegate.setImageDrawType(drawPhotoType(type));
        delegate.setImageBgColor(Qt::white);
        m_model->setItemBgColor(Qt::white, Qt::white);

        const QImage image = paintItem(delegate, {50, 50}, {});
        for (int y = 0; y < 50; ++y) {
            for (int x = 0; x < 50; ++x) {
                if (x == left.right() || x == right.left())
                    continue;  // scaling blends the two halves
                const QColor expected = left.contains(x, y)    ? Qt::red
                                        : right.contains(x, y) ? Qt::green
                                                               : Qt::white;
                if (image.pixelColor(x, y) != expected)
                    QFAIL(qPrintable(
                        QString("%1 at %2, %3").arg(image.pixelColor(x, y).name()).arg(x).arg(y)));
            }
        }
    }

    void framesOfSelectedAndHoverItems_data()
    {
        QTest::addColumn<int>("frameWidth");
        QTest::addColumn<bool>("selected");
        QTest::addColumn<QColor>("edge");
        QTest::newRow("selected") << 3 << true << QColor(Qt::red);
        QTest::newRow("selected without a frame of its own") << 0 << true << QColor(Qt::green);
        QTest::newRow("under the mouse") << 3 << false << QColor(Qt::green);
    }
    void framesOfSelectedAndHoverItems()
    {
        QFETCH(int, frameWidth);
        QFETCH(bool, selected);
        PictureDelegate delegate;
        delegate.setFrameWidth(frameWidth);
        delegate.setFrameColor(Qt::red);
        delegate.setHoverFrameWidth(2);
        delegate.setHoverFrameColor(Qt::green);
        delegate.setHoverRow(0);
        const QImage image =
            paintItem(delegate, {40, 40}, selected ? QStyle::State_Selected : QStyle::State_None);
        QTEST(image.pixelColor(20, 0), "edge");
        QTEST(image.pixelColor(39, 20), "edge");
        QCOMPARE(image.pixelColor(20, 20),
                 selected ? delegate.getSelectedBgColor() : QColor(35, 35, 35));
    }

private:
    void show(QAbstractItemDelegate *delegate)
    {
        m_view->setItemDelegate(delegate);
        m_view->setStyleDelegate(qobject_cast<QVXBaseStyleDelegate *>(delegate));
        m_view->setColumnWidth(0, 100);
        QVERIFY(showActive(m_view.get()));
        // Away from the rows, whatever the test before did.
        RealInput::moveTo(m_view->viewport(), QPoint(250, 150));
    }
    /// A point of the first column's cell, in the viewport.
    QPoint cell(int row, const QPoint &position) const
    {
        return m_view->visualRect(m_model->index(row, 0)).topLeft() + position;
    }
    QColor color(int row, const QPoint &position) const
    {
        return m_view->viewport()->grab().toImage().pixelColor(cell(row, position));
    }
    QImage paintItem(const QBaseIconListDelegate &delegate, const QSize &size, QStyle::State state)
    {
        QImage image = flat(size, Qt::white);
        QPainter painter(&image);
        QStyleOptionViewItem option;
        option.rect = QRect(QPoint(), size);
        option.state = state | QStyle::State_Enabled;
        delegate.paint(&painter, option, m_model->index(0, 1));
        return image;
    }

    std::unique_ptr<ThreeRows> m_model;
    std::unique_ptr<QVXTableView> m_view;
};

static const RegisterTest<CellControlsTest> s_registered("asan");
#include "CellControlsTest.moc"
