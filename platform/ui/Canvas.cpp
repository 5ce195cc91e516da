#include "platform/ui/Canvas.h"

#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Native.h"

#include <QBuffer>
#include <QFont>
#include <QFontMetrics>
#include <QGlyphRun>
#include <QGuiApplication>
#include <QImage>
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>
#include <QPolygonF>
#include <QTextLayout>

#include <cmath>
#include <cstdlib>
#include <map>
#include <unordered_map>
#include <vector>

QString ToQt(std::string_view text)
{
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

std::string FromQt(const QString& text)
{
    const QByteArray bytes = text.toUtf8();
    return {bytes.constData(), std::size_t(bytes.size())};
}

double ScreenScale()
{
    return qGuiApp ? qGuiApp->devicePixelRatio() : 1;
}

// ---- Fonts and shaped lines

namespace
{
struct ShapedLine {
    QList<QGlyphRun> runs; // placed from the left end of the line, its top at 0
    int width = 0;
};

struct TextHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct FontEntry {
    Font font;
    QFont qt;
    int ascent = 0, height = 0;
    // A page repaints the same few thousand texts over and over.
    std::unordered_map<std::string, ShapedLine, TextHash, std::equal_to<>> lines;

    explicit FontEntry(const Font& f) : font(f)
    {
        // The clearest of the free faces at 9 to 15 pixels; a glyph that one lacks comes from the next.
        static const QStringList families[] = {
            {"Liberation Sans", "NanumBarunGothic", "NanumGothic", "Noto Sans CJK KR", "DejaVu Sans"},
            {"Liberation Sans", "NanumBarunGothic", "NanumGothic", "DejaVu Sans"},
        };
        qt.setFamilies(families[int(f.face)]);
        qt.setPixelSize(std::max(f.Pixels(), 1));
        qt.setWeight(QFont::Weight(std::clamp(f.weight, 1, 1000)));
        qt.setHintingPreference(QFont::PreferFullHinting);
        qt.setStyleStrategy(QFont::StyleStrategy(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
        const QFontMetrics metrics(qt);
        ascent = metrics.ascent();
        height = metrics.ascent() + metrics.descent();
    }

    const ShapedLine& Line(std::string_view text)
    {
        if (const auto found = lines.find(text); found != lines.end())
            return found->second;
        constexpr std::size_t kKept = 4096;
        if (lines.size() >= kKept)
            lines.clear();
        ShapedLine line;
        QString plain = ToQt(text);
        for (QChar& c : plain) {
            if (c < u' ')
                c = u' ';
        }
        QTextLayout layout(plain, qt);
        layout.beginLayout();
        if (QTextLine shaped = layout.createLine(); shaped.isValid()) {
            shaped.setNumColumns(int(plain.size()));
            shaped.setPosition({0, ascent - shaped.ascent()});
            line.width = int(std::ceil(shaped.horizontalAdvance()));
        }
        layout.endLayout();
        line.runs = layout.glyphRuns();
        return lines.emplace(text, std::move(line)).first->second;
    }
};

FontEntry& Entry(const Font& font)
{
    static std::vector<std::unique_ptr<FontEntry>> entries;
    for (const auto& entry : entries) {
        if (entry->font == font)
            return *entry;
    }
    return *entries.emplace_back(std::make_unique<FontEntry>(font));
}

template <class Use>
void EachLine(std::string_view text, Use use)
{
    for (;;) {
        const std::size_t end = text.find('\n');
        std::string_view line = text.substr(0, end);
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        use(line);
        if (end == std::string_view::npos)
            return;
        text.remove_prefix(end + 1);
    }
}

QColor ToQColor(Colour c)
{
    return QColor::fromRgb(QRgb(c & 0xFFFFFF));
}
} // namespace

QRect ToQRect(Rect r)
{
    return {r.left, r.top, r.Width(), r.Height()};
}

const QFont& QtFont(const Font& font)
{
    return Entry(font).qt;
}

Size MeasureText(std::string_view text, const Font& font)
{
    FontEntry& entry = Entry(font);
    Size size;
    EachLine(text, [&](std::string_view line) {
        size.width = std::max(size.width, entry.Line(line).width);
        size.height += entry.height;
    });
    return size;
}

// ---- Pictures

struct Picture::Data {
    QImage image;
    Size extent;
};

Picture::Picture(Size size, double scale)
{
    if (size.width <= 0 || size.height <= 0)
        return;
    if (scale <= 0)
        scale = ScreenScale();
    QImage image(int(std::ceil(size.width * scale)), int(std::ceil(size.height * scale)),
                 QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        return;
    image.setDevicePixelRatio(scale);
    image.fill(0);
    m_data = std::make_shared<Data>(std::move(image), size);
}

Size Picture::Extent() const
{
    return m_data ? m_data->extent : Size();
}
double Picture::Scale() const
{
    return m_data ? m_data->image.devicePixelRatio() : 1;
}
int Picture::PixelWidth() const
{
    return m_data ? m_data->image.width() : 0;
}
int Picture::PixelHeight() const
{
    return m_data ? m_data->image.height() : 0;
}
int Picture::Stride() const
{
    return m_data ? int(m_data->image.bytesPerLine() / 4) : 0;
}

std::uint32_t* Picture::Pixels()
{
    if (!m_data)
        return nullptr;
    if (m_data.use_count() > 1)
        m_data = std::make_shared<Data>(*m_data);
    return reinterpret_cast<std::uint32_t*>(m_data->image.bits());
}

const std::uint32_t* Picture::Pixels() const
{
    return m_data ? reinterpret_cast<const std::uint32_t*>(m_data->image.constBits()) : nullptr;
}

Colour Picture::At(Point p) const
{
    if (!Rect::At({}, Extent()).Has(p))
        return kNoColour;
    const QRgb pixel = m_data->image.pixel(int((p.x + 0.5) * Scale()), int((p.y + 0.5) * Scale()));
    return qAlpha(pixel) == 0 ? kNoColour : Colour(pixel & 0xFFFFFF);
}

bool Picture::Save(std::string_view path) const
{
    if (!m_data)
        return false;
    // BMP readers disagree about transparency.
    const bool bmp = EqualNoCase(ExtensionOf(path), "bmp");
    const QImage image = bmp ? m_data->image.convertToFormat(QImage::Format_RGB32) : m_data->image;
    QByteArray bytes;
    QBuffer buffer(&bytes);
    return image.save(&buffer, bmp ? "BMP" : "PNG") &&
           ReplaceWholeFile(path, {bytes.constData(), std::size_t(bytes.size())});
}

Picture Picture::Load(std::string_view path)
{
    return PictureAccess::Make(QImage(ToQt(path)));
}

const QImage& PictureAccess::Image(const Picture& picture)
{
    static const QImage none;
    return picture.m_data ? picture.m_data->image : none;
}

Picture PictureAccess::Make(const QImage& image)
{
    Picture picture;
    if (image.isNull())
        return picture;
    const double scale = image.devicePixelRatio();
    picture.m_data = std::make_shared<Picture::Data>(image.convertToFormat(QImage::Format_ARGB32_Premultiplied),
                                                     Size{int(image.width() / scale), int(image.height() / scale)});
    return picture;
}

// ---- Canvas

Canvas::Canvas(Picture& into) : m_own(std::make_unique<Native>()), m_native(m_own.get())
{
    if (into.Pixels()) { // makes it our own
        m_own->painter = new QPainter(&into.m_data->image);
        m_own->scale = into.Scale();
    } else {
        m_own->painter = new QPainter;
    }
}

Canvas::Canvas(Native& native) : m_native(&native) {}

Canvas::~Canvas()
{
    while (m_native->clips > 0)
        Unclip();
    if (m_own)
        delete m_own->painter;
}

void Canvas::Fill(Rect r, Colour c)
{
    if (c != kNoColour && !r.Empty())
        m_native->painter->fillRect(ToQRect(r), ToQColor(c));
}

void Canvas::FillAround(Rect r, Rect hole, Colour c)
{
    hole = hole.Shared(r);
    if (hole.Empty())
        return Fill(r, c);
    Fill({r.left, r.top, r.right, hole.top}, c);
    Fill({r.left, hole.top, hole.left, hole.bottom}, c);
    Fill({hole.right, hole.top, r.right, hole.bottom}, c);
    Fill({r.left, hole.bottom, r.right, r.bottom}, c);
}

void Canvas::Frame(Rect r, int width, Colour c)
{
    if (width > 0)
        FillAround(r, r.Shrunk(width), c);
    else if (width < 0)
        FillAround(r.Shrunk(width), r, c);
}

// The pixels from `from` up to, not including, `to` as rectangles one pixel thick. On a dense screen the steps of a
// slanted line are as fine as the screen.
void Canvas::Line(Point from, Point to, Colour c, bool dashed)
{
    const int dx = to.x - from.x, dy = to.y - from.y;
    const int length = std::max(std::abs(dx), std::abs(dy));
    if (length == 0 || c == kNoColour)
        return;
    QPainter& painter = *m_native->painter;
    const QColor colour = ToQColor(c);
    const bool flat = std::abs(dx) >= std::abs(dy);
    const int major = flat ? dx : dy, minor = flat ? dy : dx;
    const int step = major < 0 ? -1 : 1;
    // One run: pixels `begin` to `end` along the longer axis, `offset` on the other.
    auto run = [&](int begin, int end, int offset, int parts) {
        const int low = step > 0 ? begin : parts - end, high = step > 0 ? end : parts - begin;
        if (parts == 1 || (low % parts == 0 && high % parts == 0 && offset % parts == 0)) {
            const int a = low / parts, n = (high - low) / parts, o = offset / parts;
            painter.fillRect(flat ? QRect(from.x + a, from.y + o, n, 1) : QRect(from.x + o, from.y + a, 1, n), colour);
        } else {
            const double a = double(low) / parts, n = double(high - low) / parts, o = double(offset) / parts;
            painter.fillRect(flat ? QRectF(from.x + a, from.y + o, n, 1) : QRectF(from.x + o, from.y + a, 1, n),
                             colour);
        }
    };
    if (minor == 0 && !dashed)
        return run(0, length, 0, 1);
    if (dashed) {
        for (int i = 0; i < length; ++i) {
            if (i % 3 == 0 && minor == 0)
                run(i, std::min(i + 2, length), 0, 1);
            else if (i % 3 < 2 && minor != 0)
                run(i, i + 1, int(std::lround(double(minor) * i / length)), 1);
        }
        return;
    }
    const int parts = m_native->scale == std::floor(m_native->scale) ? int(m_native->scale) : 1;
    const int steps = length * parts, across = std::abs(minor) * parts, side = minor < 0 ? -1 : 1;
    int error = steps / 2, offset = 0, begin = 0;
    for (int i = 1; i <= steps; ++i) {
        error -= across;
        if (error < 0 || i == steps) {
            run(begin, i, offset * side, parts);
            begin = i;
            if (error < 0) {
                error += steps;
                ++offset;
            }
        }
    }
}

void Canvas::RoundFrame(Rect r, Colour c)
{
    Fill({r.left + 1, r.top, r.right - 1, r.top + 1}, c);
    Fill({r.left + 1, r.bottom - 1, r.right - 1, r.bottom}, c);
    Fill({r.left, r.top + 1, r.left + 1, r.bottom - 1}, c);
    Fill({r.right - 1, r.top + 1, r.right, r.bottom - 1}, c);
}

void Canvas::Text(Rect r, std::string_view text, const Font& font, Colour c, unsigned align, bool clip)
{
    if (text.empty() || c == kNoColour || (clip && r.Empty()))
        return;
    FontEntry& entry = Entry(font);
    QPainter& painter = *m_native->painter;
    const bool several = !(align & kAlignOneLine) && text.find('\n') != std::string_view::npos;
    const int lines = several ? 1 + int(std::count(text.begin(), text.end(), '\n')) : 1;
    const int height = lines * entry.height;
    const int space = several ? std::max(r.Height() - height, 0) : r.Height() - height;
    int y = r.top;
    if (align & kAlignMiddle)
        y += space >> 1; // rounds down below 0 too
    else if (align & kAlignBottom)
        y += space;
    bool clipped = false;
    painter.setPen(ToQColor(c));
    auto draw = [&](std::string_view part) {
        const ShapedLine& line = entry.Line(part);
        int x = r.left;
        if (align & kAlignCentre)
            x += (r.Width() - line.width) >> 1;
        else if (align & kAlignRight)
            x += r.Width() - line.width;
        if (clip && !clipped && (x < r.left || x + line.width > r.right || y < r.top || y + entry.height > r.bottom)) {
            clipped = true;
            Clip(r);
            painter.setPen(ToQColor(c));
        }
        for (const QGlyphRun& run : line.runs)
            painter.drawGlyphRun(QPointF(x, y), run);
        y += entry.height;
    };
    if (several)
        EachLine(text, draw);
    else
        draw(text);
    if (clipped)
        Unclip();
}

void Canvas::Draw(const Picture& picture, Point to)
{
    Draw(picture, Rect::At({}, picture.Extent()), to);
}

void Canvas::Draw(const Picture& picture, Rect from, Point to)
{
    Stretch(picture, from, Rect::At(to, from.Extent()));
}

void Canvas::DrawPale(const Picture& picture, Point to)
{
    m_native->painter->setOpacity(0.4);
    Draw(picture, to);
    m_native->painter->setOpacity(1);
}

void Canvas::Stretch(const Picture& picture, Rect from, Rect to)
{
    if (!picture || from.Empty() || to.Empty())
        return;
    const double scale = picture.Scale();
    const bool exact = scale == m_native->scale;
    QPainter& painter = *m_native->painter;
    if (exact && scale == 1 && from.Extent() == to.Extent()) {
        painter.drawImage(QPoint(to.left, to.top), picture.m_data->image, ToQRect(from));
        return;
    }
    if (!exact)
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // At a broken scale two faces of a picture share a column of pixels: only whole ones inside are taken.
    const double left = std::ceil(from.left * scale), top = std::ceil(from.top * scale);
    const double width = std::max(std::floor(from.right * scale) - left, scale / 2);
    const double height = std::max(std::floor(from.bottom * scale) - top, scale / 2);
    painter.drawImage(QRectF(ToQRect(to)), picture.m_data->image, QRectF(left, top, width, height));
    if (!exact)
        painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
}

void Canvas::Tile(const Picture& picture, Rect from, Rect to)
{
    if (!picture || from.Empty() || to.Empty())
        return;
    for (int y = to.top; y < to.bottom; y += from.Height()) {
        for (int x = to.left; x < to.right; x += from.Width()) {
            const Rect part = {from.left, from.top, std::min(from.right, from.left + to.right - x),
                               std::min(from.bottom, from.top + to.bottom - y)};
            Draw(picture, part, {x, y});
        }
    }
}

void Canvas::Clip(Rect r)
{
    m_native->painter->save();
    m_native->painter->setClipRect(ToQRect(r.Empty() ? Rect() : r), Qt::IntersectClip);
    ++m_native->clips;
}

void Canvas::Unclip()
{
    if (m_native->clips == 0)
        return;
    --m_native->clips;
    m_native->painter->restore();
}

// ---- Smooth shapes

namespace
{
QPainterPath PathOf(std::span<const PointF> points, bool closed)
{
    QPainterPath path;
    path.setFillRule(Qt::WindingFill);
    if (points.empty())
        return path;
    path.moveTo(points[0].x, points[0].y);
    for (const PointF& p : points.subspan(1))
        path.lineTo(p.x, p.y);
    if (closed)
        path.closeSubpath();
    return path;
}

void FillPath(const Canvas::Native& native, const QPainterPath& path, Colour c, Colour to)
{
    if (c == kNoColour)
        return;
    QBrush brush(ToQColor(c));
    if (to != kNoColour) {
        const QRectF box = path.boundingRect();
        QLinearGradient gradient(box.topLeft(), box.bottomLeft());
        gradient.setColorAt(0, ToQColor(c));
        gradient.setColorAt(1, ToQColor(to));
        brush = gradient;
    }
    native.painter->setRenderHint(QPainter::Antialiasing);
    native.painter->fillPath(path, brush);
    native.painter->setRenderHint(QPainter::Antialiasing, false);
}

void StrokePath(const Canvas::Native& native, const QPainterPath& path, double width, Colour c, Qt::PenCapStyle cap)
{
    if (c == kNoColour || width <= 0)
        return;
    native.painter->setRenderHint(QPainter::Antialiasing);
    native.painter->strokePath(path, QPen(ToQColor(c), width, Qt::SolidLine, cap, Qt::RoundJoin));
    native.painter->setRenderHint(QPainter::Antialiasing, false);
}
} // namespace

void Canvas::Shape(std::span<const PointF> points, Colour c)
{
    FillPath(*m_native, PathOf(points, true), c, kNoColour);
}

void Canvas::RoundRect(double x, double y, double width, double height, double radius, Colour c, Colour to)
{
    QPainterPath path;
    path.addRoundedRect(x, y, width, height, radius, radius);
    FillPath(*m_native, path, c, to);
}

void Canvas::Ellipse(double x, double y, double width, double height, Colour c, Colour to)
{
    QPainterPath path;
    path.addEllipse(x, y, width, height);
    FillPath(*m_native, path, c, to);
}

void Canvas::Stroke(std::span<const PointF> points, double width, Colour c, bool closed)
{
    StrokePath(*m_native, PathOf(points, closed), width, c, Qt::RoundCap);
}

void Canvas::StrokeRoundRect(double x, double y, double width, double height, double radius, double line, Colour c)
{
    QPainterPath path;
    path.addRoundedRect(x, y, width, height, radius, radius);
    StrokePath(*m_native, path, line, c, Qt::FlatCap);
}

void Canvas::Arc(double x, double y, double width, double height, double from, double sweep, double line, Colour c)
{
    const QRectF box(x, y, width, height);
    QPainterPath path;
    path.arcMoveTo(box, 90 - from);
    path.arcTo(box, 90 - from, -sweep);
    StrokePath(*m_native, path, line, c, Qt::FlatCap);
}

// ---- The pictures of the program

namespace
{
PictureSource g_source = nullptr;
std::map<int, Picture>& Kept()
{
    static std::map<int, Picture> kept;
    return kept;
}
} // namespace

void SetPictureSource(PictureSource source)
{
    g_source = source;
    ForgetPictures();
}

Picture GetPicture(int number)
{
    if (const auto found = Kept().find(number); found != Kept().end())
        return found->second;
    // Kept only when it is complete: a painter may ask for other pictures.
    Picture picture = g_source ? g_source(number) : Picture();
    Kept()[number] = picture;
    return picture;
}

void ForgetPictures()
{
    Kept().clear();
}
