#pragma once

#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// A tool that sits in a holder, by way of an arbor: all but wires and generic tools.
class ROVAN_API ToolWithHolder : public vxTool
{
public:
    [[nodiscard]] const vxHolderDefinition& GetHolder() const final { return m_holder; }
    [[nodiscard]] const vxArborDefinition& GetArbor() const final { return m_arbor; }

protected:
    ToolWithHolder(const vxHolderDefinition& holder, const vxArborDefinition& arbor, Units units)
        : vxTool(units), m_arbor(arbor), m_holder(holder)
    {
    }
    ToolWithHolder(const ToolWithHolder&) = default;
    ToolWithHolder& operator=(const ToolWithHolder&) = default;

    void Scale(Units newUnits, const double& factor) override
    {
        m_arbor.SetUnits(newUnits, factor == 1.0);
        m_holder.SetUnits(newUnits, factor == 1.0);
    }

    [[nodiscard]] bool HasEqualValues(const vxTool& other) const override
    {
        return m_holder == other.GetHolder() && m_arbor == other.GetArbor();
    }

private:
    vxArborDefinition m_arbor;
    vxHolderDefinition m_holder;
};

} // namespace cadcam
