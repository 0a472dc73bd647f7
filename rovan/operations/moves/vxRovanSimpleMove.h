#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

namespace opCollection
{

/// Where one axis goes.
class ROVAN_API vxRovanSimpleMove
{
public:
    vxRovanSimpleMove() = default;
    vxRovanSimpleMove(const misc::vxAutoPointer<misc::vxstring>& axisName, double value)
        : m_axisName(axisName), m_value(value)
    {
    }

    /// @throws misc::vxException "Accessing VX_NULL pointer" without a name
    [[nodiscard]] const misc::vxstring& GetAxisName() const { return *m_axisName; }
    [[nodiscard]] const double& GetValue() const noexcept { return m_value; }

private:
    misc::vxAutoPointer<misc::vxstring> m_axisName;
    double m_value = 0;
};

} // namespace opCollection
