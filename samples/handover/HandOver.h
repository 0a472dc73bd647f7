#pragma once

#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <vector>

/// A job in two channels for the mill-turn lathe in samples/machines.
///
/// The turret mills the first part in the main spindle, while the sub spindle comes near and waits. Then the sub
/// spindle takes the part and brings it to a tool of its own, and the turret goes on with the second part.
namespace handover
{

using Operation = vxRovanCADCAMInputOperation;
using Mounting = vxRovanOperationDefines::Mounting;
using namespace vxEnrichedPostedMoveN;

struct Move
{
    float seconds;
    Types type;
    std::vector<float> values; ///< one for each axis, in millimetres and degrees
};

inline Operation MakeOperation(std::int32_t number, const misc::vxstring& comment, const Operation::Texts& axes,
                               const std::vector<Move>& moves)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const auto& [seconds, type, values] : moves)
    {
        vxEnrichedPostedMove move(axes.size());
        for (std::size_t axis = 0; axis < axes.size(); ++axis)
            move.SetAxisValue(axis, values[axis]);
        move.SetTime(seconds);
        move.SetMoveType(type);
        toolpath->push_back(move);
    }
    return {{}, axes, {}, {}, toolpath, comment, number};
}

/// Objects of the machine have the names of the tools that they hold.
inline void SetWork(Operation& operation, const misc::vxstring& tool, const misc::vxstring& workpiece)
{
    operation.SetTools({cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), tool)});
    operation.SetToolJobs({{tool, workpiece}});
}

/// Mills two flats on opposite sides of a part in the main spindle.
inline Operation MillFlats(std::int32_t number, const misc::vxstring& part)
{
    Operation operation = MakeOperation(number,
                                        "Mill the " + part + " part",
                                        {"X", "Y", "Z", "T", "C1"},
                                        {{0, APPROACH_MOVE, {0, 0, 0, 0, 0}},
                                         {2, APPROACH_MOVE, {-240, 0, -330, 0, 0}},
                                         {1, ENTRY_MACRO_MOVE, {-259, 0, -330, 0, 0}},
                                         {4, CONTOUR_MOVE, {-259, 0, -300, 0, 0}},
                                         {0.5, RETRACT_MOVE, {-240, 0, -300, 0, 0}},
                                         {1, CONNECTION_CLEAREANCE_ARREA_MOVE, {-240, 0, -330, 0, 180}},
                                         {1, ENTRY_MACRO_MOVE, {-259, 0, -330, 0, 180}},
                                         {4, CONTOUR_MOVE, {-259, 0, -300, 0, 180}},
                                         {2, RETRACT_MOVE, {0, 0, 0, 0, 180}},
                                         {0.5, DWELL_MOVE, {0, 0, 0, 0, 180}}});
    SetWork(operation, "tool", part + "_workpiece");
    operation.SetMountings({Mounting("workpiece_transform", part + "_part", false)});
    return operation;
}

/// The sub spindle comes to the first part.
inline Operation GoToPart(std::int32_t number)
{
    return MakeOperation(number,
                         "Go to the part",
                         {"Z2", "C2"},
                         {{0, APPROACH_MOVE, {0, 0}}, {3, APPROACH_MOVE, {-500, 0}}, {2, APPROACH_MOVE, {-655, 0}}});
}

/// It pulls the part, with what has been cut of it, out of the main spindle.
inline Operation TakePart(std::int32_t number)
{
    Operation operation =
        MakeOperation(number,
                      "Take the part",
                      {"Z2", "C2"},
                      {{0, DWELL_MOVE, {-655, 0}}, {1, DWELL_MOVE, {-655, 0}}, {4, RETRACT_MOVE, {0, 0}}});
    Mounting mounting("sub_workpiece_transform", "first_part", true);
    mounting.stockSource = "workpiece_transform";
    operation.SetMountings({mounting});
    return operation;
}

inline Operation MillOtherEnd(std::int32_t number)
{
    Operation operation = MakeOperation(number,
                                        "Mill the other end",
                                        {"Z2", "C2", "X2"},
                                        {{0, APPROACH_MOVE, {0, 0, 0}},
                                         {2, APPROACH_MOVE, {0, 0, 190}},
                                         {1, ENTRY_MACRO_MOVE, {0, 0, 209}},
                                         {4, CONTOUR_MOVE, {15, 0, 209}},
                                         {2, RETRACT_MOVE, {15, 0, 0}}});
    SetWork(operation, "back_tool", "first_workpiece");
    operation.SetMountings({Mounting("sub_workpiece_transform", "first_part", true)}); // as it has been gripped
    return operation;
}

inline vxRovanOperationsProgramme MakeProgramme()
{
    vxRovanOperationsProgramme programme(
        {MillFlats(10, "first"), MillFlats(11, "second"), GoToPart(20), TakePart(21), MillOtherEnd(22)});

    constexpr std::uint64_t Turret = 0;
    constexpr std::uint64_t SubSpindle = 1;
    using SynchronizationData = vxRovanOperationsSynchronizationData;
    const SynchronizationData::Streams streams = {{Turret, {10, 11}}, {SubSpindle, {20, 21, 22}}};
    // Each channel waits after a move until the other one has done its own.
    const SynchronizationData::StreamsSyncMarkers markers = {
        {1, {{Turret, {10, 9}}, {SubSpindle, {20, 2}}}},  // the turret is out of the way
        {2, {{Turret, {10, 10}}, {SubSpindle, {21, 3}}}}, // the part is out of the main spindle
    };
    programme.SetSynchronizationData(misc::MakeAutoPointer<SynchronizationData>(streams, markers));
    return programme;
}

} // namespace handover
