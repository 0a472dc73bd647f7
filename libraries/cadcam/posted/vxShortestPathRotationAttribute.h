#pragma once

#include <cadcam/posted/MoveAttributeOf.h>

#include <misc/core/vxstring.h>

#include <vector>

/// The named axes turn the short way round.
class ROVAN_API vxShortestPathRotationAttribute final
    : public opCollection::MoveAttributeOf<vxShortestPathRotationAttribute>
{
public:
    vxShortestPathRotationAttribute() = default;

    /// Empty names are left out.
    explicit vxShortestPathRotationAttribute(std::vector<misc::vxstring> axisNames) : m_axisNames(std::move(axisNames))
    {
        std::erase(m_axisNames, misc::vxstring());
    }

    [[nodiscard]] const std::vector<misc::vxstring>& GetAxisNames() const noexcept { return m_axisNames; }

    /// Always: the names don't count.
    bool operator==(const vxShortestPathRotationAttribute&) const noexcept { return true; }

private:
    std::vector<misc::vxstring> m_axisNames;
};
