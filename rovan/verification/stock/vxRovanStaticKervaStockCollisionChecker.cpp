#include <rovan/verification/stock/vxRovanStaticKervaStockCollisionChecker.h>

#include <rovan/verification/StockCutting.h>

#include <algorithm>
#include <utility>

using misc::vxstring;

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
      m_checker(0, {}, isDynamic, true, safetyDistance, false, {}),
      m_collector(misc::MakeAutoPointer<Collector>())
{
    m_checker.RegisterNotificationHandler(m_collector, true);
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
    const bool isNew = !m_checker.IsObjectAdded(name);
    m_checker.AddObject(name, dynamic_cast<const rovan::mkdPolygonalGeometry&>(object).GetMesh());
    if (!isNew)
        return;
    m_checker.ObjectChanged(name, object.GetTransform());
    m_checker.AddCollisionPair(name, m_stockName);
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
    if (count == 0 || count == m_changeCount)
        return false;
    m_checker.AddObject(m_stockName, stock->GetMesh());
    m_changeCount = count;
    return true;
}

void vxRovanStaticKervaStockCollisionChecker::Look()
{
    for (const auto& [name, from, to] : m_way)
        if (name.empty())
            m_checker.BeginNextPiece();
        else if (from)
            m_checker.ObjectChanged(name, *from, to);
        else
            m_checker.ObjectChanged(name, to);
    m_collector->events.clear();
    m_checker.CheckCollision(false);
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
    }
    Look();
    const auto isNew = [&](const auto& event) { return !m_touching.contains(event->GetFirstObjectId()); };
    return m_stock.GetStockHandle() != nullptr && std::ranges::any_of(*m_found, isNew);
}

StockCollisionChecker::Events vxRovanStaticKervaStockCollisionChecker::CheckCollision()
{
    if (!m_found)
        static_cast<void>(AwaitsCuts());
    if (!m_found->empty() && TakeCutStock())
        Look();
    m_way.clear();
    m_touching.clear();
    for (const auto& event : *m_found)
        m_touching.insert(event->GetFirstObjectId());
    return *std::exchange(m_found, {});
}
