#pragma once

#include <misc/core/vxAutoPointer.h>

#include <cstdint>
#include <list>

class vxCLIFCommandVisitor;

/// Files hold these numbers, so none of them changes.
enum class vxCLIFCommandKind : std::int32_t
{
    ToolPathMove = 1,
    ToolPathArcMove = 2,
    PartCoordinatesMove = 3,
    PartCoordinatesArcMove = 4,
    PostedMove = 5,
    RetractToMachineLimits = 6,
    CutterCompensationStart = 7,
    CutterCompensationEnd = 8,
    SimulationStart = 9,
    Stop = 10,
    KeepParts = 11,
    ChuckJawsStateChange = 12,
    Alias = 13,
    RegisterMachinePosition = 14,
    Dwell = 15,
    ToolpathTransform = 16,
    RTCP = 17,
    Clone = 18,
    ChuckJawsClampDirection = 19
};

/// One step of a machine's job in the words that all controls share: a move, a stop, a change of the set-up.
///
/// To tell the kinds apart, let a vxCLIFCommandVisitor in. vxCLIFCommandComparator compares commands of any kind.
class ROVAN_API vxCLIFCommand
{
public:
    virtual ~vxCLIFCommand() = default;

    virtual void AcceptVisitor(vxCLIFCommandVisitor& visitor) const = 0;
    [[nodiscard]] virtual vxCLIFCommandKind GetKind() const noexcept = 0;

protected:
    vxCLIFCommand() = default;
    vxCLIFCommand(const vxCLIFCommand&) = default;
    vxCLIFCommand& operator=(const vxCLIFCommand&) = default;

private:
    friend class vxCLIFCommandComparator;

    /// @param other of the same kind
    [[nodiscard]] virtual bool IsEqualTo(const vxCLIFCommand& other) const = 0;
};

/// Commands in the order in which they are carried out. Copies of the list share them.
using vxCLIFCommands = std::list<misc::vxAutoPointer<vxCLIFCommand>>;
