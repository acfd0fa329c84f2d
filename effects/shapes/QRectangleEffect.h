#pragma once

#include <QObject>

#include <vector>

class QImage;

/// The box behind a subtitle line: a small image of one colour as a BMP file in memory. The media
/// library stretches it to the size of the text.
class QRectangleEffect : public QObject
{
    Q_OBJECT

public:
    explicit QRectangleEffect(QObject *parent = nullptr);

    /// The colour is 0xAARRGGBB. With `same`, bytes that exist are handed out again.
    void setImageBgColor(int colour, bool &same);
    bool isCompareSame() const { return m_same; }

    /// The file; it belongs to this object and lives until the next call that makes it anew.
    virtual unsigned char *ProcessImage();
    int ImageDataLength() const { return int(m_file.size()); }
    void ReleaseDst();

    void RectangleEffect();
    void saveImageData(QImage *image);

private:
    bool m_same = false;
    quint32 m_colour = 0;
    std::vector<unsigned char> m_file;
};
