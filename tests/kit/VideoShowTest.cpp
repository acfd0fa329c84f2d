#include "RegisterTest.h"

#include "QVXVideoShowWidget.h"

#include <QOpenGLFunctions>
#include <QTest>
#include <QVBoxLayout>

#include <atomic>
#include <memory>
#include <thread>

namespace {

std::atomic<int> s_tooSlow{0};

void countMessages(QtMsgType, const QMessageLogContext &, const QString &message)
{
    if (message.endsWith("too slow..."))
        ++s_tooSlow;
}

/// One colour in all three planes; the lines are longer than the picture, and the rest is white.
void showYuv(QVXVideoShowWidget &view, QSize size, int y, int u, int v)
{
    const int stride = size.width() + 27;
    std::vector<unsigned char> data[3];
    const int values[] = {y, u, v};
    unsigned char *planes[3];
    int strides[] = {stride, stride, stride};
    for (int plane = 0; plane < 3; ++plane) {
        const int width = plane ? (size.width() + 1) / 2 : size.width();
        const int height = plane ? (size.height() + 1) / 2 : size.height();
        data[plane].assign(std::size_t(stride) * height, 255);
        for (int line = 0; line < height; ++line)
            std::fill_n(&data[plane][std::size_t(line) * stride], width, values[plane]);
        planes[plane] = data[plane].data();
    }
    view.showYUVImage(planes, size.width(), size.height(), strides);
}

void showPacked(QVXVideoShowWidget &view, QSize size, unsigned int pixel, int paddingPixels = 0)
{
    const int stride = size.width() + paddingPixels;
    std::vector<unsigned int> data(std::size_t(stride) * size.height(), 0xFFFFFFFF);
    for (int line = 0; line < size.height(); ++line)
        std::fill_n(&data[std::size_t(line) * stride], size.width(), pixel);
    view.showImage(reinterpret_cast<unsigned char *>(data.data()), size.width(), size.height(),
                   stride * 4);
}

/// The largest difference of a channel from the colour, anywhere on the view.
int difference(QVXVideoShowWidget &view, const QColor &color)
{
    const QImage shown = view.grabFramebuffer().convertToFormat(QImage::Format_RGB32);
    int largest = shown.isNull() ? 255 : 0;
    for (int y = 0; y < shown.height(); ++y) {
        for (int x = 0; x < shown.width(); ++x) {
            const QColor pixel = shown.pixelColor(x, y);
            largest = std::max({largest, std::abs(pixel.red() - color.red()),
                                std::abs(pixel.green() - color.green()),
                                std::abs(pixel.blue() - color.blue())});
        }
    }
    return largest;
}

}  // namespace

class VideoShowTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_view = std::make_unique<QVXVideoShowWidget>();
        m_view->resize(160, 90);
        m_view->show();
        QVERIFY(QTest::qWaitForWindowExposed(m_view.get()));
        QVERIFY(m_view->isValid());
        QCOMPARE(difference(*m_view, Qt::black), 0);
    }

    void showsColorsOfTheStandards_data()
    {
        QTest::addColumn<QSize>("size");
        QTest::addColumn<QVector<int>>("yuv");
        QTest::addColumn<QColor>("color");
        QTest::newRow("BT.601 red")
            << QSize(720, 576) << QVector<int>{81, 90, 240} << QColor(255, 0, 0);
        QTest::newRow("BT.601 green")
            << QSize(720, 480) << QVector<int>{145, 54, 34} << QColor(0, 255, 0);
        QTest::newRow("BT.709 red")
            << QSize(1280, 720) << QVector<int>{63, 102, 240} << QColor(255, 0, 0);
        QTest::newRow("BT.709 blue")
            << QSize(1920, 1080) << QVector<int>{32, 240, 118} << QColor(0, 0, 255);
        QTest::newRow("white") << QSize(64, 64) << QVector<int>{235, 128, 128}
                               << QColor(255, 255, 255);
        QTest::newRow("odd size") << QSize(5, 3) << QVector<int>{126, 128, 128}
                                  << QColor(128, 128, 128);
    }
    void showsColorsOfTheStandards()
    {
        QFETCH(QSize, size);
        QFETCH(QVector<int>, yuv);
        QFETCH(QColor, color);
        showYuv(*m_view, size, yuv[0], yuv[1], yuv[2]);
        QTRY_VERIFY(difference(*m_view, color) <= 3);
    }

    void showsPackedPixelsOpaqueAndUpright()
    {
        showPacked(*m_view, {5, 3}, 0x00204080, 3);
        QTRY_COMPARE(difference(*m_view, QColor(0x20, 0x40, 0x80)), 0);

        unsigned int corners[] = {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0xFFFFFFFF};
        m_view->showImage(reinterpret_cast<unsigned char *>(corners), 2, 2, 8);
        const auto corner = [this](int x, int y) {
            return m_view->grabFramebuffer().pixelColor(x, y);
        };
        QTRY_COMPARE(corner(2, 2), QColor(Qt::red));
        QCOMPARE(corner(157, 2), QColor(Qt::green));
        QCOMPARE(corner(2, 87), QColor(Qt::blue));
        QCOMPARE(corner(157, 87), QColor(Qt::white));
    }

    void dropsFramesWhileTheGuiIsBusy()
    {
        s_tooSlow = 0;
        const QtMessageHandler before = qInstallMessageHandler(countMessages);
        std::thread worker([this] {
            for (unsigned int frame = 1; frame <= 12; ++frame)
                showPacked(*m_view, {16, 16}, frame * 0x101010);
        });
        worker.join();
        qInstallMessageHandler(before);
        QCOMPARE(s_tooSlow.load(), 3);
        QTRY_COMPARE(difference(*m_view, QColor(0x90, 0x90, 0x90)), 0);
    }

    void worksInEveryWindow()
    {
        showPacked(*m_view, {16, 16}, 0x0000FF00);
        QTRY_COMPARE(difference(*m_view, Qt::green), 0);

        // The new window has another context; the frame is still there, as for a paused video.
        QWidget window;
        auto *layout = new QVBoxLayout(&window);
        layout->addWidget(m_view.get());
        window.resize(300, 200);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        QTRY_COMPARE(difference(*m_view, Qt::green), 0);

        m_view->reset();
        QCOMPARE(difference(*m_view, Qt::black), 0);
        m_view->setParent(nullptr);
        m_view->resize(300, 200);
        m_view->show();
        QVERIFY(QTest::qWaitForWindowExposed(m_view.get()));
        showYuv(*m_view, {720, 576}, 81, 90, 240);
        QTRY_VERIFY(difference(*m_view, Qt::red) <= 3);
        m_view->makeCurrent();
        QCOMPARE(m_view->context()->functions()->glGetError(), GLenum(GL_NO_ERROR));
    }

    void endsWhileFramesArrive()
    {
        for (int round = 0; round < 5; ++round) {
            auto view = std::make_unique<QVXVideoShowWidget>();
            view->show();
            std::thread worker([&] {
                for (int frame = 0; frame < 8; ++frame)
                    showPacked(*view, {640, 360}, 0xFF0000FF);
            });
            QTest::qWait(5);
            worker.join();
            view.reset();
            QCoreApplication::processEvents();
        }
    }

private:
    std::unique_ptr<QVXVideoShowWidget> m_view;
};

static const RegisterTest<VideoShowTest> s_registered;

#include "VideoShowTest.moc"
