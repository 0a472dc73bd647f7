#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <span>
#include <vector>

/// The axes of all operations in one list, and where the machine stands at the beginning.
class OutputLayout
{
public:
    using Operation = vxRovanCADCAMInputOperation;

    /// Takes over the axes that aren't there yet. An axis starts where the first operation that has it
    /// begins. Operations without moves are left out.
    /// @throws misc::vxException "Accessing VX_NULL pointer" when the operation has no toolpath
    void Add(const Operation& operation);

    [[nodiscard]] const Operation::Texts& GetAxisNames() const noexcept { return m_axisNames; }
    /// One for each name.
    [[nodiscard]] std::span<const float> GetStartValues() const noexcept { return m_startValues; }

private:
    Operation::Texts m_axisNames;
    std::vector<float> m_startValues;
};

/// The places that operations give to objects of the machine, without those on the side of the tool: these belong to
/// one stream. Of several for one object the first one counts.
[[nodiscard]] vxRovanCADCAMInputOperation::Transforms
CollectInitialTransforms(const vxRovanOperationsProgramme::Operations& operations,
                         const rovan::vxRovanMachDef& definition);
