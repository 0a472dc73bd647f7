/*
 * Finds what touches one stock, or comes near it, in two stages. A mesh checker that knows the
 * uncut stock and a box around added material picks out what needs a closer look, and those
 * objects are then held against the cut stock as bodies passing along their way. Motions gather in
 * m_way until AwaitsCuts or CheckCollision plays them to the mesh checker; CheckCollision then
 * judges, notes the new places and empties the way. A failure on the way waits in m_look until the
 * caller's attempts take it.
 */
#include <rovan/verification/stock/vxRovanStaticKervaStockCollisionChecker.h>

#include <rovan/verification/StockCutting.h>

#include <engines/collision/rigidframes.h>
#include <engines/verifier/core/Solid.h>

#include <algorithm>
#include <array>
#include <set>
#include <utility>

using misc::vxstring;

namespace
{

misc::vxAutoPointer<cadcam::vxTMesh<float>> MakeBlock(const rovan::VerifiedStock::Box& box,
                                                      measures::vxMeasurable::Units units)
{
    using Mesh = cadcam::vxTMesh<float>;
    // Bit 0 of a corner's number picks x, bit 1 y and bit 2 z, so corner 5 lies at max.x, min.y,
    // max.z. Faces list their corners counterclockwise as seen from outside: 0, 4, 6, 2 goes along
    // z, then y, and faces towards negative x.
    constexpr std::array<std::array<std::uint32_t, 4>, 6> faces = {
        {{0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 2, 3, 1}, {4, 5, 7, 6}}};
    std::vector<Mesh::Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (unsigned corner = 0; corner < 8; ++corner)
        points.emplace_back((corner & 1) != 0 ? box.max.x : box.min.x,
                            (corner & 2) != 0 ? box.max.y : box.min.y,
                            (corner & 4) != 0 ? box.max.z : box.min.z);
    for (const auto& [a, b, c, d] : faces)
    {
        triangles.push_back({.points = {a, b, c}, .normal = {}});
        triangles.push_back({.points = {a, c, d}, .normal = {}});
    }
    return misc::MakeAutoPointer<Mesh>(std::move(points), std::move(triangles), units);
}

} // namespace

class vxRovanStaticKervaStockCollisionChecker::Collector final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        events.push_back(
            misc::MakeAutoPointer<vxRovCollisionEvent>(event.GetFirstObjectId(), event.GetSecondObjectId(), 0, 0));
    }
    void OnProximityEvent(const vxRovProximityEvent& event) override
    {
        events.push_back(misc::MakeAutoPointer<vxRovProximityEvent>(event));
    }

    Events events;
};

vxRovanStaticKervaStockCollisionChecker::vxRovanStaticKervaStockCollisionChecker(rovan::StockCutting& cutting,
                                                                                 const rovan::mkdStockGeometry& stock,
                                                                                 bool isDynamic, double safetyDistance)
    : m_cutting(cutting),
      m_stock(stock),
      m_stockName(stock.GetName()),
      m_addedName(m_stockName + u" (added)"),
      m_isDynamic(isDynamic),
      m_safetyDistance(safetyDistance),
      m_checker(0, {}, isDynamic, true, safetyDistance, false, {}),
      m_collector(misc::MakeAutoPointer<Collector>())
{
    m_checker.RegisterNotificationHandler(m_collector, true);
    // The box has to be known before other objects come, since AddObject pairs them with it. It
    // stays empty until FollowAdditions finds added material, and stands where the stock stands.
    m_checker.AddObject(m_addedName, vxRovCollisionChecker::Mesh());
    m_checker.ObjectChanged(m_addedName, stock.GetTransform());
    AddObject(stock);
}

vxRovanStaticKervaStockCollisionChecker::~vxRovanStaticKervaStockCollisionChecker() = default;

