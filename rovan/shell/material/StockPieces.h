#pragma once

#include <rovan/shell/material/Clamping.h>
#include <rovan/verification/VerifiedStock.h>

#include <optional>
#include <set>

namespace shell
{

/// Parts stocks where they have been cut through, and takes the pieces to others.
class StockPieces
{
public:
    StockPieces(Core& core, Equipment& equipment, Clamping& clamping, vxRovanOperationMeshKeeper& meshes,
                vxRovanShellCollisionControl& collisions)
        : m_core(core), m_equipment(equipment), m_clamping(clamping), m_meshes(meshes), m_collisions(collisions)
    {
    }

    struct Part
    {
        misc::vxstring stock;
        misc::vxstring workpiece;
    };

    /// Once in an operation, within the change to it: the parts get their new places when the machine is next posed.
    /// Where nothing has been cut off, all of the stock goes; but when later operations work on its part, it stays, and
    /// a warning tells so.
    /// @returns whether something has been handed over
    bool TransferStock(const Part& source, const Part& destination);

    /// See rovan::VerifiedSimulation. A component of whose stock nothing is known yet waits, with those after it.
    void CutOffReleasedComponents();
    /// Whether its stock has been cut through between the jaws of two holders.
    [[nodiscard]] bool IsCutBetween(const misc::vxstring& component, const misc::vxstring& holder,
                                    const misc::vxstring& other) const;
    /// Between the jaws of two holders, along the stock. Nothing for what has no stock or no jaws.
    [[nodiscard]] std::optional<float> FindDistance(const misc::vxstring& component, const misc::vxstring& holder,
                                                    const misc::vxstring& other) const;
    /// Leaves of its stock only what the jaws of the holder are at. Does nothing for what has no stock.
    void CutOffComponent(const misc::vxstring& component, const misc::vxstring& holder);
    /// Later operations don't take the part along any more.
    void DetachCutOffComponent(const Core::Operation& operation, const misc::vxstring& component);

    // Both are empty when there is none.

    /// @param object also a stock, whose workpiece stands beside it
    [[nodiscard]] misc::vxstring FindWorkpieceBelow(const misc::vxstring& object) const;
    /// @param object also a magazine or a workpiece
    [[nodiscard]] misc::vxstring StockUnder(const misc::vxstring& object) const;

    /// The programme has gone.
    void Forget();
    /// The simulation starts again.
    void Rewind();

private:
    using Box = rovan::VerifiedStock::Box;
    using Point = rovan::VerifiedStock::Point;
    using Operation = Core::Operation;
    using Matrix = Programme::NamedMatrices::mapped_type;

    [[nodiscard]] rovan::VerifiedStock* FindStock(const misc::vxstring& name) const;
    [[nodiscard]] Box GetRemainder(const misc::vxstring& stock) const;
    [[nodiscard]] std::optional<float> FindPlaceOfJaws(const misc::vxstring& component,
                                                       const misc::vxstring& holder) const;
    [[nodiscard]] std::optional<Point> FindHeldPlace(const misc::vxstring& component,
                                                     const misc::vxstring& holder) const;
    [[nodiscard]] bool Stays(const Part& source) const;
    [[nodiscard]] bool IsNeeded(const Part& part) const;
    void Transfer(const Part& source, const Part& destination);
    void MoveParts(const Part& source, const Part& destination, const Matrix& way);
    void AddGeometryTransform(const misc::vxstring& name, const Matrix& matrix, bool isAbsolute);
    [[nodiscard]] bool IsCovered(const Part& part) const;
    void HideWorkpiece(const misc::vxstring& name);
    void ShowStock(const misc::vxstring& name);
    void AskContinueLooping();
    void AnnounceStockKeeping() const;

    Core& m_core;
    Equipment& m_equipment;
    Clamping& m_clamping;
    vxRovanOperationMeshKeeper& m_meshes;
    vxRovanShellCollisionControl& m_collisions;

    std::set<std::size_t> m_operations;         ///< in which something was handed over
    std::map<misc::vxstring, Box> m_remainders; ///< of stocks that have handed something over
    bool m_goesOnWithoutStock = false;          ///< the user has said so
};

} // namespace shell
