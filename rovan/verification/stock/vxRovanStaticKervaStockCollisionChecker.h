#pragma once

#include <rovan/collision/StockCollisionChecker.h>
#include <rovan/verification/VerifiedStock.h>

#include <engines/collision/vxRovCollisionChecker.h>
#include <engines/verifier/PassingBody.h>

#include <misc/core/Attempts.h>

#include <map>
#include <optional>

namespace rovan
{
class StockCutting;
}

/// Checks one stock as its cuts have left it.
///
/// Cuts only make it smaller. So what doesn't touch its uncut shape needs no further look, and of the rest whoever cuts
/// the stock knows whether it still touches. A box around all places where material may have been added counts as
/// uncut.
class vxRovanStaticKervaStockCollisionChecker final : public StockCollisionChecker
{
public:
    /// @param cutting lives longer
    /// @param stock lives longer, whoever cuts it
    vxRovanStaticKervaStockCollisionChecker(rovan::StockCutting& cutting, const rovan::mkdStockGeometry& stock,
                                            bool isDynamic, double safetyDistance);
    ~vxRovanStaticKervaStockCollisionChecker() override;

    void SetTolerance(double tolerance) override { m_checker.SetCollisionDetectionTolerance(tolerance, {}); }
    void AddObject(const rovan::mkdKinematicObject& object) override;
    void RemoveObject(const misc::vxstring& name) override;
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

    struct Object
    {
        misc::vxAutoPointer<cadcam::vxTMesh<float>> mesh;
        Matrix place;                                 ///< at the last check
        std::shared_ptr<const verifier::Solid> solid; ///< of the mesh, once it has touched something
    };

    /// One without a name begins the next piece of the way.
    struct Motion
    {
        misc::vxstring name;
        std::optional<Matrix> from; ///< nothing for a jump
        Matrix to;
    };

    [[nodiscard]] bool HasNewStock() const;
    [[nodiscard]] const rovan::VerifiedStock* FindCutStock() const;
    void FollowAdditions();
    void LookAtUncutStock();
    [[nodiscard]] Events Judge(const rovan::VerifiedStock& stock, const misc::vxstring& name);
    [[nodiscard]] verifier::PassingBody GetPassingBody(const misc::vxstring& name);

    rovan::StockCutting& m_cutting;
    const rovan::mkdStockGeometry& m_stock;
    const misc::vxstring m_stockName;
    const misc::vxstring m_addedName; ///< of the box
    const bool m_isDynamic;
    const double m_safetyDistance;
    vxRovCollisionChecker m_checker; ///< knows the uncut stock
    const misc::vxAutoPointer<Collector> m_collector;
    std::map<misc::vxstring, Object> m_objects; ///< also the stock
    std::vector<Motion> m_way;                  ///< since the last check
    Events m_touchingUncut;                     ///< on that way
    bool m_hasLooked = false;                   ///< for what touches that, since the last check
    misc::Attempts m_look;                      ///< how that went
    std::uint32_t m_shownVersion = 0;           ///< of the stock in the machine
    std::uint32_t m_handleVersion = 0;          ///< the same
    rovan::VerifiedStock::Box m_added;
};
