#pragma once

#include <rovan/operations/moves/vxRovanComplexMove.h>
#include <rovan/operations/store/vxRovanOperationIterator.h>

#include <engines/verifier/vxRovanVerifier.h>

namespace rovan
{

/// What hosts can ask and tell of the stocks while they are cut. Each stock has an index, from 0.
///
/// Calls for an index without a stock do nothing, and return 0 or something empty. Where it says "or all", -1 stands
/// for every stock.
class ROVAN_API vxIRovanVerification
{
public:
    using Index = std::int32_t;
    using Mesh = vxRovanVerifier::Mesh;
    using Point = vxRovanVerifier::Point;

    static constexpr Index All = -1;

    virtual ~vxIRovanVerification() = default;

    virtual void RunVerifierCommandA(Index index) = 0;
    virtual void NotifyGuiFacadesA() = 0;
    virtual void RunVerifierCommandB(Index index) = 0;
    virtual void NotifyGuiFacadesB() = 0;

    /// Writes a file that LoadStock takes back.
    /// @throws misc::vxException when nothing can be saved, as after a cut that failed
    virtual void SaveStock(Index index, misc::vxstring path) = 0;
    /// It counts as what is left at the current move: all that comes after that is cut.
    virtual void LoadStock(Index index, misc::vxstring path) = 0;

    /// Null without one. It goes when another job is loaded or the simulation starts again: see
    /// vxRovanPluginNotificationHandler::OnVerificationStarted.
    [[nodiscard]] virtual vxRovanVerifier* GetVerifier(Index index) = 0;
    [[nodiscard]] virtual std::uint64_t GetVerificationCount() const = 0;
    /// That of the stock.
    [[nodiscard]] virtual misc::vxstring GetVerificationName(Index index) const = 0;
    /// 0 also for a name that no stock has.
    [[nodiscard]] virtual Index FindVerificationIndex(const misc::vxstring& name) const = 0;

    /// How the stock is coloured: see vxRovanVerifier::SetDrawMode.
    virtual void SetVerifierOption(Index index, std::uint32_t value) = 0;
    /// What a pick in the picture selects: see vxRovanVerifier::SetSelectionMode.
    virtual void SetVerifierMode(Index index, std::uint32_t mode) = 0;
    [[nodiscard]] virtual std::uint32_t GetVerifierMode(Index index) const = 0;

    /// What is left of the stock. Null without one.
    /// @param path of an STL file that gets the mesh, too; empty for none
    [[nodiscard]] virtual Mesh GetStockMesh(Index index, const misc::vxstring& path) = 0;

    /// 1 when all cuts come from above, else 3.
    virtual void SetVerificationValueA(Index index, std::uint32_t model) = 0;
    /// 1 also without a stock.
    [[nodiscard]] virtual std::uint32_t GetVerificationValueA(Index index) const = 0;
    /// The size of the cells in which the next stock is kept, as a length.
    virtual void SetVerifierParameter(Index index, float precision) = 0;
    [[nodiscard]] virtual float GetVerificationValueB(Index index) const = 0;

    virtual void SetToolSettings(Index index, const ToolPartSettings& settings, bool isForCurrentTool) = 0;
    virtual void GetToolSettings(Index index, ToolPartSettings& settings, bool isForCurrentTool) const = 0;

    [[nodiscard]] virtual std::uint64_t QueryVerifierState(Index index) = 0;

    virtual void SetExcessShown(Index index, bool isShown) = 0;
    virtual void SetGougesShown(Index index, bool isShown) = 0;
    [[nodiscard]] virtual bool IsExcessShown(Index index) const = 0;
    [[nodiscard]] virtual bool AreGougesShown(Index index) const = 0;

    virtual void ApplyVerifierRequest(Index index, void* request) = 0;
    virtual void SetVerifierValueC(Index index, std::uint32_t value) = 0;
    virtual void SetVerifierValueD(Index index, std::uint32_t value) = 0;

    /// Up to where the stock has been cut. Both are null while nothing has.
    virtual void GetVerifiedPosition(Index index,
                                     misc::vxAutoPointer<opCollection::vxRovanOperationIterator>& operation,
                                     misc::vxAutoPointer<opCollection::vxRovanComplexMoveIterator>& move) const = 0;

    [[nodiscard]] virtual bool GetGougesAfterFastForward() const = 0;
    virtual void SetGougesAfterFastForward(bool isOn) = 0;
    [[nodiscard]] virtual bool GetVerifierFlag() const = 0;
    virtual void SetVerifierFlag(bool isOn) = 0;
    /// Whether lines show where the surfaces of stocks bend sharply. At first none do.
    virtual void SetGuiOption(bool isOn) = 0;
    [[nodiscard]] virtual bool IsAnyGuiActive() const = 0;

    /// Takes a chunk out of the stock, or of all, and shows how it falls away.
    /// @param chunk below 0 to put it back
    /// @param isPreview only finds out how far it gets
    /// @param isAnimated moves it bit by bit, while the host handles its messages
    /// @returns how far it gets along the direction; -1 when nothing is in its way. Where there is no such chunk, 0;
    /// but -1 when it isn't animated and the direction lies along an axis
    virtual float ProbeStock(Index index, std::int32_t chunk, const Point& direction, bool isPreview,
                             bool isAnimated) = 0;
    /// Removes a chunk from the stock, or from all.
    virtual void SetProbeValue(Index index, std::uint32_t chunk) = 0;
    /// Puts the chunk back that is out, or all.
    virtual void EndProbe(Index index) = 0;

    // Reports of where too much or too little was cut, of a stock or of all. Getters answer for the first one then.

    /// @param threshold how large a deviation must be at least
    /// @throws misc::vxException below 0
    virtual void SetRelativeThreshold(float threshold, Index index) = 0;
    /// @param offset by which the surface that counts lies outside the part
    virtual void SetAbsoluteThreshold(float offset, Index index) = 0;
    /// Whether material counts as excess, or a hollow as a gouge, where no move has cut. Collisions don't depend on it.
    virtual void SetCollisionCheckingEnabled(bool isEnabled, Index index) = 0;
    /// How many gouges are reported at most; 0 for all.
    /// @throws misc::vxException below 0
    virtual void SetReportLimitA(std::int32_t limit, Index index) = 0;
    /// The same for excess material.
    virtual void SetReportLimitB(std::int32_t limit, Index index) = 0;
    /// Has cuts named by the numbers that the host has given the operations, not by their order.
    virtual void SetUseOperationNumbers(bool uses) = 0;
    /// 0.1 without a stock.
    [[nodiscard]] virtual float GetRelativeThreshold(Index index) const = 0;
    [[nodiscard]] virtual float GetAbsoluteThreshold(Index index) const = 0;
    [[nodiscard]] virtual bool IsCollisionCheckingEnabled(Index index) const = 0;

    /// Gives the stock, or all, another colour for a while.
    /// @param color null to leave it as it is
    virtual void SetStockDisplay(bool isOn, const misc::vxColor* color, Index index) = 0;

    /// One file for each stock; with several, their numbers from 1 follow the name.
    /// @throws misc::vxException in the end, for stocks that couldn't be cut
    virtual void SaveStocks(const misc::vxstring& path) = 0;
    /// The same as STL files.
    /// @param tolerance how far the meshes may run from the surface for the sake of fewer triangles
    virtual void ExportStocks(const misc::vxstring& path, double tolerance) = 0;

    [[nodiscard]] virtual misc::vxstring GetEngineSettingsPath() const = 0;
    virtual void SetEngineSettingsPath(const misc::vxstring& path) = 0;
};

} // namespace rovan
