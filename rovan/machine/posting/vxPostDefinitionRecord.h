#pragma once

#include <post/machines/vxMachDef.h>
#include <post/vxGenericPostDef.h>

#include <array>
#include <map>
#include <optional>
#include <utility>
#include <vector>

/// The machine of one record: a copy of that gets a machine of its own.
class ROVAN_API RecordedMachine : public misc::vxAutoPointer<post::vxMachDef>
{
    using Pointer = misc::vxAutoPointer<post::vxMachDef>;

public:
    RecordedMachine() = default;
    RecordedMachine(Pointer machine) noexcept : Pointer(std::move(machine)) {}
    RecordedMachine(const RecordedMachine& other) : Pointer(other.IsNull() ? Pointer() : other->Clone()) {}
    RecordedMachine(RecordedMachine&&) noexcept = default;
    RecordedMachine& operator=(RecordedMachine other) noexcept
    {
        Pointer::operator=(std::move(other));
        return *this;
    }
    ~RecordedMachine() = default;
};

/// All that is needed to post for a machine, as one of its post definitions wants it.
struct ROVAN_API vxPostDefinitionRecord
{
    using DetectionMode = vxGenericPostDef::DetectionMode;

    misc::vxstring identifier; ///< of the post definition; may be empty
    DetectionMode detectionMode = DetectionMode::AutodetectFull;
    RecordedMachine machine = {};

    /// X, Y and Z, then the rotary axes in the order in which the machine has them.
    std::vector<misc::vxstring> axisNames = {};
    std::vector<double> initialAxisValues = {}; ///< in that order; empty for axes that the machine doesn't have

    /// Whether X, Y and Z move the workpiece rather than the tool.
    std::array<bool, 3> areReversed = {};

    misc::vxstring toolName = {};
    misc::vxstring workpieceName = {};
    std::map<misc::vxstring, vxGenericPostDef::Spindle> spindles = {}; ///< by the names of their tools
    post::vxMachDynamics dynamics{};
    std::optional<post::vxQDLParam> parameters = {};

    /// A rotary axis that stands at this angle while toolpaths are run, and is therefore none of the axes above: a
    /// turret, or a third one that always stands there. It has to be brought there before.
    std::optional<std::pair<misc::vxstring, double>> fixedAxis = {};
};
