#include <engines/verifier/display/StockView.h>
#include <engines/verifier/core/VerifierException.h>

#include <engines/collision/rigidframes.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/text/AttributeScope.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <exception>
#include <new>
#include <numbers>
#include <tuple>
#include <utility>

namespace verifier
{
namespace
{

using DrawMode = vxRovanVerifier::DrawMode;

/// How many pixels a cell may cover where the surface is shown roughly.
constexpr double RoughestCell = 1;
constexpr double RoughestAdaptiveCell = 2;
constexpr double RoughestCellInRun = 16; // a finer surface takes up to twenty times longer

constexpr misc::vxColor CollisionColor = {1, 0.15F, 0.1F};

PackedColor Pack(const misc::vxColor& color)
{
    const auto pack = [](float component)
    { return static_cast<std::uint8_t>(std::lround(255 * std::clamp(component, 0.0F, 1.0F))); };
    return {pack(color.GetRed()), pack(color.GetGreen()), pack(color.GetBlue()), 255};
}

/// What hasn't been cut has 0, and colours are opaque.
std::uint32_t GetLabel(const PackedColor& color)
{
    return std::bit_cast<std::uint32_t>(color);
}

/// The same to the eye, but another label.
PackedColor Mark(PackedColor color)
{
    --color.back();
    return color;
}

/// Whether the colour isn't that of a move, but of what is compared with the place.
bool IsOfPlace(std::uint32_t mode) noexcept
{
    return mode == DrawMode::Deviation || mode == DrawMode::GougeAndExcess || mode == DrawMode::RemovedMaterial;
}

bool IsOfMove(std::uint32_t mode) noexcept
{
    return mode == DrawMode::Tool || mode == DrawMode::Operation || mode == DrawMode::PathLength ||
           mode == DrawMode::Height || mode == DrawMode::Orientation;
}

/// Planes of OpenGL that nobody else has switched on.
class FreeClipPlanes
{
public:
    FreeClipPlanes()
    {
        GLint count = 0;
        glGetIntegerv(GL_MAX_CLIP_PLANES, &count);
        for (GLenum plane = GL_CLIP_PLANE0; plane < GL_CLIP_PLANE0 + static_cast<GLenum>(count); ++plane)
            if (glIsEnabled(plane) == GL_FALSE)
                m_planes.push_back(plane);
    }

    void Set(std::size_t number, const PictureView::Side& kept) const
    {
        if (number >= m_planes.size())
            throw VerifierException(codes::NoSectionPlane);
        const std::array<double, 4> equation = {kept.normal.x, kept.normal.y, kept.normal.z, kept.offset};
        glClipPlane(m_planes[number], equation.data());
        glEnable(m_planes[number]);
    }

private:
    std::vector<GLenum> m_planes;
};

/// Has things drawn nearer than they are.
///
/// glPolygonOffset would also look at how steep a triangle is. Of a thin one nobody can tell that rightly, so some
/// would be drawn over all that hides them.
class NearerScope
{
public:
    /// @param pixels how wide the distance would be across the view
    NearerScope(const PictureView& view, double pixels)
    {
        glGetDoublev(GL_PROJECTION_MATRIX, m_former.data());
        std::array<GLdouble, 16> nearer = m_former;
        nearer[14] -= pixels * view.GetDepthOfPixel();
        Load(nearer);
    }
    NearerScope(const NearerScope&) = delete;
    NearerScope& operator=(const NearerScope&) = delete;
    ~NearerScope() { Load(m_former); }

private:
    static void Load(const std::array<GLdouble, 16>& projection)
    {
        const mmedia::AttributeScope mode(GL_TRANSFORM_BIT);
        glMatrixMode(GL_PROJECTION);
        glLoadMatrixd(projection.data());
    }

