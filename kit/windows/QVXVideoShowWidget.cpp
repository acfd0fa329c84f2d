#include "QVXVideoShowWidget.h"

#include <QDebug>
#include <QOpenGLContext>
#include <QOpenGLShaderProgram>

#include <cstring>

namespace {

constexpr std::size_t kLongestQueue = 9;
constexpr std::size_t kMostSpare = 2;
constexpr int kLastLineOfBt601 = 576;

// Both shaders work as GLSL 1.10 and ES 1.00; Qt defines the precisions away for the former.
const char *const kVertexShader = R"(
attribute highp vec2 corner;
varying highp vec2 place;
void main()
{
    place = vec2(corner.x, 1.0 - corner.y);
    gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
}
)";

const char *const kPackedShader = R"(
varying highp vec2 place;
uniform sampler2D plane0;
void main()
{
    gl_FragColor = vec4(texture2D(plane0, place).bgr, 1.0);
}
)";

// `colour` holds the shares of V in red, U and V in green and U in blue.
const char *const kYuvShader = R"(
varying highp vec2 place;
uniform sampler2D plane0;
uniform sampler2D plane1;
uniform sampler2D plane2;
uniform mediump vec4 colour;
void main()
{
    mediump float y = (texture2D(plane0, place).r - 16.0 / 255.0) * 255.0 / 219.0;
    mediump float u = (texture2D(plane1, place).r - 128.0 / 255.0) * 255.0 / 224.0;
    mediump float v = (texture2D(plane2, place).r - 128.0 / 255.0) * 255.0 / 224.0;
    gl_FragColor = vec4(y + colour.x * v, y - colour.y * u - colour.z * v, y + colour.w * u, 1.0);
}
)";

/// From the shares of red and blue in the brightness.
QVector4D yuvColour(float red, float blue)
{
    const float green = 1 - red - blue;
    const float v = 2 * (1 - red);
    const float u = 2 * (1 - blue);
    return {v, u * blue / green, v * red / green, u};
}

}  // namespace

QVXVideoShowWidget::QVXVideoShowWidget(QWidget *parent)
    : QOpenGLWidget(parent)
{
    setMouseTracking(true);
    // Seen only where there is no OpenGL.
    QPalette black;
    black.setColor(QPalette::Window, Qt::black);
    setPalette(black);
    setAutoFillBackground(true);
}

QVXVideoShowWidget::~QVXVideoShowWidget()
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_closed = true;
    }
    // The base destroys the context, when this class is gone already.
    if (context())
        disconnect(context(), nullptr, this, nullptr);
    freeOpenGL();
}

void QVXVideoShowWidget::showImage(unsigned char *data, unsigned int width, unsigned int height,
                                   unsigned int bytesPerLine)
{
    const std::size_t lineBytes = std::size_t(width) * 4;
    if (!data || !width || !height || bytesPerLine < lineBytes)
        return;
    std::unique_ptr<Frame> frame = takeEmptyFrame("showImage too slow...");
    if (!frame)
        return;
    frame->isYuv = false;
    frame->planeCount = 1;
    frame->planes[0].assign(data, int(width), int(height), 4, int(bytesPerLine));
    queueFrame(std::move(frame));
}

void QVXVideoShowWidget::showYUVImage(unsigned char **planes, int width, int height, int *lineSizes)
{
    if (!planes || !planes[0] || !planes[1] || !planes[2] || !lineSizes || width <= 0 ||
        height <= 0)
        return;
    std::unique_ptr<Frame> frame = takeEmptyFrame("showYUVImage too slow...");
    if (!frame)
        return;
    frame->isYuv = true;
    frame->planeCount = 3;
    const int chromaWidth = (width + 1) / 2;
    const int chromaHeight = (height + 1) / 2;
    frame->planes[0].assign(planes[0], width, height, 1, lineSizes[0]);
    frame->planes[1].assign(planes[1], chromaWidth, chromaHeight, 1, lineSizes[1]);
    frame->planes[2].assign(planes[2], chromaWidth, chromaHeight, 1, lineSizes[2]);
    queueFrame(std::move(frame));
}

void QVXVideoShowWidget::Plane::assign(const unsigned char *data, int newWidth, int newHeight,
                                       int texelBytes, int bytesPerLine)
{
    width = newWidth;
    height = newHeight;
    const std::size_t lineBytes = std::size_t(width) * texelBytes;
    bytes.resize(lineBytes * height);
    for (int line = 0; line < height; ++line)
        std::memcpy(&bytes[line * lineBytes], data + std::ptrdiff_t(line) * bytesPerLine,
                    lineBytes);
}

