#pragma once

#include <rovan/operations/input/vxRovanAxis.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/shell/core/Core.h>

#include <span>

namespace shell
{

/// Poses the machine as it is told. Whoever has to do with it hears that from the kinematics processor.
class Motion
{
public:
    using Operation = Core::Operation;
    using Move = Core::Move;
    using Transforms = Programme::NamedMatrices;
    using AxisValues = opCollection::vxRovanOperationAxisCache::AxisValues;

    explicit Motion(Core& core) : m_core(core) {}

    /// A move without axis values only tells how much of it is done. Values beyond the limits go unreported when the
    /// move isn't whole.
    /// @throws misc::vxException before anything moves, for another number of values and for one that is no number
    void ApplyMoveToKinematics(const Operation& operation, const Move& move);

    // The same where no tool goes that way, so that the simulation engine cuts nothing.

    void PutMachineAt(const Operation& operation, const Move& move);
    /// @param axisNames one for each value
    void PutMachineAt(std::span<const misc::vxstring> axisNames, const Move& move);

    /// Tells of what has moved once, also when that is nothing. Unknown names are left out.
    /// @param takesGeometries lets a name be that of a part, which then gets the matrix for itself
    void ApplyNamedTransforms(const Transforms& transforms, bool takesGeometries);
    /// Unknown names are left out.
    void ApplyGeometryTransforms(const Transforms& transforms);
    /// Parts stand as the machine has them again.
    void ResetGeometryTransforms();
    /// The matrices of all transforms and mount adapters as they stand.
    [[nodiscard]] Transforms GetTransforms() const;
    /// All at once; those that have gone are left out.
    void RestoreTransforms(Transforms transforms);

    /// One axis for itself, in whatever mode.
    /// @param isAlone leaves out the machine's scripts, which may let other axes follow
    /// @throws misc::vxException for an unknown axis, for one that doesn't take the value, and for scripts that fail
    void ApplyAxisValue(const misc::vxstring& name, double value, bool isAlone);
    void ApplyAxisValues(const AxisValues& values);
    [[nodiscard]] AxisValues GetAxisValues() const;
    /// All at once; axes that have gone are left out.
    void RestoreAxisValues(AxisValues values);

    // The machine's axes

    [[nodiscard]] std::vector<vxRovanAxis> GetAvailableAxes() const;
    /// To be called when the machine has other axes, or has moved otherwise than by moves.
    void RefreshAxisTable();
    [[nodiscard]] opCollection::vxRovanOperationAxisCache& GetAxisCache() noexcept { return m_axes; }

    /// The programme has gone.
    void Forget() noexcept { m_axes.Clear(); }

private:
    [[nodiscard]] AxisValues HaveOthersFollow(const misc::vxstring& name, double value) const;
    [[nodiscard]] bool HasPhantomMove() const;
    void Pose(std::span<const misc::vxstring> axisNames, const Move& move);
    void Begin(const Operation& operation, const Move& move);
    void TakeAxisNames(const Operation& operation);
    [[nodiscard]] bool LeadsOn(const Operation& operation, const Move& move) const noexcept;
    void WarnOnChuckJawsStateChange(const Move& move) const;

    Core& m_core;
    opCollection::vxRovanOperationAxisCache m_axes;
    opCollection::AxisNames::List m_sharedAxisNames; ///< of the last operation
    std::vector<misc::vxstring> m_axisNames;         ///< the same as the processor wants them
    struct
    {
        const Operation* operation = nullptr; ///< only to be compared
        std::uint32_t nciNr = 0;
        double completion = 1;
    } m_last; ///< move
};

} // namespace shell
