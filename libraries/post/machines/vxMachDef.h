#pragma once

#include <post/machines/LinearAxes.h>
#include <post/machines/RotaryAxis.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxMeasurable.h>

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

namespace post
{

/// A machine as posting sees it: three linear axes, up to three rotary ones, a spindle, and nothing around them.
///
/// There is one class for each kind, from vx3axMachDef to vx6axCSMachDef. The functions of post/kinematics tell where
/// the axes of such a machine have to stand for a tool.
class ROVAN_API vxMachDef : public measures::vxMeasurable
{
public:
    using Point = cadcam::vxTPoint3d<double>;
    using Matrix = cadcam::vxMatrix<double, 4, 4>;
    using Position = RotaryAxis::Position;

    enum MachineType : std::uint32_t
    {
        ThreeAxis,
        FourAxis,
        FiveAxis,
        SixAxis,
        ChainSaw ///< of six axes, too
    };
    enum MachineMode : std::uint32_t
    {
        Milling,
        Turning,
        Contour ///< cutting with a saw
    };

    /// The fixed places at both ends of the machine. Either may be missing; copies of a machine share them.
    struct Transforms
    {
        misc::vxAutoPointer<const Matrix> workpiece = {};
        misc::vxAutoPointer<const Matrix> tool = {}; ///< moves back by what lies between tool and spindle
    };

    /// What machines of all kinds have.
    struct Basics
    {
        Units units = measures::vxUnitsFactory::Metric;
        Point spindleDirection{0, 0, 1}; ///< from the tip of the tool into the spindle, with all rotary axes at 0
        LinearAxes linearAxes = {};
        Transforms transforms = {};
        bool validates = true; ///< whether a machine that can't be is refused at once
        MachineMode mode = Milling;
    };

    [[nodiscard]] virtual misc::vxAutoPointer<vxMachDef> Clone() const = 0;

    [[nodiscard]] MachineType GetMachineType() const noexcept { return m_type; }

    /// Not always of length 1.
    [[nodiscard]] const Point& GetSpindleDirection() const noexcept { return m_spindleDirection; }
    void SetSpindleDirection(const Point& direction) noexcept { m_spindleDirection = direction; }

    [[nodiscard]] const LinearAxes& GetLinearAxes() const noexcept { return m_linearAxes; }
    void SetTranslationLimits(const Point& minimum, const Point& maximum) noexcept;

    /// @throws vxPostException NullXDirection, NullYDirection or NullZDirection for a direction no longer than 1e-6,
    /// and SingularTranslations when all lie in one plane, unless the machine has never been validated
    void SetAxesDirections(const Point& x, const Point& y, const Point& z);

    /// Leads from places in space to values of the linear axes, with all rotary axes at 0.
    [[nodiscard]] const Matrix& GetAxesMatrix() const noexcept { return m_axesMatrix; }
    [[nodiscard]] bool IsAxesMatrixIdentity() const noexcept { return m_isAxesMatrixIdentity; }

    /// The axes have the order of the angles that moves have.
    [[nodiscard]] std::span<const RotaryAxis> GetRotaryAxes() const noexcept { return {m_rotaryAxes.data(), m_count}; }
    [[nodiscard]] std::span<RotaryAxis> GetRotaryAxes() noexcept { return {m_rotaryAxes.data(), m_count}; }

    /// Tells for each rotary axis whether it turns the tool or the part.
    [[nodiscard]] std::span<const Position> GetPositions() const noexcept { return {m_positions.data(), m_count}; }

    [[nodiscard]] const Transforms& GetTransforms() const noexcept { return m_transforms; }
    void SetTransforms(const Transforms& transforms) noexcept { m_transforms = transforms; }

    /// May be empty.
    [[nodiscard]] const misc::vxAutoPointer<const Point>& GetDynamicDirection() const noexcept
    {
        return m_dynamicDirection;
    }
    void SetDynamicDirection(const misc::vxAutoPointer<const Point>& direction) noexcept
    {
        m_dynamicDirection = direction;
    }

    /// Makes unit vectors of the directions of spindle and rotary axes.
    /// @throws vxcadcamException NullVector for one without a length
    virtual void NormalizeDirections();

    /// @throws vxPostException for the first thing that a machine of this kind can't have
    virtual void Validate();

    [[nodiscard]] MachineMode GetMachineMode() const noexcept { return m_mode; }

    /// Keeps numbers that are none of the modes.
    /// @throws vxPostException NoMilling, NoTurning or NoContour for what this kind of machine can't do
    void SetMachineMode(MachineMode mode);

    /// 0 unless it is a lathe; then 1 with one rotary axis, 2 with two, and 3 when one of the two is locked.
    [[nodiscard]] virtual std::uint32_t GetTurningType() const noexcept { return 0; }

    [[nodiscard]] static constexpr Point GetDefaultTranslationLimits() noexcept { return LinearAxes().maximum; }
    [[nodiscard]] static constexpr double GetDefaultAngleLimit() noexcept { return DefaultAxisLimit; }

protected:
    /// @throws vxcadcamException NullVector for a linear axis without a direction
    /// @throws vxPostException SingularTranslations and NullSpindleDirection, if it is to validate
    vxMachDef(MachineType type, const Basics& basics, std::span<const RotaryAxis> rotaryAxes = {},
              std::span<const Position> positions = {});
    vxMachDef(const vxMachDef&) = default;
    vxMachDef& operator=(const vxMachDef&) = default;

    void Scale(Units newUnits, const double& factor) override;

    /// @throws vxPostException as SetMachineMode does
    void CheckMode(MachineMode mode) const;

    /// @throws vxPostException NullFirstRotationDirection or one of its like for a direction whose squared length is at
    /// most this
    void CheckRotaryDirections(double longestSquare) const;

    /// @throws vxPostException UnknownMachineType for an axis that is neither in the head nor in the table
    void CheckPositions() const;

private:
    MachineType m_type;
    MachineMode m_mode;
    Point m_spindleDirection;
    LinearAxes m_linearAxes;
    Matrix m_axesMatrix;
    bool m_isAxesMatrixIdentity = true;
    bool m_isValidated;
    std::size_t m_count; ///< of the rotary axes
    std::array<RotaryAxis, 3> m_rotaryAxes;
    std::array<Position, 3> m_positions{};
    Transforms m_transforms;
    misc::vxAutoPointer<const Point> m_dynamicDirection;
};

} // namespace post
