#pragma once

#include <rovan/collision/StockCollisionChecker.h>
#include <rovan/verification/VerifiedStock.h>

#include <engines/collision/vxRovCollisionChecker.h>

#include <misc/core/Attempts.h>

#include <map>
#include <optional>

namespace rovan
{
class StockCutting;
}

/// Checks one stock as its cuts have left it.
///
/// To work out the shape of a stock takes seconds, and cuts only make it smaller. So an older shape does until
/// something seems to touch that; then the present one has to confirm it. Where material may have been added since,
/// boxes stand for it. What goes on touching the stock is looked at again after a batch of moves.
class vxRovanStaticKervaStockCollisionChecker final : public StockCollisionChecker
{
public:
    /// @param cutting lives longer
    /// @param stock lives longer, whoever cuts it
    vxRovanStaticKervaStockCollisionChecker(rovan::StockCutting& cutting, const rovan::mkdStockGeometry& stock,
                                            bool isDynamic, double safetyDistance);
    ~vxRovanStaticKervaStockCollisionChecker() override;

    void SetTolerance(double tolerance, const std::set<double>& depthThresholds) override;
    void AddObject(const rovan::mkdKinematicObject& object) override;
    void RemoveObject(const misc::vxstring& name) override { m_checker.RemoveObject(name); }
    void EnableCollisionPartner(const misc::vxstring& name, bool isEnabled) override
    {
        m_checker.EnableObject(name, isEnabled);
    }
    void ObjectChanged(const misc::vxstring& name, const Matrix& place) override;
    void ObjectChanged(const misc::vxstring& name, const Matrix& from, const Matrix& to) override;
    void BeginNextPiece() override;
    [[nodiscard]] bool AwaitsCuts() override;
    [[nodiscard]] Events CheckCollision(misc::Attempts& attempts) override;

private:
    class Collector;
    using Box = rovan::VerifiedStock::Box;

    /// One without a name begins the next piece of the way.
    struct Motion
    {
        misc::vxstring name;
        std::optional<Matrix> from; ///< nothing for a jump
        Matrix to;
    };

    [[nodiscard]] bool HasNewStock() const;
    [[nodiscard]] bool TakeCutStock();
    void SetAdded(std::vector<Box> boxes);
    void FollowAdditions();
    void Look();

    rovan::StockCutting& m_cutting;
    const rovan::mkdStockGeometry& m_stock;
    const misc::vxstring m_stockName;
    const misc::vxstring m_addedName; ///< of the boxes
    vxRovCollisionChecker m_checker;
    const misc::vxAutoPointer<Collector> m_collector;
    std::vector<Motion> m_way;                 ///< since the last check, to be looked at once more with another shape
    std::optional<Events> m_found;             ///< since then, with the shape that is known
    misc::Attempts m_look;                     ///< how that went
    std::map<misc::vxstring, bool> m_touching; ///< what the last check has found; false for a near miss
    bool m_hasAwaitedCuts = false;             ///< that all of them have been made

    // Which shape is known

    std::uint32_t m_shownVersion = 0;  ///< of the stock in the machine
    std::uint32_t m_handleVersion = 0; ///< the same
    std::uint32_t m_changeCount = 0;   ///< see VerifiedStock::GetChangeCount
    std::uint32_t m_lastMove = 0;      ///< that was cut then
    std::vector<Box> m_added;          ///< since then
    std::size_t m_additionCount = 0;   ///< how many of the stock's are known
};
