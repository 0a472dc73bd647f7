#include <rovan/verification/stock/vxRovanStaticKervaStockCollisionChecker.h>

#include <rovan/verification/StockCutting.h>

#include <algorithm>
#include <array>
#include <utility>

using misc::vxstring;

namespace
{

cadcam::vxTMesh<float> MakeBlocks(const std::vector<rovan::VerifiedStock::Box>& boxes,
                                  measures::vxMeasurable::Units units)
{
    using Mesh = cadcam::vxTMesh<float>;
    constexpr std::array<std::array<std::uint32_t, 4>, 6> faces = {
        {{0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 2, 3, 1}, {4, 5, 7, 6}}};
    std::vector<Mesh::Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (const auto& [min, max] : boxes)
    {
        const auto first = static_cast<std::uint32_t>(points.size());
        for (unsigned corner = 0; corner < 8; ++corner)
            points.emplace_back((corner & 1) != 0 ? max.x : min.x,
                                (corner & 2) != 0 ? max.y : min.y,
                                (corner & 4) != 0 ? max.z : min.z);
        for (const auto& [a, b, c, d] : faces)
        {
            triangles.push_back({.points = {first + a, first + b, first + c}, .normal = {}});
            triangles.push_back({.points = {first + a, first + c, first + d}, .normal = {}});
        }
    }
    return {std::move(points), std::move(triangles), units};
}

bool IsCollision(const vxRovObjectInterferenceEvent& event)
{
    return dynamic_cast<const vxRovCollisionEvent*>(&event) != nullptr;
}

} // namespace

class vxRovanStaticKervaStockCollisionChecker::Collector final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        events.push_back(misc::MakeAutoPointer<vxRovCollisionEvent>(event));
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
      m_checker(0, {}, isDynamic, true, safetyDistance, false, {}),
      m_collector(misc::MakeAutoPointer<Collector>())
{
    m_checker.RegisterNotificationHandler(m_collector, true);
    m_checker.AddObject(m_addedName, vxRovCollisionChecker::Mesh());
    m_checker.ObjectChanged(m_addedName, stock.GetTransform());
    AddObject(stock);
}

vxRovanStaticKervaStockCollisionChecker::~vxRovanStaticKervaStockCollisionChecker() = default;

void vxRovanStaticKervaStockCollisionChecker::SetTolerance(double tolerance, const std::set<double>& depthThresholds)
{
    m_checker.SetCollisionDetectionTolerance(tolerance, depthThresholds);
}

void vxRovanStaticKervaStockCollisionChecker::AddObject(const rovan::mkdKinematicObject& object)
{
    const vxstring& name = object.GetName();
    if (!m_checker.IsObjectAdded(name))
    {
        m_checker.AddObject(name, vxRovCollisionChecker::Mesh()); // its own may be refused, and another one come later
        m_checker.ObjectChanged(name, object.GetTransform());
        if (name != m_stockName)
        {
            m_checker.AddCollisionPair(name, m_stockName);
            m_checker.AddCollisionPair(name, m_addedName);
        }
    }
    m_checker.AddObject(name, dynamic_cast<const rovan::mkdPolygonalGeometry&>(object).GetMesh());
}

void vxRovanStaticKervaStockCollisionChecker::ObjectChanged(const vxstring& name, const Matrix& place)
{
    if (!m_checker.IsObjectAdded(name))
        return;
    std::erase_if(m_way, [&](const Motion& motion) { return motion.name == name; });
    m_way.push_back({name, {}, place});
}

void vxRovanStaticKervaStockCollisionChecker::ObjectChanged(const vxstring& name, const Matrix& from, const Matrix& to)
{
    if (m_checker.IsObjectAdded(name))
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

/// @returns whether there was a newer one
bool vxRovanStaticKervaStockCollisionChecker::TakeCutStock()
{
    const rovan::VerifiedStock* const stock = m_cutting.FindStock(m_stockName);
    const std::uint32_t count = stock != nullptr ? stock->GetChangeCount() : 0;
    const std::uint32_t lastMove = m_cutting.GetLastVerifiedNciNr();
    if (count == 0 || count == m_changeCount ||
        (!m_hasAwaitedCuts && m_changeCount != 0 && lastMove < m_lastMove + m_cutting.GetBatchSize()))
        return false;
    m_checker.AddObject(m_stockName, stock->GetMesh());
    m_changeCount = count;
    m_lastMove = lastMove;
    if (m_hasAwaitedCuts) // else some of what was added isn't in that shape yet
        SetAdded({});
    return true;
}

void vxRovanStaticKervaStockCollisionChecker::SetAdded(std::vector<Box> boxes)
{
    m_added = std::move(boxes);
    m_checker.AddObject(m_addedName,
                        misc::MakeAutoPointer<cadcam::vxTMesh<float>>(MakeBlocks(m_added, m_stock.GetUnits())));
}

/// Neighbours are united where there are many: all of them are prepared again with each that comes.
void vxRovanStaticKervaStockCollisionChecker::FollowAdditions()
{
    constexpr std::size_t Most = 100;
    const rovan::VerifiedStock* const stock = m_cutting.FindStock(m_stockName);
    const std::span<const Box> additions = stock != nullptr ? stock->GetAdditions() : std::span<const Box>();
    const std::size_t known = std::exchange(m_additionCount, additions.size());
    if (known >= additions.size())
        return;
    std::vector<Box> boxes = m_added;
    for (const Box& box : additions.subspan(known))
    {
        boxes.push_back(box);
        if (boxes.size() <= Most)
            continue;
        for (std::size_t i = 0; i < Most / 2; ++i)
        {
            boxes[i] = boxes[2 * i];
            boxes[i].Extend(boxes[2 * i + 1]);
        }
        boxes.erase(boxes.begin() + Most / 2, boxes.end() - 1);
    }
    SetAdded(std::move(boxes));
}

void vxRovanStaticKervaStockCollisionChecker::Look()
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
        if (motion.name == m_stockName)
            tell(m_addedName, motion);
    }
    m_collector->events.clear();
    m_look = {};
    m_look.Try([this] { m_checker.CheckCollision(false); });
    m_found = m_collector->events;
}

bool vxRovanStaticKervaStockCollisionChecker::AwaitsCuts()
{
    if (HasNewStock())
    {
        m_shownVersion = m_stock.GetVersion();
        m_handleVersion = m_stock.GetStockHandleVersion();
        m_changeCount = 0;
        AddObject(m_stock);
        SetAdded({});
        m_additionCount = 0;
    }
    FollowAdditions();
    Look();
    const auto isNew = [&](const auto& event)
    {
        const auto before = m_touching.find(event->GetFirstObjectId());
        return event->GetSecondObjectId() == m_addedName || before == m_touching.end() ||
               (IsCollision(*event) && !before->second);
    };
    m_hasAwaitedCuts = m_stock.GetStockHandle() != nullptr && std::ranges::any_of(*m_found, isNew);
    return m_hasAwaitedCuts;
}

StockCollisionChecker::Events vxRovanStaticKervaStockCollisionChecker::CheckCollision(misc::Attempts& attempts)
{
    if (!m_found)
        static_cast<void>(AwaitsCuts());
    if (!m_found->empty() && TakeCutStock())
        Look();
    attempts.Try([this] { m_look.Finish(); });
    std::erase_if(*m_found, [&](const auto& event) { return event->GetSecondObjectId() == m_addedName; });
    m_way.clear();
    m_touching.clear();
    for (const auto& event : *m_found)
        m_touching.emplace(event->GetFirstObjectId(), IsCollision(*event));
    return *std::exchange(m_found, {});
}
