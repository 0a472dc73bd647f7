#pragma once

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/vxAxisLimitViolation.h>

#include <cadcam/values/vxTPoint3d.h>

#include <misc/numbers/vxValueValidator.h>

#include <array>

namespace rovan
{

/// Moves what it carries by a value: degrees for a rotational axis, the axis's unit of length for a translational one.
class ROVAN_API mkdAxis : public mkdCoordinateTransform
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    using Validator = misc::vxAutoPointer<const misc::vxValueValidator<double>>;

    /// Values outside the limits are taken and reported, not refused: a simulation shows what the machine was told.
    vxAxisLimitViolation SetValue(double value);
    [[nodiscard]] const double& GetValue() const noexcept { return m_value; }

    /// What SetValue would report. Limits hold to 1e-6. Moves come as floats, so a float is held against limits and
    /// listed values that are rounded, too: 500.1f, which is more than 500.100006, is not beyond a limit of 500.1.
    [[nodiscard]] vxAxisLimitViolation CheckValue(double value) const;

    [[nodiscard]] const double& GetMinValue() const noexcept { return m_minimum; }
    void SetMinValue(double minimum) noexcept { m_minimum = minimum; }
    [[nodiscard]] const double& GetMaxValue() const noexcept { return m_maximum; }
    void SetMaxValue(double maximum) noexcept { m_maximum = maximum; }

    /// The value to which the machine is reset.
    [[nodiscard]] const double& GetInitialValue() const noexcept { return m_initialValue; }
    void SetInitialValue(double value) noexcept { m_initialValue = value; }

    /// The values that a discrete axis may have; null when all between the limits are allowed.
    [[nodiscard]] const Validator& GetValueValidator() const noexcept { return m_validator; }
    void SetValueValidator(Validator validator) noexcept { m_validator = std::move(validator); }

    /// In the axis's own coordinates, with length 1. A new one counts from the next value or placement on.
    /// @throws vxcadcamException NullVector when all coordinates are exactly 0
    [[nodiscard]] const Point& GetDirection() const noexcept { return m_direction; }
    void SetDirection(const Point& direction);

    /// The direction in the machine's coordinates.
    [[nodiscard]] Point GetTransformedDirection() const noexcept;

    /// Whether the user is offered a slider for this axis.
    [[nodiscard]] bool GetShowSlider() const noexcept { return m_showsSlider; }
    void SetShowSlider(bool shows) noexcept { m_showsSlider = shows; }

    /// What the axis would do to its children at this value.
    [[nodiscard]] Matrix ComputeMotionMatrix(float value) const noexcept { return MakeMotionMatrix(GetFactors(value)); }

    /// Takes the place of what the axis does, until it gets its next value.
    void SetCurrentMatrix(const Matrix& matrix) override;
    [[nodiscard]] bool HasGivenMatrix() const noexcept { return m_motion == Motion::Given; }

protected:
    /// @throws vxcadcamException NullVector for a direction whose coordinates are all exactly 0
    mkdAxis(misc::vxstring name, const Point& direction, Units units);

    /// What a motion is made of: a length, or the sine and the cosine of an angle. 0 and 1 are no motion.
    using Factors = std::array<double, 2>;
    [[nodiscard]] virtual Factors GetFactors(float value) const noexcept = 0;
    [[nodiscard]] virtual Matrix MakeMotionMatrix(const Factors& factors) const noexcept = 0;

    void Scale(Units newUnits, const double& factor) override = 0;
    void Place(const Matrix& placement) noexcept override;

    /// To be called when that changes from which the motion is calculated.
    void ForgetMotion() noexcept { m_motion = Motion::Outdated; }

private:
    /// What the current matrix is.
    enum class Motion
    {
        OfValue,
        Outdated, ///< to be calculated with the next value or placement
        Given     ///< from outside
    };

    Point m_direction;
    double m_value = 0;
    Factors m_factors = {0, 1}; ///< of the value
    double m_minimum = -1000;
    double m_maximum = 1000;
    double m_initialValue = 0;
    Validator m_validator;
    bool m_showsSlider = true;
    Motion m_motion = Motion::Outdated;
};

} // namespace rovan