    std::array<GLdouble, 16> m_former{};
};

cadcam::vxTMesh<float> MakeMesh(const StockShape& shape)
{
    std::vector<cadcam::vxTPoint3d<float>> points;
    std::vector<cadcam::MeshTriangle<float>> triangles;
    for (const Facet& facet : shape.GetFacets())
    {
        const auto first = static_cast<std::uint32_t>(points.size());
        for (const Vector& corner : facet.GetCorners())
            points.emplace_back(corner);
        triangles.push_back({.points = {first, first + 1, first + 2}, .normal = {}});
    }
    return {std::move(points), std::move(triangles), measures::vxUnitsFactory::Metric};
}

} // namespace

bool StockView::Settings::operator==(const Settings& other) const
{
    const auto getGeneral = [](const Settings& all)
    { return std::tie(all.mode, all.stockColor, all.hiddenChunks, all.shownContacts, all.showsEdges); };
    const auto getDeviations = [](const Settings& all)
    { return std::tie(all.deviationOffset, all.gougeThreshold, all.excessThreshold); };
    const auto getScheme = [&](const Settings& all)
    {
        const auto scheme = all.schemes.find(mode);
        return scheme == all.schemes.end() ? std::nullopt : std::optional(scheme->second);
    };
    return getGeneral(*this) == getGeneral(other) && getScheme(*this) == getScheme(other) &&
           (mode != DrawMode::Tool || toolColors == other.toolColors) &&
           (!IsOfPlace(mode) || getDeviations(*this) == getDeviations(other));
}

class StockView::Attempt
{
public:
    explicit Attempt(StockView& view) noexcept : m_view(view) {}
    Attempt(const Attempt&) = delete;
    Attempt& operator=(const Attempt&) = delete;
    ~Attempt()
    {
        if (std::uncaught_exceptions() > m_exceptionCount)
            m_view.Forget();
    }

private:
    StockView& m_view;
    int m_exceptionCount = std::uncaught_exceptions();
};

bool StockView::NeedsChunks() const noexcept
{
    return settings.mode == DrawMode::Chunks || !settings.hiddenChunks.empty();
}

bool StockView::Follow(const Subject& subject)
{
    const Shown shown = {subject, settings, subject.stock->GetChangeCount(), subject.touches->size()};
    if (m_picture && shown == m_shown)
    {
        m_shown.subject = subject;
        return false;
    }
    const bool isSame = m_picture && shown.subject == m_shown.subject && shown.settings == m_shown.settings;
    const std::size_t knownTouches = isSame ? m_shown.touchCount : 0;
    m_shown = shown;
    if (shown.settings.mode == DrawMode::RemovedMaterial && !m_uncut)
        m_uncut.emplace(MakeMesh(subject.stock->GetField().GetShape()));

    if (m_detail && (m_refined.change != shown.change || NeedsChunks()))
        DropDetail();
    const bool hasSameLabels = LabelMoves(isSame ? m_labels.size() : 0);
    if (!m_picture)
        m_picture.emplace(subject.stock->GetField().GetLattice(), MakeStyle());
    else if (!isSame || !hasSameLabels)
    {
        m_picture->Repaint(MakeStyle(), hasSameLabels);
        if (m_detail)
            m_detail->picture->Repaint(MakeStyle(*m_detail), hasSameLabels);
    }
    cadcam::BoundingBox<Vector> touched;
    for (const Touch& touch : std::span(*subject.touches).subspan(knownTouches))
        for (const Vector& corner : {touch.box.min, touch.box.max})
            touched.Extend(corner);
    if (touched.IsInitialized())
    {
        m_picture->MarkBox(*subject.stock, touched);
        if (m_detail)
            m_detail->picture->MarkBox(*m_detail->finer.stock, touched);
    }
    return true;
}

PictureStyle StockView::MakeStyle() const
{
    constexpr int smallPiece = 4; // where the colour may change from cell to cell
    const auto getColoring = [this](std::size_t tile)
    { return GetColoring(m_shown.subject.stock->GetField().GetLattice(), tile); };
    PictureStyle style = {&m_labels, getColoring, {}, Lattice::TileSize, m_shown.settings.showsEdges};
    if (IsOfPlace(m_shown.settings.mode))
        style.largestPiece = smallPiece;
    if (!m_shown.settings.hiddenChunks.empty())
        style.filter = [this](const TileSurfaces::Quad& quad)
        {
            const std::uint32_t chunk = m_shown.subject.chunks->Find(quad.materialTile, quad.materialVertex);
            return !m_shown.settings.hiddenChunks.contains(chunk);
        };
    return style;
}

/// Its moves have the colours that they have in the whole stock.
PictureStyle StockView::MakeStyle(Detail& detail) const
{
    detail.labels.clear();
    for (const std::uint32_t move : detail.finer.moves)
        detail.labels.push_back(m_labels[move - 1]);
    const auto getColoring = [this, &detail](std::size_t tile)
    {
        const auto getColor = [&detail, inWhole = GetColoring(detail.finer.stock->GetField().GetLattice(), tile)](
                                  const ColoredPoint& point)
        {
            const bool isUncut = (point.cause & StockCause) != 0 || point.cause == NoCause;
            return inWhole({point.place, isUncut ? NoCause : detail.finer.moves[point.cause - 1], point.quad});
        };
        return Coloring(getColor);
    };
    return {&detail.labels, getColoring, {}, FinerStock::LargestPiece, m_shown.settings.showsEdges};
}

void StockView::Refine(const Subject& subject, std::span<const VerifierUtil::RefineRegion> areas)
{
    if (NeedsChunks()) // which finer cells would divide in another way
        areas = {};
    const std::uint32_t change = subject.stock->GetChangeCount();
    if (m_refined.change == change && std::ranges::equal(m_refined.areas, areas))
        return;
    const Attempt attempt(*this);
    Follow(subject);
    DropDetail();
    m_refined = {{areas.begin(), areas.end()}, change};
    const std::optional<DetailChoice> choice = ChooseDetail(subject.stock->GetField().GetLattice(), areas);
    if (!choice)
        return;
    try
    {
        MakeDetail(subject, *choice);
    }
    catch (const std::bad_alloc&)
    {
        m_detail.reset();
        m_picture->SetLimit({});
    }
}

void StockView::MakeDetail(const Subject& subject, const DetailChoice& choice)
{
    const double cell = subject.stock->GetField().GetLattice().GetCell();
    std::optional<FinerStock> finer = FinerStock::Make(*subject.stock, choice.box, cell / choice.fineness);
    if (!finer)
        return;
    const double finerCell = finer->stock->GetField().GetLattice().GetCell();
    m_detail = std::make_unique<Detail>(Detail{std::move(*finer)});
    m_detail->picture.emplace(m_detail->finer.stock->GetField().GetLattice(), MakeStyle(*m_detail));
    m_detail->picture->SetLimit(PictureLimit{choice.box, true});
    for (const Touch& touch : *subject.touches)
        m_detail->picture->MarkBox(*m_detail->finer.stock, touch.box);
    PictureLimit rest = {choice.box};
    rest.box.Inflate(-finerCell * Vector{1, 1, 1}); // else one could look in between
    m_picture->SetLimit(rest);
}

void StockView::DropDetail()
{
    m_detail.reset();
    m_refined = {};
    m_picture->SetLimit({});
}

/// All cuts that belong to the same move of the programme count together.
/// @param known how many labels were made with these settings
/// @returns whether the picture is right: when a move goes on, it hears that all of that may have another colour
bool StockView::LabelMoves(std::size_t known)
{
    const LongList<MoveLabel>& labels = *m_shown.subject.labels;
    const auto isTogether = [&](std::size_t a, std::size_t b)
    { return std::ceil(labels[a].tag) == std::ceil(labels[b].tag) && labels[a].toolNumber == labels[b].toolNumber; };
    const bool isGoingOn = known > 0;
    while (known > 0 && known < labels.size() && isTogether(known - 1, known))
        --known;

    std::vector<std::uint32_t> changed; // moves that had other labels
    const std::size_t before = m_labels.size();
    m_labels.resize(labels.size());
    for (std::size_t first = known; first < labels.size();)
    {
        std::size_t last = first + 1;
        while (last < labels.size() && isTogether(first, last))
            ++last;
        const PackedColor color = Pack(GetMoveColor(first, last));
        for (; first < last; ++first)
        {
            const bool isTouching = (labels[first].contacts & m_shown.settings.shownContacts) != 0;
            const std::uint32_t label = GetLabel(isTouching ? Mark(color) : color);
            if (first < before && m_labels[first] != label)
                changed.push_back(static_cast<std::uint32_t>(first + 1));
            m_labels[first] = label;
        }
    }
    if (changed.empty() || !isGoingOn)
        return changed.empty();
    cadcam::BoundingBox<Vector> box;
    for (const std::uint32_t move : changed)
        for (const Touch passed(m_shown.subject.stock->GetMove(move), 0);
             const Vector& corner : {passed.box.min, passed.box.max})
            box.Extend(corner);
    m_picture->Relabel(box);
    return true;
}

misc::vxColor StockView::GetMoveColor(std::size_t first, std::size_t last) const
{
    const MoveLabel& label = (*m_shown.subject.labels)[first];
    const Settings& shown = m_shown.settings; // the others may change meanwhile
    if (!IsOfMove(shown.mode))
        return shown.stockColor;
    const VerifierUtil::ColorScheme& scheme = shown.schemes.at(shown.mode);
    if (shown.mode == DrawMode::Operation)
        return scheme.GetCountedColor(label.operation);
    if (shown.mode == DrawMode::Tool)
    {
        const auto color = shown.toolColors.find(label.toolNumber);
        return color == shown.toolColors.end() ? scheme.GetCountedColor(label.toolNumber) : color->second;
    }

    double value = 0;
    const Move* before = nullptr;
    for (; first < last; ++first)
    {
        const Move& move = m_shown.subject.stock->GetMove(static_cast<std::uint32_t>(first + 1));
        const Move* const previous = std::exchange(before, &move);
        if (previous != nullptr && AreFramesEqual(move.from, previous->from) && AreFramesEqual(move.to, previous->to))
            continue; // another part of the tool cuts on the same way
        const Motion motion(move.from, move.to);
        if (shown.mode == DrawMode::PathLength)
            value += GetLength(motion.GetShift());
        else if (shown.mode == DrawMode::Height)
            value += move.to.z - move.from.z;
        else
            value += GetLength(motion.GetTurn()) * 180 / std::numbers::pi;
    }
    // Few colours, so that large pieces of the surface have the same.
    constexpr float steps = 12;
    const misc::vxColor mixed = scheme.GetMixedColor(static_cast<float>(value));
    return {std::round(steps * mixed.GetRed()) / steps,
            std::round(steps * mixed.GetGreen()) / steps,
            std::round(steps * mixed.GetBlue()) / steps};
}

Coloring StockView::GetColoring(const Lattice& lattice, std::size_t tile) const
{
    const auto touched =
        std::make_shared<const TouchedPlaces>(lattice, tile, *m_shown.subject.touches, m_shown.settings.shownContacts);
    if (touched->IsEmpty())
        return [this](const ColoredPoint& point) { return GetColor(point); };
    return [this, touched](const ColoredPoint& point)
    { return touched->Contains(Vector(point.place)) ? Pack(CollisionColor) : GetColor(point); };
}

PackedColor StockView::GetColor(const ColoredPoint& point) const
{
    const bool isUncut = (point.cause & StockCause) != 0 || point.cause == NoCause;
    if (IsOfMove(m_shown.settings.mode) && !isUncut)
        return std::bit_cast<PackedColor>(m_labels[point.cause - 1]);
    return Pack(GetColorOfPlace(point));
}

misc::vxColor StockView::GetColorOfPlace(const ColoredPoint& point) const
{
    const auto& [subject, shown, change, touchCount] = m_shown;
    const auto getScheme = [&]() -> const VerifierUtil::ColorScheme& { return shown.schemes.at(shown.mode); };
    if (shown.mode == DrawMode::Chunks)
        return getScheme().GetCountedColor(subject.chunks->Find(point.quad.materialTile, point.quad.materialVertex));
    if (shown.mode == DrawMode::RemovedMaterial)
        return getScheme().GetMixedColor(static_cast<float>(-m_uncut->GetDistance(Vector(point.place))));
    if (!IsOfPlace(shown.mode) || subject.target == nullptr)
        return shown.stockColor;

    const auto distance = static_cast<float>(subject.target->GetDistance(Vector(point.place)));
    if (shown.mode == DrawMode::Deviation)
        return getScheme().GetMixedColor(distance);
    if (distance - shown.deviationOffset < shown.gougeThreshold)
        return getScheme().GetColor(0).color;
    if (distance - shown.deviationOffset > shown.excessThreshold)
        return getScheme().GetColor(getScheme().GetColorCount() - 1).color;
    return shown.stockColor;
}

void StockView::Draw(const Subject& subject)
{
    const Attempt attempt(*this);
    const bool isNew = Follow(subject);
    const mmedia::DrawingScope scope;
    const PictureView view;
    const double roughest = GetRoughest(IsMoving(view) || isNew);
    m_picture->Prepare(*subject.stock, view, roughest);
    if (m_detail)
        m_detail->picture->Prepare(*m_detail->finer.stock, view, roughest);
    Paint(view);
}

/// What is prepared.
void StockView::Paint(const PictureView& view)
{
    const bool isTransparent = glIsEnabled(GL_BLEND) == GL_TRUE;
    const auto draw = [&]
    {
        m_picture->Draw();
        if (m_detail)
            m_detail->picture->Draw();
    };

    const std::vector<PictureView::Side> kept = GetKept();
    const FreeClipPlanes planes;
    for (std::size_t i = 0; i < kept.size(); ++i)
        planes.Set(i, kept[i]);
    glEnable(GL_NORMALIZE);
    glEnable(GL_COLOR_MATERIAL);
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    glEnableClientState(GL_COLOR_ARRAY);
    constexpr double pixels = 2; // the finished part has the same surface, and would shine through here and there
    const NearerScope nearer(view, pixels);
    glFrontFace(view.IsMirrored() ? GL_CW : GL_CCW);
    glEnable(GL_CULL_FACE);
    if (isTransparent) // one sees through to the inner side of the surface, which lies behind
    {
        glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, 1);
        glCullFace(GL_FRONT);
        draw();
    }
    glCullFace(GL_BACK);
    draw();
    if (settings.showsEdges && kept.empty()) // a section doesn't hide those behind it
        PaintEdges(view);
    if (isTransparent)
        return;
    glCullFace(GL_FRONT);

