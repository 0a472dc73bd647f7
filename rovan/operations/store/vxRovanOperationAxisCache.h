#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <map>
#include <utility>
#include <vector>

namespace opCollection
{

/// Answers questions about the axes of loaded operations, and remembers what is costly to find out. Whoever unloads the
/// operations or changes the machine clears it.
class vxRovanOperationAxisCache
{
public:
    using Names = std::vector<misc::vxstring>;
    using Indices = std::vector<std::size_t>;
    using AxisValues = std::vector<std::pair<misc::vxstring, double>>;

    /// An axis of the machine with its value, as users can set it.
    struct Axis
    {
        misc::vxstring name;
        double value = 0;
        double minimum = 0;
        double maximum = 0;
        bool showsSlider = false;
    };

    /// Filled by whoever loads the machine; Clear leaves it.
    [[nodiscard]] std::vector<Axis>& GetAxes() noexcept { return m_axes; }

    void Clear() noexcept { m_rotaryAxes.clear(); }

    [[nodiscard]] static Names GetAxisNames(const vxRovanCoreOperation& operation);
    /// Each name with "<EOC>" behind it.
    [[nodiscard]] static misc::vxstring GetAxisColumnHeader(const vxRovanCoreOperation& operation);
    /// Where these axes stand in the operation, in ascending order. Names that it doesn't have are left out.
    [[nodiscard]] static Indices GetAxisIndices(const vxRovanCoreOperation& operation, const Names& names);
    /// The axes of the other operation that this one lacks.
    [[nodiscard]] static Names GetMissingAxisNames(const vxRovanCoreOperation& operation,
                                                   const vxRovanCoreOperation& other);

    /// Where the operation's rotational axes stand in its moves.
    /// @param current the operation whose mountings the machine has at the moment
    [[nodiscard]] const Indices& GetRotaryAxisIndices(const vxRovanCoreOperation& operation,
                                                      const vxRovanCoreOperation& current,
                                                      const rovan::vxRovanMachDef& machine);
    [[nodiscard]] Names GetRotaryAxisNames(const vxRovanCoreOperation& operation, const vxRovanCoreOperation& current,
                                           const rovan::vxRovanMachDef& machine);

    /// The operation that has moved the axis last when this one ends; null for none.
    [[nodiscard]] static const vxRovanCoreOperation* FindLastUser(const misc::vxstring& axisName,
                                                                  const vxRovanCoreOperation& operation,
                                                                  const vxRovanOperationListImpl& operations);
    /// Where the axis stands after the operation: as the last operation that moves it leaves it, else as the machine
    /// has it.
    [[nodiscard]] static double GetLastAxisValue(const misc::vxstring& axisName, const vxRovanCoreOperation& operation,
                                                 const vxRovanOperationListImpl& operations,
                                                 const rovan::vxRovanMachDef& machine);

    /// What the axes are set to when the simulation jumps from one operation to the start of another.
    [[nodiscard]] static AxisValues GetAxisStateForJump(const vxRovanCoreOperation& from,
                                                        const vxRovanCoreOperation& to,
                                                        const vxRovanOperationListImpl& operations,
                                                        const rovan::vxRovanMachDef& machine);

private:
    using Key = std::pair<const vxRovanCoreOperation*, const vxRovanCoreOperation*>;

    std::vector<Axis> m_axes;
    std::map<Key, Indices> m_rotaryAxes;
};

} // namespace opCollection
