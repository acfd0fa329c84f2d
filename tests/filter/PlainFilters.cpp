#include "PlainFilters.h"

#include <QPoint>

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

using Fields = QList<double>;

/// The new value of a colour byte or sample, by plane, column, row and byte.
using ByteRule = std::function<int(int, int, int, int)>;

/// The source of a pixel, by plane, column and row.
using PlaceRule = std::function<QPoint(int, int, int)>;

void forEachByte(const TestFrame &frame, const std::function<void(int, int, int, int)> &work)
{
    for (int plane = 0; plane < frame.planeCount(); ++plane) {
        for (int y = 0; y < frame.size(plane).height(); ++y) {
            for (int x = 0; x < frame.size(plane).width(); ++x) {
                for (int byte = 0; byte < frame.pixelBytes(); ++byte)
                    work(plane, x, y, byte);
            }
        }
    }
}

void compute(const TestFrame &dst, const TestFrame &src, const ByteRule &rule)
{
    forEachByte(src, [&](int plane, int x, int y, int byte) {
        const bool alpha = plane == 3 || byte == 3;
        dst.at(plane, x, y)[byte] = alpha ? src.at(plane, x, y)[byte] : rule(plane, x, y, byte);
    });
}

void move(const TestFrame &dst, const TestFrame &src, const PlaceRule &rule)
{
    forEachByte(src, [&](int plane, int x, int y, int byte) {
        const QPoint from = plane == 3 ? QPoint(x, y) : rule(plane, x, y);
        dst.at(plane, x, y)[byte] = src.at(plane, from.x(), from.y())[byte];
    });
}

struct Way
{
    double dx, dy, length;
};

/// From the centre in the first two fields; for chroma, to the first pixel of its block.
Way wayTo(const TestFrame &src, const Fields &f, int plane, int x, int y)
{
    const int step = plane == 0 ? 1 : 2;
    const double dx = double(x * step) / src.size().width() - f[0];
    const double dy = double(y * step) / src.size().height() - f[1];
    return {dx, dy, std::sqrt(dx * dx + dy * dy)};
}

PlaceRule warp(const QByteArray &name, const Fields &f, const TestFrame &src)
{
    return [&](int plane, int x, int y) {
        const auto [dx, dy, d] = wayTo(src, f, plane, x, y);
        const double radius = f[2];
        if (d >= radius)
            return QPoint(x, y);
        const double k = name == "Pinch" ? 1 + 2 * f[3] * (0.5 - d)
                                         : std::pow(1 - f[3] * (radius - d) / radius, 2);
        double sx = f[0] + dx * k;
        double sy = f[1] + dy * k;
        if (name == "Swirl") {
            const double a = 8 * (f[3] / 360) * std::pow((radius - d) / radius, 2);
            sx = f[0] + dx * std::cos(a) + dy * std::sin(a);
            sy = f[1] + dy * std::cos(a) - dx * std::sin(a);
        }
        return QPoint(int(sx * src.size(plane).width()), int(sy * src.size(plane).height()));
    };
}

PlaceRule ripple(const Fields &f, const TestFrame &src)
{
    return [&](int plane, int x, int y) {
        const int step = plane == 0 ? 1 : 2;
        const int width = src.size().width();
        const int height = src.size().height();
        const int ex = x * step - width / 2;
        const int ey = y * step - height / 2;
        const int tx = int(std::abs(ex) * 1024.0 / std::max(width, height));
        const int ty = int(std::abs(ey) * 1024.0 / std::max(width, height));
        const int m = std::max(tx, ty);
        const int r = m == 0 ? 0 : ((tx * tx + ty * ty) / m + m) / 2;
        const int period = int(1024 / (101 - f[3]));
        const int column = (r + period - int(period * f[5] / 20) % period) % period;
        const double wave =
            std::sin(column * (2 * M_PI / (1024 / (101 - f[3])))) * (f[4] * 1.024 * 1024);
        const int v = r == 0 ? 0 : int(wave * (1.0 / r - 1.0 / 1024));
        return QPoint(std::clamp(x * step + ((v * ex) >> 10), 0, width - 1) / step,
                      std::clamp(y * step + ((v * ey) >> 10), 0, height - 1) / step);
    };
}

