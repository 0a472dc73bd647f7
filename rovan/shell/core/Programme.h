#pragma once

#include <rovan/clif/vxCLIFRTCPCommand.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <cadcam/values/vxMatrix.h>

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace shell
{

/// How the tip of the tool is kept from a move on, and whether that can be done.
struct RTCPSetting
{
    vxCLIFRTCPCommand command;
    vxCLIFRTCPCommandStatus status;
};

/// A part that is clamped, and what holds it.
struct ClampedObject
{
    misc::vxstring name;
    std::vector<misc::vxstring> holders;
};
/// Who holds what, in groups that are clamped together. Operations share it, so that nobody changes it.
using ClampRecords = std::vector<std::vector<ClampedObject>>;

/// A loaded job. Whoever loads one builds it aside and then puts it in place; from then on it is only read, but for the
/// marks of moves, whether RTCP settings are valid, the jaws, and tools that are taken onto their arcs.
struct Programme
{
    using Operation = opCollection::vxRovanCoreOperation;
    using Move = opCollection::vxRovanCoreMove;
    using NamedMatrices = std::map<misc::vxstring, cadcam::vxMatrix<float, 4, 4>>;
    using RTCPSettings = std::map<std::uint64_t, misc::vxAutoPointer<RTCPSetting>>;

    struct StartPosition
    {
        std::vector<misc::vxstring> axisNames; ///< of the machine
        Move move;                             ///< has a value for each of them
    };

    explicit Programme(const opCollection::MoveTimes* times = nullptr)
        : operations(misc::MakeAutoPointer<opCollection::vxRovanOperationListImpl>(times))
    {
    }

    /// Whether it is whole, so that it can be simulated.
    bool isLoaded = false;
    /// Whether the moves have usable times.
    bool hasValidTimes = true;

    /// Never null.
    misc::vxAutoPointer<opCollection::vxRovanOperationListImpl> operations;

    /// What the streams do at each NCI number, counted from 0 here. Empty unless there are several.
    std::vector<opCollection::MultiplexedMoveDescriptor> streamMoves;

    /// Where the machine stands before the first move; empty while that isn't known.
    StartPosition start;
    /// Empty for the beginning.
    vxRovanOperationsProgramme::InitialPosition initialPosition;

    /// As the host has handed it in, to choose another stream; null without streams.
    misc::vxAutoPointer<const vxRovanOperationsProgramme> input;
    vxCLIFCommands initializationBlock;

    /// The settings by the NCI number of the move from which on they hold.
    RTCPSettings rtcpSettings;
    /// The directions by the name of the revolving set; 1 for those that aren't there.
    std::map<misc::vxstring, std::int32_t> revolvingSetDirections;

    /// By the index of the operation; null, or none, while nothing is clamped.
    std::map<std::size_t, std::shared_ptr<const ClampRecords>> clampRecords;

    /// How many tools of each operation come from the programme; empty for none.
    std::vector<std::size_t> commonToolCounts;

    std::vector<misc::vxstring> loadWarnings;
};

} // namespace shell
