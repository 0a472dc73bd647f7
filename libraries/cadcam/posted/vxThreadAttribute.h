#pragma once

#include <cadcam/posted/MoveAttributeOf.h>

/// The move cuts a thread. Both numbers go to the material removal as they are.
class ROVAN_API vxThreadAttribute final : public opCollection::MoveAttributeOf<vxThreadAttribute>
{
public:
    [[nodiscard]] double GetFirstValue() const noexcept { return m_firstValue; }
    void SetFirstValue(double value) noexcept { m_firstValue = value; }
    [[nodiscard]] double GetSecondValue() const noexcept { return m_secondValue; }
    void SetSecondValue(double value) noexcept { m_secondValue = value; }

    bool operator==(const vxThreadAttribute& other) const noexcept
    {
        return m_firstValue == other.m_firstValue && m_secondValue == other.m_secondValue;
    }

private:
    double m_firstValue = 0;
    double m_secondValue = 0;
};
