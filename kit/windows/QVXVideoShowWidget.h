#pragma once

#include <QOpenGLFunctions>
#include <QOpenGLWidget>

#include <array>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

class QOpenGLShaderProgram;

/// Shows video frames over its whole area; whoever places it keeps the aspect ratio. Black before
/// the first frame, after `reset` and where there is no OpenGL.
class QVXVideoShowWidget : public QOpenGLWidget, protected QOpenGLFunctions
{
    Q_OBJECT

public:
    explicit QVXVideoShowWidget(QWidget *parent = nullptr);
    ~QVXVideoShowWidget() override;

    // Any thread. The data is copied. While nine frames wait for the GUI thread, new ones are
    // dropped.

    /// Packed pixels 0xAARRGGBB, drawn opaque.
    void showImage(unsigned char *data, unsigned int width, unsigned int height,
                   unsigned int bytesPerLine);
    /// Three planes of YUV 4:2:0 in limited range. Up to 576 lines are taken as BT.601, more as
    /// BT.709.
    void showYUVImage(unsigned char **planes, int width, int height, int *lineSizes);

    // GUI thread.

    /// Drops all frames and everything that lies in the OpenGL context.
    void reset();
    /// Does nothing: the view of a playing video is never frozen.
    void setUpdatesEnabled(bool) {}

protected:
    void initializeGL() override;
    void paintGL() override;

private:
    struct Plane
    {
        int width = 0;  // in texels
        int height = 0;
        std::vector<unsigned char> bytes;  // without padding

        void assign(const unsigned char *data, int newWidth, int newHeight, int texelBytes,
                    int bytesPerLine);
    };
    struct Frame
    {
        bool isYuv = false;
        int planeCount = 0;
        std::array<Plane, 3> planes;
    };

    std::unique_ptr<Frame> takeEmptyFrame(const char *tooSlow);
    void queueFrame(std::unique_ptr<Frame> frame);
    void showNextFrame();
    void uploadFrame();
    bool prepareProgram();
    void freeOpenGL();

    // Under the mutex
    std::mutex m_mutex;
    std::deque<std::unique_ptr<Frame>> m_waiting;
    std::vector<std::unique_ptr<Frame>> m_spare;  // their memory is used again
    bool m_closed = false;

    // GUI thread
    std::unique_ptr<Frame> m_frame;
    bool m_uploaded = false;
    std::unique_ptr<QOpenGLShaderProgram> m_program;
    bool m_programIsYuv = false;
    struct Texture
    {
        unsigned int id = 0;
        int width = 0;
        int height = 0;
        unsigned int format = 0;
    };
    std::array<Texture, 3> m_textures;
};