PlaceRule mirror(bool across, const Fields &f, const TestFrame &src)
{
    return [&, across](int plane, int x, int y) {
        const auto side = [&](int of) {
            return across ? src.size(of).width() : src.size(of).height();
        };
        const int whole = int(side(0) * f[0] + 0.5);
        int shift = whole % (2 * side(0));
        if (std::abs(shift) > side(0))
            shift += shift > 0 ? -2 * side(0) : 2 * side(0);
        if (plane > 0)
            shift = whole / 2 - (whole - shift) / 2;
        int u = (across ? x : y) - shift;
        while (u < 0 || u >= side(plane))
            u = u < 0 ? -1 - u : 2 * side(plane) - 1 - u;
        return across ? QPoint(u, y) : QPoint(x, u);
    };
}

void tile(double scale, const TestFrame &dst, const TestFrame &src)
{
    const int tileW = int(src.size().width() * scale + 0.5) / 2 * 2;
    const int tileH = int(src.size().height() * scale + 0.5) / 2 * 2;
    if (tileW < 1 || tileH < 1)
        return;
    const int offX = int((src.size().width() - tileW) * 0.5 + 0.5);
    int y0 = tileH + int((src.size().height() - tileH) * 0.5 + 0.5);
    while (y0 > 0)
        y0 -= tileH;
    move(dst, src, [&](int plane, int x, int y) {
        const int step = plane == 0 ? 1 : 2;
        int x0 = plane == 0 ? offX : (offX + 1) / 2;
        while (x0 > 0)
            x0 -= tileW / step;
        int start = int(-y0 % tileH / scale + 0.5) / step;
        double c = 0;
        for (int i = 0; i < y % (tileH / step); ++i) {
            c += 1 / scale;
            if (start + int(c + 0.5) >= src.size(plane).height())
                c = start = 0;
        }
        return QPoint(int((x - x0) % (tileW / step) / scale + 0.5), start + int(c + 0.5));
    });
}

ByteRule blur(bool zoom, const Fields &f, const TestFrame &src)
{
    return [&, zoom](int plane, int x, int y, int byte) {
        static const int kWeights[2][9] = {{19, 15, 11, 6, 26, 19, 15, 11, 6},
                                           {19, 30, 11, 12, 102, 38, 15, 23, 6}};
        const auto snapped = [](double v) {
            return std::abs(v - std::round(v)) < 1e-6 ? std::round(v) : v;
        };
        int sum = 0;
        for (int k = 0; k < 9; ++k) {
            const double a = f[1] * 3.141592653 / 180;
            const int cx = int(src.size(plane).width() * f[0]);
            const int cy = int(src.size(plane).height() * f[1]);
            const double right =
                zoom ? (k - 4) * (cx - x) * f[2] / 100 : snapped((k - 4) * f[0] * std::cos(a));
            const double down =
                zoom ? (k - 4) * (cy - y) * f[2] / 100 : snapped((k - 4) * f[0] * std::sin(a));
            sum += kWeights[plane > 0][k] * src.at(plane, int(x + right), int(y + down))[byte];
        }
        if (plane > 0)
            return sum < 4096 ? 16 : sum >= 61696 ? 240 : sum >> 8;
        return !src.isPlanar() ? sum >> 7 : sum < 2048 ? 16 : sum >= 30208 ? 235 : sum >> 7;
    };
}

ByteRule vignette(const Fields &f, const TestFrame &src)
{
    return [&](int plane, int x, int y, int byte) {
        const double d = wayTo(src, f, plane, x, y).length;
        const double q = f[3] == f[2] ? 0 : (d - f[2]) / (f[3] - f[2]);
        const double factor = d < f[2]                ? 1
                              : d > f[3]              ? 0
                              : src.pixelBytes() == 4 ? 1 - q * q
                                                      : 1 - q;
        const int value = src.at(plane, x, y)[byte];
        return int(plane == 0 ? value * factor : (value - 128) * factor + 128);
    };
}

int gray(const uint8_t *pixel, bool redFirst)
{
    return (pixel[redFirst ? 0 : 2] * 306 >> 10) + (pixel[1] * 601 >> 10) +
           (pixel[redFirst ? 2 : 0] * 117 >> 10);
}

/// About twice the hypotenuse.
int newton(int x, int y)
{
    const int m = std::max(x, y);
    if (m == 0)
        return 0;
    const int a = ((x * x + y * y) / m + m) / 2;
    return (x * x + y * y) / a + a;
}