void vxRovanStaticKervaStockCollisionChecker::AddObject(const rovan::mkdKinematicObject& object)
{
    const vxstring& name = object.GetName();
    if (!m_checker.IsObjectAdded(name))
    {
        m_checker.AddObject(name, vxRovCollisionChecker::Mesh()); // its own may be refused, and another one come later
        m_checker.ObjectChanged(name, object.GetTransform());
        m_objects[name].place = object.GetTransform();
        if (name != m_stockName)
        {
            m_checker.AddCollisionPair(name, m_stockName);
            m_checker.AddCollisionPair(name, m_addedName);
        }
    }
    Object& known = m_objects.at(name);
    known.mesh = dynamic_cast<const rovan::mkdPolygonalGeometry&>(object).GetMesh();
    // The solid was made from the former mesh; GetPassingBody makes another when it is needed.
    known.solid = nullptr;
    m_checker.AddObject(name, known.mesh);
}

void vxRovanStaticKervaStockCollisionChecker::RemoveObject(const vxstring& name)
{
    m_checker.RemoveObject(name);
    m_objects.erase(name);
    // A motion left behind would make CheckCollision look for an object that is gone, and at()
    // would throw.
    std::erase_if(m_way, [&](const Motion& motion) { return motion.name == name; });
}

void vxRovanStaticKervaStockCollisionChecker::ObjectChanged(const vxstring& name, const Matrix& place)
{
    if (!m_objects.contains(name))
        return;
    // A jump replaces what the object did since the last check: after A to B and B to C, a jump to
    // D leaves only D. Marks between pieces have no name and stay.
    std::erase_if(m_way, [&](const Motion& motion) { return motion.name == name; });
    m_way.push_back({name, {}, place});
}

void vxRovanStaticKervaStockCollisionChecker::ObjectChanged(const vxstring& name, const Matrix& from, const Matrix& to)
{
    if (m_objects.contains(name))
        m_way.push_back({name, from, to});
}

void vxRovanStaticKervaStockCollisionChecker::BeginNextPiece()
{
    if (!m_way.empty())
        m_way.push_back({});
}

/// Another one than before, maybe a larger one. One that is being cut is shown now and then, too.
bool vxRovanStaticKervaStockCollisionChecker::HasNewStock() const
{
    return m_stock.GetStockHandleVersion() != m_handleVersion ||
           (m_stock.GetStockHandle() == nullptr && m_stock.GetVersion() != m_shownVersion);
}

/// @returns null for one that is as it was
const rovan::VerifiedStock* vxRovanStaticKervaStockCollisionChecker::FindCutStock() const
{
    const rovan::VerifiedStock* const stock = m_cutting.FindStock(m_stockName);
    return m_stock.GetStockHandle() != nullptr && stock != nullptr && stock->GetChangeCount() != 0 ? stock : nullptr;
}

void vxRovanStaticKervaStockCollisionChecker::FollowAdditions()
{
    const rovan::VerifiedStock* const stock = m_cutting.FindStock(m_stockName);
    const rovan::VerifiedStock::Box added = stock != nullptr ? stock->GetAdditions() : rovan::VerifiedStock::Box();
    if (std::exchange(m_added, added) != added)
        m_checker.AddObject(
            m_addedName, added.IsInitialized() ? MakeBlock(added, m_stock.GetUnits()) : vxRovCollisionChecker::Mesh());
}

void vxRovanStaticKervaStockCollisionChecker::LookAtUncutStock()
{
    const auto tell = [this](const vxstring& name, const Motion& motion)
    {
        if (motion.from)
            m_checker.ObjectChanged(name, *motion.from, motion.to);
        else
            m_checker.ObjectChanged(name, motion.to);
    };
    for (const Motion& motion : m_way)
    {
        if (motion.name.empty())
            m_checker.BeginNextPiece();
        else
            tell(motion.name, motion);
        // The box isn't in m_objects and gets no motions of its own, so it goes along with the
        // stock.
        if (motion.name == m_stockName)
            tell(m_addedName, motion);
    }
    m_collector->events.clear();
    m_look = {};
    m_look.Try([this] { m_checker.CheckCollision(false); });
    m_touchingUncut = std::exchange(m_collector->events, {});
}

