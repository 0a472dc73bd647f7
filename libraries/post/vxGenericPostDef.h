#pragma once

#include <post/GenericAxis.h>
#include <post/vxMachDynamics.h>
#include <post/vxQDLParam.h>

#include <map>
#include <optional>
#include <vector>

/// One post definition of a machine, as its file has it: what the machine for posting is built from.
class ROVAN_API vxGenericPostDef final : public measures::vxMeasurable
{
public:
    using Direction = cadcam::vxTPoint3d<double>;

    enum class DetectionMode : std::int32_t
    {
        AutodetectFull,
        AutodetectSemiautomatic,
        ManualMode,
        NotGiven
    };
    enum class MachineType : std::int32_t
    {
        NotGiven,
        Mill,
        Turn,
        Contour ///< a chain saw, too
    };
    struct Spindle
    {
        Direction direction;
        std::optional<Direction> secondDirection; ///< in which a saw cuts

        bool operator==(const Spindle&) const = default;
    };

    explicit vxGenericPostDef(Units units = measures::vxUnitsFactory::Metric) : vxMeasurable(units) {}

    /// @throws post::vxPostException InvalidAxisCount for fewer than 3 or more than 6 axes, DuplicateAxisName for two
    /// of the same name, DuplicateAxis for two of the same type and order, MissingTranslationAxis for a missing
    /// translation axis, MissingRotationAxis for a missing rotation axis before another one
    void ValidateAxes() const;

    /// The last one of this type and order; null when there is none.
    [[nodiscard]] const post::GenericAxis* FindAxis(post::GenericAxis::Type type,
                                                    post::GenericAxis::Order order) const noexcept;

    misc::vxstring name; ///< by which it was asked for, and is written
    misc::vxstring id;   ///< as it was read
    float version = 0;   ///< of the machine data that it was read from
    DetectionMode detectionMode = DetectionMode::NotGiven;
    MachineType machineType = MachineType::NotGiven;

    std::vector<post::GenericAxis> axes;        ///< in the order of the file
    std::vector<misc::vxstring> axisOrderNames; ///< the translation axes by their order, then the rotation axes

    misc::vxstring toolName; ///< also that of its spindle
    std::map<misc::vxstring, Spindle> spindles;
    Direction toolSpindleDirection{0, 0, 1};
    std::optional<Direction> dynamicDirection;

    misc::vxstring workpieceName;
    misc::vxstring workpiece; ///< another name for it, where the file does not use the first

    std::optional<post::vxMachDynamics> machineDynamics;
    std::optional<post::vxQDLParam> parameters;

    bool operator==(const vxGenericPostDef&) const = default;

private:
    void Scale(Units newUnits, const double& factor) override;
};