    // Where the inner side can be seen, a section is in the way. It has the same depth everywhere, but nothing can
    // stand between both. So it is enough to light the inner side like the section.
    glDisableClientState(GL_NORMAL_ARRAY);
    glDisableClientState(GL_COLOR_ARRAY);
    const PackedColor color = Pack(settings.stockColor);
    glColor4ubv(color.data());
    for (std::size_t i = 0; i < kept.size(); ++i)
    {
        const Vector normal = -1.0 * kept[i].normal;
        glNormal3d(normal.x, normal.y, normal.z);
        if (kept.size() > 1)
            planes.Set(kept.size(), view.Divide(kept[i], kept[1 - i]));
        draw();
    }
}

/// Nearer than the surface, which would else hide half of each line.
void StockView::PaintEdges(const PictureView& view) const
{
    constexpr double pixels = 3;
    const mmedia::AttributeScope attributes(GL_CURRENT_BIT | GL_LIGHTING_BIT | GL_POINT_BIT);
    const NearerScope nearer(view, pixels);
    GLfloat width = 1;
    glGetFloatv(GL_LINE_WIDTH, &width);

    glDisable(GL_LIGHTING);
    glDisableClientState(GL_COLOR_ARRAY);
    glColor3f(0, 0, 0);
    glPointSize(width); // in which lines end
    m_picture->DrawEdges();
    if (m_detail)
        m_detail->picture->DrawEdges();
    glEnableClientState(GL_COLOR_ARRAY);
}

