#pragma once

#include <QColor>
#include <QWidget>

#include <atomic>

class QVXVideoShowWidget;

/// Fits the video view into itself, keeping the picture's aspect ratio, and fills the rest.
class QBaseVideoWindow : public QWidget
{
    Q_OBJECT

public:
    explicit QBaseVideoWindow(QWidget *parent = nullptr);

    virtual WId getWId();  // of the view
    virtual void SetOpenGl(bool) {}
    /// Places the view. Sizes below 1 are ignored.
    virtual void setVideoSize(int width, int height);

    // Any thread; the data is copied.
    virtual void showImage(unsigned char *data, unsigned int width, unsigned int height,
                           unsigned int bytesPerLine);
    virtual void showYUVImage(unsigned char **planes, int width, int height, int *lineSizes);
    /// Whether the view has had no picture since its last reset.
    bool isBlank() const { return m_isBlank; }

    QRect getVideoViewRect() const;
    void setBgColor(const QColor &color);
    /// After a change of the window that shows the view. Drops the picture.
    void resetOpenGl();
    /// Hides the view outside the window until the next size arrives.
    void resetPlayView();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QVXVideoShowWidget *m_view;  // child
    std::atomic_bool m_isBlank{true};
    QColor m_background{Qt::black};
};