/// @returns one event at most
StockCollisionChecker::Events vxRovanStaticKervaStockCollisionChecker::Judge(const rovan::VerifiedStock& stock,
                                                                             const vxstring& name)
{
    const verifier::PassingBody body = GetPassingBody(name);
    const auto isReached = [&](double distance) { return stock.IsReachedBy(body, static_cast<float>(distance)); };
    // Contact only counts when the body goes in as deep as the tolerance: with 0.1, the stock must
    // be reached at a distance of -0.1. A negative tolerance counts as 0. Contact is asked for
    // first, so what touches isn't told as merely near, too.
    if (isReached(-std::max(0.0, m_checker.GetCollisionDetectionTolerance())))
        return {misc::MakeAutoPointer<vxRovCollisionEvent>(name, m_stockName, 0, 0)};
    if (m_safetyDistance > 0 && isReached(m_safetyDistance))
        return {misc::MakeAutoPointer<vxRovProximityEvent>(name, m_stockName, m_safetyDistance)};
    return {};
}

/// As seen from the stock, which may move, too.
verifier::PassingBody vxRovanStaticKervaStockCollisionChecker::GetPassingBody(const vxstring& name)
{
    Object& object = m_objects.at(name);
    if (object.solid == nullptr)
        object.solid = std::make_shared<const verifier::Solid>(*object.mesh);
    verifier::PassingBody body = {object.solid, {}};
    // What hasn't moved since the last check stands still at the place that it had there.
    Motion own = {name, object.place, object.place};
    Motion ofStock = {m_stockName, m_objects.at(m_stockName).place, m_objects.at(m_stockName).place};
    // Closes a piece with the poses of both and starts the next one where this one ended. If the
    // object goes from A to B, and in the next piece the stock from S to T, the second piece has
    // the object at B, seen first from S and then from T. When not dynamic, only the end counts.
    const auto endPiece = [&]
    {
        body.way.push_back({FrameRelativeTo(m_isDynamic ? *ofStock.from : ofStock.to, m_isDynamic ? *own.from : own.to),
                            FrameRelativeTo(ofStock.to, own.to)});
        own.from = own.to;
        ofStock.from = ofStock.to;
    };
    for (const Motion& motion : m_way)
        if (motion.name.empty() && m_isDynamic)
            endPiece();
        else if (motion.name == name || motion.name == m_stockName)
        {
            Motion& moving = motion.name == name ? own : ofStock;
            // A jump begins where it ends, so nothing in between counts as passed.
            moving.from = motion.from.value_or(motion.to);
            moving.to = motion.to;
        }
    endPiece();
    return body;
}

bool vxRovanStaticKervaStockCollisionChecker::AwaitsCuts()
{
    if (HasNewStock())
    {
        m_shownVersion = m_stock.GetVersion();
        m_handleVersion = m_stock.GetStockHandleVersion();
        AddObject(m_stock);
    }
    FollowAdditions();
    LookAtUncutStock();
    m_hasLooked = true;
    return m_stock.GetStockHandle() != nullptr && !m_touchingUncut.empty();
}

StockCollisionChecker::Events vxRovanStaticKervaStockCollisionChecker::CheckCollision(misc::Attempts& attempts)
{
    // A look that AwaitsCuts has already made is used, unless the stock was replaced since; then
    // the same way is played again against the new one.
    if (!std::exchange(m_hasLooked, false) || HasNewStock())
        static_cast<void>(AwaitsCuts());
    m_hasLooked = false;
    Events found;
    std::set<vxstring> known;
    const rovan::VerifiedStock* const stock = FindCutStock();
    for (const auto& event : m_touchingUncut)
    {
        const vxstring& name = event->GetFirstObjectId();
        // An object may touch both the uncut stock and the box, which gives two events, but it is
        // judged once. An uncut stock needs no judging: events with it stand as they are, and
        // those with the box are left out.
        if (stock != nullptr && known.insert(name).second)
            m_look.Try([&] { std::ranges::move(Judge(*stock, name), std::back_inserter(found)); });
        else if (stock == nullptr && event->GetSecondObjectId() == m_stockName)
            found.push_back(event);
    }
    attempts.Try([this] { m_look.Finish(); });
    // The last motion of an object wins, and its end is where the next check begins. This happens
    // even after a failed look, because that went to attempts instead of being thrown here.
    for (const Motion& motion : m_way)
        if (!motion.name.empty())
            m_objects.at(motion.name).place = motion.to;
    m_way.clear();
    return found;
}