double StockView::GetRoughest(bool isMoving) const noexcept
{
    if (isHurried)
        return RoughestCellInRun;
    return isAdaptive && isMoving ? RoughestAdaptiveCell : RoughestCell;
}

/// Another view than in the last frames.
bool StockView::IsMoving(const PictureView& view)
{
    constexpr std::size_t mostParts = 4; // of a window
    if (std::ranges::find(m_lastViews, view) != m_lastViews.end())
        return false;
    m_lastViews.push_back(view);
    if (m_lastViews.size() > mostParts)
        m_lastViews.pop_front();
    return true;
}

/// What the sections leave.
std::vector<PictureView::Side> StockView::GetKept() const
{
    std::vector<PictureView::Side> kept;
    for (const SectionPlane& section : sections)
        if (const Vector direction(section.direction); section.isOn && GetLength(direction) > 0)
            kept.push_back({-1 / GetLength(direction) * direction, section.distance});
    return kept;
}

std::optional<StockView::Hit> StockView::Pick(const Subject& subject, const Vector& from, const Vector& to)
{
    const Attempt attempt(*this);
    Follow(subject);
    const Vector way = to - from;
    double first = 0;
    double last = 1;
    Vector section;
    for (const PictureView::Side& side : GetKept())
    {
        const double height = side.GetHeight(from);
        const double rise = Dot(side.normal, way);
        if (height < 0 && rise <= 0)
            return {};
        if (rise < 0)
            last = std::min(last, -height / rise);
        else if (height < 0 && -height / rise > first)
        {
            first = -height / rise;
            section = -1.0 * side.normal;
        }
    }

    constexpr double step = 1e-9;
    double distance = first;
    while (const auto hit = m_picture->Meet(*subject.stock, from, way, distance))
    {
        if (!hit->isEntering && distance == first && first > 0 && first <= last)
            return Hit{from + first * way, section, NoCause};
        if (hit->isEntering)
            return hit->distance <= last ? std::optional(Hit{from + hit->distance * way, hit->normal, hit->cause})
                                         : std::nullopt;
        distance = hit->distance + step;
    }
    return {};
}

}
