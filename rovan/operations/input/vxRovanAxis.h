/*
 * Carries an axis's name, kind and limits as one value, which is filled on construction and
 * afterwards changes only by assignment as a whole. The getters for the name and the limits return
 * references into the object, so these must not outlive it, and they show new values once it is
 * assigned to.
 */
#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

/// An axis of the loaded machine, as the host is told of it.
class ROVAN_API vxRovanAxis
{
public:
    enum type : std::int32_t
    {
        Translational = 0,
        Rotational = 1
    };

    vxRovanAxis() = default;
    // Takes the limits as they come, without comparing them.
    vxRovanAxis(const misc::vxstring& axisName, type axisType, const double& minValue, const double& maxValue,
                bool hasVisibilityRestrictions)
        : m_axisName(axisName),
          m_axisType(axisType),
          m_minValue(minValue),
          m_maxValue(maxValue),
          m_hasVisibilityRestrictions(hasVisibilityRestrictions)
    {
    }
    vxRovanAxis(const vxRovanAxis&) = default; // a move copies the axis
    vxRovanAxis& operator=(const vxRovanAxis&) = default;

    [[nodiscard]] const misc::vxstring& GetAxisName() const noexcept { return m_axisName; }
    [[nodiscard]] type GetAxisType() const noexcept { return m_axisType; }
    [[nodiscard]] const double& GetMinValue() const noexcept { return m_minValue; }
    [[nodiscard]] const double& GetMaxValue() const noexcept { return m_maxValue; }
    [[nodiscard]] bool HasVisibilityRestrictions() const noexcept { return m_hasVisibilityRestrictions; }

private:
    misc::vxstring m_axisName;
    type m_axisType = Translational;
    // Both defaults are finite but close to the ends of what a double can hold, so an axis without
    // given limits is practically unbounded.
    double m_minValue = -1e308;
    double m_maxValue = 1e308;
    bool m_hasVisibilityRestrictions = false;
};