/// Null, with a message, while too many frames wait.
std::unique_ptr<QVXVideoShowWidget::Frame> QVXVideoShowWidget::takeEmptyFrame(const char *tooSlow)
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    if (m_closed)
        return nullptr;
    if (m_waiting.size() >= kLongestQueue) {
        qDebug("%s", tooSlow);
        return nullptr;
    }
    if (m_spare.empty())
        return std::make_unique<Frame>();
    std::unique_ptr<Frame> frame = std::move(m_spare.back());
    m_spare.pop_back();
    return frame;
}

void QVXVideoShowWidget::queueFrame(std::unique_ptr<Frame> frame)
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    if (m_closed)
        return;
    m_waiting.push_back(std::move(frame));
    // Under the lock, so that the destructor cannot run in between.
    QMetaObject::invokeMethod(
        this, [this] { showNextFrame(); }, Qt::QueuedConnection);
}

void QVXVideoShowWidget::showNextFrame()
{
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        if (m_waiting.empty())
            return;
        if (m_frame && m_spare.size() < kMostSpare)
            m_spare.push_back(std::move(m_frame));
        m_frame = std::move(m_waiting.front());
        m_waiting.pop_front();
    }
    m_uploaded = false;
    update();
}

void QVXVideoShowWidget::reset()
{
    freeOpenGL();
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        m_waiting.clear();
        m_spare.clear();
    }
    m_frame.reset();
    update();
}

void QVXVideoShowWidget::freeOpenGL()
{
    if (!context())
        return;
    makeCurrent();
    m_program.reset();
    for (Texture &texture : m_textures) {
        if (texture.id)
            glDeleteTextures(1, &texture.id);
        texture = Texture();
    }
    doneCurrent();
    m_uploaded = false;
}

void QVXVideoShowWidget::initializeGL()
{
    initializeOpenGLFunctions();
    // The widget gets another context when it moves to another window.
    connect(context(), &QOpenGLContext::aboutToBeDestroyed, this, &QVXVideoShowWidget::freeOpenGL,
            Qt::UniqueConnection);
}

bool QVXVideoShowWidget::prepareProgram()
{
    if (!m_program || m_programIsYuv != m_frame->isYuv) {
        m_programIsYuv = m_frame->isYuv;
        m_program = std::make_unique<QOpenGLShaderProgram>();
        m_program->addShaderFromSourceCode(QOpenGLShader::Vertex, kVertexShader);
        m_program->addShaderFromSourceCode(QOpenGLShader::Fragment,
                                           m_programIsYuv ? kYuvShader : kPackedShader);
        m_program->bindAttributeLocation("corner", 0);
        m_program->link();
    }
    return m_program->isLinked() && m_program->bind();
}

void QVXVideoShowWidget::uploadFrame()
{
    const unsigned int format = m_frame->isYuv ? GL_LUMINANCE : GL_RGBA;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (int index = 0; index < m_frame->planeCount; ++index) {
        const Plane &plane = m_frame->planes[index];
        Texture &texture = m_textures[index];
        if (!texture.id)
            glGenTextures(1, &texture.id);
        glBindTexture(GL_TEXTURE_2D, texture.id);
        if (texture.width == plane.width && texture.height == plane.height &&
            texture.format == format) {
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, plane.width, plane.height, format,
                            GL_UNSIGNED_BYTE, plane.bytes.data());
            continue;
        }
        texture = {texture.id, plane.width, plane.height, format};
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexImage2D(GL_TEXTURE_2D, 0, int(format), plane.width, plane.height, 0, format,
                     GL_UNSIGNED_BYTE, plane.bytes.data());
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    m_uploaded = true;
}

void QVXVideoShowWidget::paintGL()
{
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    if (!m_frame || !prepareProgram())
        return;
    if (!m_uploaded)
        uploadFrame();

    static const char *const kSamplers[] = {"plane0", "plane1", "plane2"};
    for (int index = 0; index < m_frame->planeCount; ++index) {
        glActiveTexture(GL_TEXTURE0 + index);
        glBindTexture(GL_TEXTURE_2D, m_textures[index].id);
        m_program->setUniformValue(kSamplers[index], index);
    }
    if (m_frame->isYuv) {
        const bool isBt601 = m_frame->planes[0].height <= kLastLineOfBt601;
        m_program->setUniformValue("colour", isBt601 ? yuvColour(0.299f, 0.114f)
                                                     : yuvColour(0.2126f, 0.0722f));
    }
    static const float kCorners[] = {0, 0, 1, 0, 0, 1, 1, 1};
    m_program->enableAttributeArray(0);
    m_program->setAttributeArray(0, kCorners, 2);
    glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    m_program->disableAttributeArray(0);
    m_program->release();
    glActiveTexture(GL_TEXTURE0);
}