ByteRule focus(const Fields &f, const TestFrame &src)
{
    return [&](int plane, int x, int y, int byte) {
        const int c = src.at(plane, x, y)[byte];
        if (src.isPlanar() && plane == 0)
            return c;
        const QSize size = src.size(plane);
        const int half = newton(size.width(), size.height()) / 4;
        const int e = newton(std::abs(x - int(size.width() * f[0])),
                             std::abs(y - int(size.height() * f[1]))) /
                      2;
        const int r0 = int(f[2] * half);
        const int fw = int(std::max(f[3], 0.0) * half);
        const int g = plane == 0 ? gray(src.at(0, x, y), false) : 128;
        return e > r0 + fw ? g : e <= r0 ? c : int((g - c) * (double(e - r0) / fw) + c);
    };
}

ByteRule emboss(const Fields &f, const TestFrame &src)
{
    return [&](int plane, int x, int y, int byte) {
        static const int kWeights[2][9] = {{-2, -1, 0, -1, 0, 1, 0, 1, 2},
                                           {-2, -2, 0, -2, 0, 2, 0, 2, 2}};
        int relief = 0;
        for (int i = 0; i < 9; ++i)
            relief += kWeights[plane > 0][i] * src.at(plane, x + i % 3 - 1, y + i / 3 - 1)[byte];
        const int own = src.at(plane, x, y)[byte];
        if (plane > 0)
            return int(std::clamp((4 * own + f[0] * relief) / 4, 16.0, 240.0) + 0.5);
        const double v = own + f[0] * relief;
        return int(src.isPlanar() ? std::clamp(v, 16.0, 235.0) + 0.5 : std::clamp(v, 0.0, 255.0));
    };
}

ByteRule sketch(const Fields &f, const TestFrame &src)
{
    return [&](int plane, int x, int y, int byte) {
        if (plane > 0)
            return 128;
        const bool redFirst = QList<int>{kRgb24, kRgba, kRgb0}.contains(src.format());
        const auto p = [&](int right, int down) {
            const uint8_t *pixel = src.at(0, x + right, y + down);
            return src.isPlanar() ? *pixel : gray(pixel, redFirst);
        };
        const int edge = 6 * p(0, 0) - p(-1, -1) - p(1, -1) - p(-1, 1) - p(1, 1);
        if (src.isPlanar())
            return std::clamp(int(400 * f[0] - 200) + edge, 16, 235);
        const int g = std::clamp(int(400 * (1 - f[0]) - 200) + edge, 0, 255);
        return std::clamp(int((src.at(0, x, y)[byte] - g) * (1 - f[0]) + g), 0, 255);
    };
}

ByteRule comicbook(const TestFrame &src)
{
    return [&](int, int x, int y, int byte) {
        const uint8_t *b = src.at(0, x, y);
        const int a = std::abs(2 * b[0] - b[1] + b[2]);
        const int c = std::abs(b[2] - b[0] + 2 * b[1]);
        return std::min(255, (byte == 0 ? a * b[1] : byte == 1 ? a * b[2] : c * b[2]) >> 8);
    };
}

bool handles(const QByteArray &name, const TestFrame &src)
{
    if (name == "Comicbook")
        return src.pixelBytes() == 4;
    if (name == "Focus Color")
        return src.pixelBytes() != 3;
    return name == "Sketch" || src.format() != kBgr24;
}

}  // namespace

void plainFilter(const QByteArray &name, const Fields &fields, const TestFrame &dst,
                 const TestFrame &src)
{
    if (!handles(name, src))
        return;
    if (name == "Swirl" || name == "Pinch" || name == "Bulge")
        move(dst, src, warp(name, fields, src));
    else if (name == "Ripple")
        move(dst, src, ripple(fields, src));
    else if (name.startsWith("Mirror Move"))
        move(dst, src, mirror(name.endsWith('X'), fields, src));
    else if (name == "Tile Scale")
        tile(fields[0], dst, src);
    else if (name.endsWith("Blur"))
        compute(dst, src, blur(name == "Zoom Blur", fields, src));
    else if (name == "Vignette")
        compute(dst, src, vignette(fields, src));
    else if (name == "Focus Color")
        compute(dst, src, focus(fields, src));
    else if (name == "Emboss")
        compute(dst, src, emboss(fields, src));
    else if (name == "Sketch")
        compute(dst, src, sketch(fields, src));
    else if (name == "Comicbook")
        compute(dst, src, comicbook(src));
    else
        qFatal("no plain version of %s", name.constData());
}
