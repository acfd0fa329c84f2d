#include "PlainMasks.h"

#include "CWatermarkMotioner.h"
#include "QRotatedRectF.h"

#include <QByteArrayList>

#include <cmath>
#include <numeric>

namespace PlainMasks {
namespace {

using S = const Scene &;
using Rules = std::map<QByteArray, Rule>;
using std::clamp;
using std::max;
using std::min;

constexpr double kPi = 3.141592654;
const Pixel kKept(0, Pixel::Kept);

double clampSnap(double q)
{
    return q < 0 ? 0 : q > 1 || std::abs(q - 1) < 0.0001 ? 1 : q;
}

double clampSnap(S s)
{
    return clampSnap(s.eased);
}

double snapSnap(S s)
{
    return s.eased < 0.0001 ? 0 : clampSnap(s);
}

double clampClamp(S s)
{
    return clamp(s.eased, 0.0, 1.0);
}

bool in(int value, int from, int to)
{
    return value >= from && value < to;
}

int level(S s, bool isA)
{
    return isA ? s.a : s.b;
}

/// Where a line cuts a row or a column of `size` pixels.
int cut(double place, int size)
{
    return int(clamp(place, 0.0, double(size)));
}

double tangent(double degrees)
{
    return std::tan(degrees * kPi / 180);
}

double slant(double dy, double dx)
{
    return std::atan(dy / dx) * 180 / kPi;
}

/// A rule from a function that tells whether a pixel gets the level `a`.
template <class IsA>
Rule hard(IsA isA)
{
    return [isA](S s, int x, int y) {
        return Pixel(level(s, isA(s, x, y)));
    };
}

// Straight bands

bool inSplit(int place, int size, double q)
{
    const int half = cut(size * q + 0.5, size) >> 1;
    return in(place, size / 2 - half, size / 2 + half);
}

bool inMerge(int place, int size, double q)
{
    const int half = cut(size * q + 0.5, size) >> 1;
    return !in(place, half, size - half);
}

Pixel colThrough(S s, int x, int y)
{
    const int count = 6 * s.w / s.h;
    if (count < 1)
        return kKept;
    const int width = s.w / count;
    const int strip = x >= width * (count - 1) ? count - 1 : x / width;
    const int n = int(s.h * snapSnap(s));
    return level(s, strip % 2 ? y >= s.h - n : y < n);
}

Pixel xCross(S s, int x, int y)
{
    const double k = double(s.h) / s.w;
    const int t = int(std::ceil(double(s.w) / s.h));
    const int step = (s.a ? -255 : 255) / t;
    const int hb = int((s.h >> 1) * snapSnap(s));
    int raw[] = {int((y - hb) / k), int((y + hb) / k), int((s.h - y - hb) / k),
                 int((s.h - y + hb) / k)};
    if (y > s.h >> 1)
        std::swap_ranges(raw, raw + 2, raw + 2);
    const int e1 = cut(raw[0], s.w), e2 = cut(raw[1], s.w);
    const int e3 = cut(raw[2], s.w), e4 = cut(raw[3], s.w);
    int value = level(s, in(x, e1, e2) || in(x, e3, e4));
    const int wider = int(s.state.width * s.w) - int(s.state.height * s.h);
    const auto ramp = [&](bool drawn, int from, int to, int start) {
        if (wider > 0 && drawn && x >= from && x <= to)
            value = clamp(s.a + std::abs(x - start) * step, 0, 255);
    };
    ramp(e1 > 0, max(e1 - t + 1, 1), e1, e1);
    ramp(raw[2] > raw[1] && e2 >= 2, e2 - 1, e2 + t - 1, e2 - 1);
    ramp(raw[2] > raw[1] && e3 < s.w, e3 - t + 1, e3, e3);
    ramp(raw[3] < s.w, e4 - 1, e4 + t - 1, e4 - 1);
    return wider < 0 && ((x > 0 && (x == e1 || x == e2)) || x == e3 || x == e4) ? 128 : value;
}

Pixel oblique(S s, int x, int y)
{
    const double cot = 5.671281842404379;
    const double d = (s.h >> 1) + (s.w >> 1) * 0.17632698;
    const int x0 = int(d * (1 - clampClamp(s)) / 0.17632698 - y * cot + 0.5);
    const int x1 = int(d * (1 + clampClamp(s)) / 0.17632698 - y * cot + 0.5);
    const int g = s.a ? 1 : -1;
    if (in(x1, 0, s.w) && in(x, x1, int(x1 + cot))) {
        const int first = x1 < 6 ? int(s.a - (cot - x1) * 44 * g / cot) : s.a - 44 * g;
        return clamp(first - (x - x1) * 44 * g, 0, 255);
    }
    if (in(x0, 0, s.w) && in(x, x0 - 5, x0))
        return s.b + (x0 < 5 ? (5 - x0) * 51 * g / 5 + x * 51 * g : 51 * (x - x0 + 6) * g);
    return level(s, in(x, x0, x1));
}

void addSplits(Rules &r)
{
    r["Col Split"] = hard([](S s, int x, int) { return inSplit(x, s.w, clampSnap(s)); });
    r["Col Merge"] = hard([](S s, int x, int) { return inMerge(x, s.w, s.eased); });
    r["Row Split"] = hard([](S s, int, int y) { return inSplit(y, s.h, s.eased); });
    r["Row Merge"] = hard([](S s, int, int y) { return inMerge(y, s.h, s.eased); });
    r["Row Through"] = hard([](S s, int x, int y) {
        const int n = int(s.w * snapSnap(s));
        return s.h < 6 || min(y / (s.h / 6), 5) % 2 ? x >= s.w - n : x < n;
    });
    r["Col Through"] = colThrough;
    r["Cross Split"] = hard([](S s, int x, int y) {
        const auto inArm = [q = snapSnap(s)](int place, int half) {
            return in(place, int(half * (1 - q)), int(half * (1 + q)));
        };
        return inArm(x, s.w >> 1) || inArm(y, s.h >> 1);
    });
    r["Cross Merge"] = hard([](S s, int x, int y) {
        const auto inArm = [q = snapSnap(s)](int place, int size) {
            return in(place, (size - int(size * (1 - q))) >> 1, (size + int(size * (1 - q))) >> 1);
        };
        return !inArm(x, s.w) && !inArm(y, s.h);
    });
    r["X Cross Split"] = xCross;
    r["Oblique Row Split"] = oblique;
}

// Cells and figures

Pixel grid(S s, int x, int y, bool grows)
{
    if (s.w < 40)
        return kKept;
    const int c = min(s.w / 20, s.h);
    const int m = int(c * (grows ? clampSnap(s) : 1 - clampSnap(s))) & ~1;
    const int o = (c - m) >> 1;
    return level(s, grows == (in(x % c, o, o + m) && in(y % c, o, o + m)));
}

Pixel shutter(S s, int place, int slat)
{
    return slat < 2 ? kKept : Pixel(level(s, place % slat < int(slat * clampSnap(s))));
}

Pixel roundZoom(S s, int x, int y, bool grows)
{
    const int cx = s.w >> 1, cy = s.h >> 1;
    const int f = int(min(s.w, s.h) * 0.15);
    const double q = grows ? snapSnap(s) : 1 - snapSnap(s);
    const int r = int(int(f + std::sqrt(float(cy * cy + cx * cx))) * q);
    const int d2 = (x - cx) * (x - cx) + (y - cy) * (y - cy);
    const int outer = level(s, !grows), inner = level(s, grows);
    if (grows ? d2 > r * r : d2 >= r * r)
        return outer;
    if (r > f && d2 < (r - f) * (r - f))
        return inner;
    const float share = f ? float(r - int(std::sqrt(d2))) / float(f) : 0;
    return {share * float(inner - outer) + float(outer), Pixel::SoftSingle};
}

bool pileUp(S s, int, int y)
{
    double rest = snapSnap(s);
    int i = 0;
    while ((rest -= (10 - i) / 55.0) > 0)
        ++i;
    const int free = s.h - i * (s.h / 10);
    const int edge = int(free * ((rest + (10 - i) / 55.0) / ((10 - i) / 55.0)));
    return y >= free || in(y, edge - s.h / 10, edge);
}

bool inDiamond(S s, int x, int y, double share, double above, double below)
{
    const double k = double(s.h) / s.w;
    const int r = int(((s.w >> 1) * k + s.h) * share);
    const int side = cut((y < s.h >> 1 ? above - y : y - below) / k, s.w >> 1);
    return in(y, (s.h >> 1) - r, (s.h >> 1) + r) && in(x, side, s.w - side);
}

Pixel grating(S s, int x, int y)
{
    const int size = s.h / 40, n = int(s.w * snapSnap(s)), m = int(s.h * snapSnap(s));
    bool isA = y < 40 * size && y / size % 2 ? x >= s.w - n : x < n;
    if (size > 0) {
        const bool inStrip = x / size % 2 ? y >= s.h - m : y < m;
        isA = inStrip || (isA && x < s.w / size * size);
    }
    return {double(level(s, isA)), Pixel::Painted};
}

void addShapes(Rules &r)
{
    r["Grid Zoom In"] = [](S s, int x, int y) {
        return grid(s, x, y, true);
    };
    r["Grid Zoom Out"] = [](S s, int x, int y) {
        return grid(s, x, y, false);
    };
    r["Horizontal Shutter"] = [](S s, int, int y) {
        return shutter(s, y, s.h / 12);
    };
    r["Vertical Shutter"] = [](S s, int x, int) {
        return shutter(s, x, s.w / 16);
    };
    r["Round Zoom In"] = [](S s, int x, int y) {
        return roundZoom(s, x, y, true);
    };
    r["Round Zoom Out"] = [](S s, int x, int y) {
        return roundZoom(s, x, y, false);
    };
    r["Staircase"] = hard([](S s, int x, int y) {
        const int h = s.h / 11, k = h ? min(y / h, 11) : 11;
        return x < cut((11 * h + s.w) * snapSnap(s) - k * h, s.w - 1);
    });
    r["Pile Up"] = hard(pileUp);
    r["Diamond Out"] = hard([](S s, int x, int y) {
        const double q = snapSnap(s);
        return inDiamond(s, x, y, q, (1 - q) * s.h, q * s.h);
    });
    r["Diamond In"] = hard([](S s, int x, int y) {
        const double q = snapSnap(s);
        return !inDiamond(s, x, y, 1 - q, q * s.h, (1 - q) * s.h);
    });
    r["Cross Grating"] = grating;
}

// Edges and fades

Pixel softErase(S s, int place, int size, bool forward)
{
    const int b = size >> 2;
    if (b == 0)
        return kKept;
    const int end = int((size + b) * (forward ? clampSnap(s) : 1 - clampSnap(s)));
    const int first = level(s, forward), last = level(s, !forward);
    if (!in(place, end - b, end))
        return place < end ? first : last;
    return {first + (place - (end - b) + 1) * (last - first) / double(b), Pixel::Soft};
}

Pixel linearWipe(S s, int x, int y)
{
    const int m = min(s.w, s.h), b = m >> 2;
    const int k = x - (int((s.w + s.h) * clampSnap(s)) - b - y);
    if (!in(k, 0, 2 * b))
        return level(s, k < 0);
    return {s.a + k * (double(s.b - s.a) / (m >> 1)), Pixel::Soft};
}

Pixel paintedErase(S s, int x, double share)
{
    return {double(level(s, x < int(clampSnap(share) * s.w))), Pixel::Painted};
}

void addErases(Rules &r)
{
    r["Erase Left"] = hard([](S s, int x, int) { return x < int(s.w * clampSnap(s)); });
    r["Erase Right"] = hard([](S s, int x, int) { return x >= s.w - int(s.w * clampSnap(s)); });
    r["Erase Up"] = hard([](S s, int, int y) { return y >= s.h - int(s.h * clampSnap(s)); });
    r["Erase Down"] = hard([](S s, int, int y) { return y < int(s.h * clampSnap(s)); });
    r["Erase Left 1"] = [](S s, int x, int) {
        return softErase(s, x, s.w, true);
    };
    r["Erase Right 1"] = [](S s, int x, int) {
        return softErase(s, x, s.w, false);
    };
    r["Erase Up 1"] = [](S s, int, int y) {
        return softErase(s, y, s.h, false);
    };
    r["Erase Down 1"] = [](S s, int, int y) {
        return softErase(s, y, s.h, true);
    };
    r["Linear Wipe"] = linearWipe;
    r["Triangle Erase"] = hard([](S s, int x, int y) {
        return x < int((s.w + s.h - (s.h >> 1)) * snapSnap(s) - std::abs(y - (s.h >> 1)));
    });
    r["Pull Down"] = [](S s, int, int y) {
        const double q = clampSnap(s);
        return y < int(s.h * (1 - std::abs(1 - 2 * q))) ? 0 : level(s, q >= 0.5);
    };
    r["Test1"] = [](S s, int x, int) {
        return paintedErase(s, x, 0.5 - std::cos(s.eased * kPi) * 0.5);
    };
    r["Test2"] = [](S s, int x, int) {
        return paintedErase(s, x, std::tan((s.eased - 0.5) * 2.4) * 0.1943897846841025 + 0.5);
    };
    for (const char *name : {"Alpha", "Fade Gray", "Ripple", "Test Transform Filter"})
        r[name] = [](S s, int, int) {
            return Pixel(s.a ? 255 * s.p : 255 - 255 * s.p, Pixel::Soft);
        };
    r["Test"] = r["Storage"] = [](S, int, int) {
        return kKept;
    };
}

// Turning rays

/// `first` below `from`, the band below `to`, then `last`.
Pixel zones(int place, int first, int from, const Pixel &band, int to, int last)
{
    return place < from ? first : place < to ? band : last;
}

Pixel sweep(S s, int x, int y)
{
    const int a = int(200 * clampSnap(s));
    const int cx = s.w >> 1, cy = s.h >> 1, dx = x - cx, dy = y - cy;
    const double t1 = tangent(a + 90), t2 = tangent(a + 70);
    const double e = clamp(180 + slant(dy, dx) - (a + 70), 0.0, 20.0);
    const Pixel band(std::trunc(s.a + (s.b - s.a) * e / 20 + (dy < 0 && a <= 89 ? 0.5 : 0)),
                     Pixel::Soft);
    if (a >= 90 && a <= 110) {
        const int y1 = cut(t1 * dx + cy, s.h), y2 = cut(t2 * dx + cy, s.h);
        return dx >= 0 ? zones(y, s.a, y2, band, y1, s.b) : zones(y, s.b, y1, band, y2, s.a);
    }
    const int x1 = cut(dy / t1 + cx, s.w), x2 = cut(dy / t2 + cx, s.w);
    if ((a <= 89) == ((dx >= 0) == (dy >= 0)))
        return level(s, a > 89);
    return dy >= 0 ? zones(x, s.b, x1, band, x2, s.a) : zones(x, s.a, x2, band, x1, s.b);
}

Pixel sector(S s, int x, int y, double startAngle, double endAngle, int first)
{
    const auto crossing = [&](double angle) {
        return std::abs(std::tan(angle)) > 0.0001 ? int((y - s.h) / std::tan(angle)) : s.w;
    };
    const int xs = clamp(crossing(startAngle), int(-s.h * 0.57735 + 0.5), s.w);
    const int xe = crossing(endAngle) < 0 ? s.w : min(crossing(endAngle), s.w);
    const double value = first + (x - xs + 1) * double(255 - 2 * first) / (xe - xs);
    return zones(x, first, xs, {std::trunc(value + 0.5), Pixel::Soft}, xe, 255 - first);
}

Pixel scan(S s, int x, int y, bool clockwise)
{
    const double a = 400 * snapSnap(s);
    const double l = std::fmod((clockwise ? 230 + a : 270 - a) + 360, 360),
                 u = std::fmod(l + 40, 360);
    const int cx = s.w >> 1, cy = s.h >> 1, dx = x - cx, dy = y - cy;
    const bool left = l > 140 - 1e-6 && l<180 + 1e-6, right = l> 320 - 1e-6 || l < 1e-6;
    const bool upper = !left && !right && l > 180;
    double psi = slant(dy, dx ? dx : 1) + (dx < 0 ? 180 : dy < 0 || right ? 360 : 0);
    if (dx == 0 && !clockwise && !upper)
        psi = 90;
    const double e = clamp(std::remainder(clockwise ? psi - l : u - psi, 360), 0.0, 40.0);
    const Pixel band(std::trunc(s.a + (s.b - s.a) * e / 40 + (clockwise || upper ? 0.5 : 0)),
                     Pixel::Soft);
    const int atL = level(s, clockwise), atU = level(s, !clockwise);
    if (left || right) {
        const int yL = cut(tangent(l) * dx + cy, s.h), yU = cut(tangent(u) * dx + cy, s.h);
        if (left)
            return dx < 0 ? zones(y, atU, yU, band, yL, atL) : atL;
        return dx >= 0 ? zones(y, atL, yL, band, yU, atU) : atU;
    }
    const int xL = cut(dy / tangent(l) + cx, s.w), xU = cut(dy / tangent(u) + cx, s.w);
    if (!upper)
        return dy >= 0 ? zones(x, atU, xU, band, xL, atL) : dx < 0 ? atU : atL;
    if (int(a) < 90)
        return dy < 0 && (dx >= 0) == clockwise ? zones(x, atL, xL, band, xU, atU) : s.b;
    return dy < 0 && (dx < 0) == clockwise ? zones(x, atL, xL, band, xU, atU) : s.a;
}

Pixel radar(S s, int x, int y)
{
    const int a = int(360 * snapSnap(s)), a1 = (a + 230) % 360;
    const int cx = s.w >> 1, cy = s.h >> 1, dx = x - cx, dy = y - cy;
    const double t1 = std::tan((a + 270) % 360 / 180.0 * kPi), t2 = std::tan(a1 / 180.0 * kPi);
    const int r1 = cut(t1 * dx + cy, s.h), r2 = cut(t2 * dx + cy, s.h);
    const auto into = [&](int across, double plus) {
        return (std::atan(double(dy) / across) + plus) * 180 / kPi - a1;
    };
    const auto beam = [](double value) {
        return Pixel(std::trunc(value), Pixel::Painted);
    };
    if (a >= 270 && a <= 310) {
        if (dx < 0 && in(y, r1, r2))
            return beam((1 - clamp(into(dx, kPi), 0.0, 40.0) / 40) * -85 + 255);
    } else if (a >= 90 && a <= 130) {
        if (dx >= 0 && in(y, r2, r1))
            return beam(clamp(into(dx, a1 ? 2 * kPi : 0), 0.0, 40.0) * 85 / 40 + 170);
    } else {
        const int c1 = cut(dy / t1 + cx, s.w), c2 = cut(dy / t2 + cx, s.w);
        const auto whole = [](double c) {
            return clamp(int(c + 0.5), 0, 40);
        };
        if (a >= 131 && a <= 269 && dy >= 0 && in(x, c1, c2))
            return beam((whole(into(dx, dx < 0 ? kPi : 0)) / -40.0 + 1) * -85 + 255);
        if ((a < 90 || a >= 311) && dy < 0 && in(x, c2, c1))
            return beam(whole(into(dx ? dx : 1, dx < 0 ? kPi : 2 * kPi)) * 85 / 40 + 170);
    }
    return {170, Pixel::Blended};
}

void addTurns(Rules &r)
{
    r["Sweep"] = sweep;
    r["Sector Clockwise"] = [](S s, int x, int y) {
        const double angle = 1.570796327 + 2 * snapSnap(s) * kPi / 3;
        return sector(s, x, y, angle - 0.5235987756666667, angle, s.a);
    };
    r["Sector AntiClockwise"] = [](S s, int x, int y) {
        const double angle = -2 * snapSnap(s) * kPi / 3;
        return sector(s, x, y, angle, angle + 0.5235987756666667, s.b);
    };
    r["Scan"] = [](S s, int x, int y) {
        return scan(s, x, y, false);
    };
    r["Scan Clockwise"] = [](S s, int x, int y) {
        return scan(s, x, y, true);
    };
    r["Radar"] = radar;
}

// Rectangles and blocks

bool inCentre(int place, int size, double first, double last)
{
    return place >= (int(first) >= size / 2 ? size / 2 - 1 : int(first)) &&
           place <= max(int(last), size / 2);
}

bool around(S s, int x, int y)
{
    const double q = clampSnap(s);
    const int b = min(s.w, s.h) >> 2, wi = s.w - 2 * b, hi = s.h - 2 * b;
    if (q < 0.45) {
        const int v = int((s.h - b) * q / 0.45), h = int((s.w - b) * q / 0.45);
        return (y < v && x < b) || (y < b && x >= s.w - h) || (y >= s.h - b && x < h) ||
               (y >= s.h - v && x >= s.w - b);
    }
    const int h3 = int(wi * (q - 0.55) / 0.45), v3 = int(hi * (q - 0.55) / 0.45);
    return !in(x - b, 0, wi) || !in(y - b, 0, hi) ||
           (in(x - b - (wi - h3) / 2, 0, h3) && in(y - b - (hi - v3) / 2, 0, v3));
}

void addInserts(Rules &r)
{
    r["Insert"] = hard([](S s, int x, int y) {
        return x < int(s.w * clampSnap(s)) && y < int(s.h * clampSnap(s));
    });
    r["Insert Center"] = hard([](S s, int x, int y) {
        const auto inside = [q = snapSnap(s)](int place, int size) {
            return inCentre(place, size, size / 2 - size / 2 * q, size / 2 * q + size / 2);
        };
        return inside(x, s.w) && inside(y, s.h);
    });
    r["Insert Center 1"] = hard([](S s, int x, int y) {
        const auto inside = [q = snapSnap(s)](int place, int size) {
            return inCentre(place, size, size / 2 * q, size - size / 2 * q);
        };
        return !inside(x, s.w) || !inside(y, s.h);
    });
    const auto exit = [](S s, bool isA) {
        return s.a ? kKept : Pixel(level(s, isA));
    };
    r["Insert Left"] = [=](S s, int x, int) {
        return exit(s, x < int(s.w * clampClamp(s)));
    };
    r["Insert Right"] = [=](S s, int x, int) {
        return exit(s, x >= int(s.w - clampClamp(s) * s.w));
    };
    r["Insert Up"] = [=](S s, int, int y) {
        return exit(s, y >= int(s.h - clampClamp(s) * s.h));
    };
    r["Insert Down"] = [=](S s, int, int y) {
        return exit(s, y < int(s.h * clampClamp(s)));
    };
    r["LInsertUpREraseRight"] = hard([](S s, int x, int y) {
        const double q = clampSnap(s), v = (0.5 - q) * s.h;
        const int hw = s.w >> 1;
        if (q <= 0.55)
            return x < hw && (q > 0.45 || y >= int(v + v));
        return x < int((q - 0.55) * (s.w - hw) / 0.45 + hw);
    });
    r["Arround Zoom In"] = hard(around);
}

int randomSlot(int block, int count)
{
    static std::map<int, std::vector<int>> s_orders;
    std::vector<int> &order = s_orders[count];
    if (order.empty()) {
        std::vector<int> left(count);
        std::iota(left.begin(), left.end(), 0);
        for (std::srand(214); !left.empty();) {
            const auto drawn = left.begin() + std::rand() % left.size();
            order.push_back(*drawn);
            left.erase(drawn);
        }
    }
    return order[block];
}

Pixel block(S s, int x, int y, const QByteArray &name)
{
    const int size = max(s.w, s.h) < 8 ? 0 : (max(s.w, s.h) + 7) / 8;
    const int columns = !size ? 1 : s.w > s.h ? 8 : (s.w + size - 1) / size;
    const int rows = !size ? 1 : s.w > s.h ? (s.h + size - 1) / size : 8;
    const int i = size ? y / size : 0, j = size ? x / size : 0;
    const bool random = name.contains("Random");
    const int n = random ? rows * columns : rows + columns - 1;
    const int slot =
        random ? randomSlot(i * columns + j, n) : i + (name.endsWith('1') ? columns - 1 - j : j);
    const int d = int(s.span / ((n - 1) * 0.3 + 1.0));
    const int now =
        name == "Block Random Appear" ? int(std::lround(s.p * s.span)) : int(clampSnap(s) * s.span);
    const int t = now - slot * int(0.3 * d);
    if (!in(t, 0, d))
        return level(s, t >= 0);
    const double f = double(t) / d;
    if (name.contains("Appear"))
        return int(f * (s.a - s.b) + s.b);
    const bool grows = name.contains("Zoom In");
    const int z = int((grows ? f : 1.0 - f) * size), o = (size - z) / 2;
    return level(s, grows == (in(x - j * size, o, o + z) && in(y - i * size, o, o + z)));
}

void addBlocks(Rules &r)
{
    for (const QByteArray look : {"Appear", "Zoom In", "Zoom Out"}) {
        for (const QByteArray &name : QByteArrayList{"Block Random " + look, "Block Slope " + look,
                                                     "Block Slope " + look + " 1"})
            r[name] = [name](S s, int x, int y) {
                return block(s, x, y, name);
            };
    }
}

// Motions on a region; each function gives a level, or -1 for a pixel that it leaves.

struct Region
{
    int x, y, w, h;
};

int roll(S s, Region g, int x, int y, bool enters)
{
    const double a = 90 * s.p;
    const double theta = slant(x - (g.x - int(g.w * 0.1)), g.y + g.h - y);
    if (theta < a || theta > a + 20)
        return (theta < a) == enters ? 255 : 0;
    return enters ? int((theta - a) * -255 / 20 + 255) : int((theta - a) * 255 / 20);
}

int pinwheel(S s, Region g, int x, int y, bool enters)
{
    if (s.p < 0.0001 || std::abs(s.p - 1) < 0.0001)
        return (s.p > 0.5) == enters ? 255 : 0;
    const int cx = g.x + g.w / 2, dy = y - (g.y + g.h / 2);
    const int one = int(dy / std::tan(-kPi * s.p * 0.5) + cx);
    const int two = int(dy / std::tan((1 - s.p) * kPi * 0.5) + cx);
    const int lower = x < min(one, two) ? 255 : x < cx ? 0 : x < max(one, two) ? 255 : 0;
    return (dy >= 0) == enters ? lower : 255 - lower;
}

int skewSplit(S s, Region g, int x, int y, bool enters)
{
    const int f = int(min(s.w, s.h) * 0.04);
    const int half = int((int(g.w / 2 * 0.58) + g.h / 2) * s.p);
    const int m = int((x - (g.x + g.w / 2)) * -0.58 + (g.y + g.h / 2));
    const int lo = half < f ? m : m - half + f, hi = half < f ? m : m + half - f;
    const double value = y < m - half   ? 0
                         : y < lo       ? (y - m + half) * 255.0 / f
                         : y < hi       ? 255
                         : y < m + half ? (m + half - y) * 255.0 / f
                                        : 0;
    return int(enters ? value : 255 - value);
}

int drop(S s, Region g, int, int y, bool enters)
{
    double e = s.p;
    for (int k = 0; k < 6; ++k) {
        const double length = (enters ? 6 - k : k + 1) / 21.0;
        if ((e -= length) > 0)
            continue;
        const double f = (e + length) / length;
        const int sh = g.h / 6, still = (enters ? k : 5 - k) * sh;
        const int b = int((g.h - still) * f + (enters ? g.y : g.y + still));
        if (enters)
            return in(y, b - sh, b) || y >= g.y + g.h - still ? 255 : 0;
        return in(y, b, b + sh) || y < g.y + still ? 255 : 0;
    }
    return enters ? -1 : 0;
}

int roundRegion(S s, Region g, int x, int y, bool enters)
{
    const int f = int(min(s.w, s.h) * 0.08), hw = g.w / 2, hh = g.h / 2;
    const int r = int(s.p * int(f + std::sqrt(hh * hh + hw * hw)));
    const int d2 = (x - g.x - hw) * (x - g.x - hw) + (y - g.y - hh) * (y - g.y - hh);
    const float value = d2 > r * r                        ? 0
                        : r > f && d2 < (r - f) * (r - f) ? 255
                        : f ? float(r - int(std::sqrt(d2))) / float(f) * 255.0f
                            : 0;
    return int(enters ? value : 255.0f - value);
}

Rule onRegion(int (*levelOf)(S, Region, int, int, bool), bool enters)
{
    return [=](S s, int x, int y) {
        const auto &m = s.state;
        Region g{int((m.left - 0.5 * m.width) * s.w + 0.5),
                 int((m.top - 0.5 * m.height) * s.h + 0.5), int(s.w * m.width + 0.5),
                 int(s.h * m.height + 0.5)};
        if (m.angle % 360)
            CWatermarkMotioner::GetRotatedOutRect(g.x, g.y, g.w, g.h, m.angle, g.x, g.y, g.w, g.h);
        const int left = g.x - (levelOf == roll ? int(g.w * 0.1) : 0);
        if (!in(x, left, g.x + g.w) || !in(y, g.y, g.y + g.h))
            return kKept;
        const int value = levelOf(s, g, x, y, enters);
        return value < 0 ? kKept : Pixel(value, Pixel::Painted);
    };
}

void addRegions(Rules &r)
{
    for (const bool enters : {true, false}) {
        const QByteArray way = enters ? " Enter" : " Exit";
        r["Roll Clockwise" + way] = onRegion(roll, enters);
        r["Pinwheel" + way] = onRegion(pinwheel, enters);
        r["Skew Split" + way] = onRegion(skewSplit, enters);
        r["Drop" + way] = onRegion(drop, enters);
        r["Round Zoom In" + way] = onRegion(roundRegion, enters);
    }
    r["Test Text Motion Exit"] = r["Roll Clockwise Exit"];
    r["Test Text Motion Enter"] = [](S, int, int) {
        return kKept;
    };
}

// Without a row

Pixel ripple(S s, int x, int)
{
    const double q = clampSnap(s), u = double(x) / s.w - 0.5;
    double v =
        std::cos(u * 30 * (1 - q)) * std::pow(2.71828, -5 * u * u) * std::pow(1 - q, 1 / 3.0);
    v = q < 0.9 ? v : q;
    return {double(cut((s.a ? v : 1 - v) * 255, 255)), Pixel::Painted};
}

Pixel wave(S s, int x, int y)
{
    const int a = s.h / 20 + (s.h / 20 & 1);
    if (a == 0)
        return kKept;
    const int base =
        int((a + s.h) * (std::cos(12.566370616 * s.p + 1.570796327) * 0.125 + (1 - s.p)));
    const double phase = s.w < 10 ? 0 : (x - int(s.w * s.p)) * (6.283185308 / (s.w / 10));
    const int edge = cut(std::sin(phase) * (a >> 1) + (base - (a >> 1)), s.h - 1);
    return {double(level(s, y >= edge)), Pixel::Painted};
}

void addUnlisted(Rules &r)
{
    r["Ripple Mask"] = ripple;
    r["Left Down Right Up"] = hard([](S s, int x, int y) {
        const double q = clampSnap(s);
        const auto [lo, hi] = std::minmax({int(s.h * q), int((1 - q) * s.h)});
        return y < lo ? x < s.w >> 1 : y < hi ? q >= 0.5 : x >= s.w >> 1;
    });
    r["Upper Right Lower Left"] = hard([](S s, int x, int y) {
        return y < s.h >> 1 ? x < int(s.w * clampSnap(s)) : x >= int((1 - clampSnap(s)) * s.w);
    });
    r["Wave"] = wave;
}

}  // namespace

const std::map<QByteArray, Rule> &rules()
{
    static const Rules s_rules = [] {
        Rules all;
        for (const auto add : {addSplits, addShapes, addErases, addTurns, addInserts, addBlocks,
                               addRegions, addUnlisted})
            add(all);
        return all;
    }();
    return s_rules;
}

Polygon::Polygon(const WM_MN::WMMotionChangeParam &state, const WM_MN::WMMotionChangeParam *next)
{
    const auto rect = [w = state.maskWidth, h = state.maskHeight](const auto &of) {
        return QRotatedRectF(of.left * w, of.top * h, of.width * w, of.height * h, of.angle);
    };
    if (next)
        m_corners = rect(state).Intersection(rect(*next));
}

bool Polygon::contains(int x, int y, bool wholeCorners, bool strictBox) const
{
    const int inset = strictBox ? 1 : 0;
    bool inside = false, left = false, right = false, top = false, bottom = false;
    for (std::size_t i = 0, j = m_corners.size() - 1; i < m_corners.size(); j = i++) {
        const double xi = m_corners[i].x(), yi = m_corners[i].y();
        const double xj = m_corners[j].x(), yj = m_corners[j].y();
        left |= x >= int(xi) + inset;
        right |= x <= int(xi) - inset;
        top |= y >= int(yi) + inset;
        bottom |= y <= int(yi) - inset;
        if (wholeCorners) {
            inside ^= (int(yi) > y) != (int(yj) > y) &&
                      x < (int(xj) - int(xi)) * (y - int(yi)) / (int(yj) - int(yi)) + int(xi);
        } else {
            inside ^= (yi > y) != (yj > y) && x < (xj - xi) * (y - yi) / (yj - yi) + xi;
        }
    }
    return inside && left && right && top && bottom;
}

}  // namespace PlainMasks
