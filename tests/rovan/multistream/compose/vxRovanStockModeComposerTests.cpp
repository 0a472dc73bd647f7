/*
 * Tests how the composer merges the spindle modes that several streams give for the same stocks
 * into one set. Each row of a table holds the modes of earlier operations, the streams and the
 * expected result. MakeOperation turns a stream into an operation with a single move. The composer
 * gets the earlier operations when it is made and the streams one by one after that, in the order
 * of the row, which matters where the first stream wins.
 */
#include <rovan/multistream/compose/vxRovanStockModeComposer.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gtest/gtest.h>

namespace
{

using namespace vxEnrichedPostedMoveN;
using enum vxRovanOperationDefines::TurningSpindleMode;
using Modes = vxRovanStockModeComposer::Modes;

struct Stream
{
    // Type of the only move in the operation. It takes part in the ranking: on the same part, the
    // mode that comes with a contour move beats the one that comes with a retract move.
    Types firstMove;
    const char* workpiece; ///< on which its tool works; empty for no tool job
    Modes modes;
    // False for a stream that still waits at its start. Its modes then count only for stocks on
    // which no other stream works.
    bool hasAdvanced = true;
};

vxRovanCADCAMInputOperation MakeOperation(const Stream& stream)
{
    vxEnrichedPostedMove move(1);
    move.SetMoveType(stream.firstMove);
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    toolpath->push_back(move);
    vxRovanCADCAMInputOperation operation("", {"X"}, {}, {}, toolpath, "", 1);
    operation.SetStockTurningSpindleMode(stream.modes);
    // A job on a workpiece without a name would still be a job, so an empty string must leave the
    // operation without one.
    if (*stream.workpiece != '\0')
        operation.SetToolJobs({{"mill", stream.workpiece}});
    return operation;
}

TEST(vxRovanStockModeComposer, MergesWhatOperationsSay)
{
    // In "who works on it knows best", the first stream works on other_part and the second on
    // part. So stock is Turning because the second says so, other_stock is Turning because the
    // first says so, and both NotTurning entries lose.
    const struct
    {
        const char* name;
        // Filled in one row only. There neither stream says TurningClockwise, yet the stock keeps
        // it from before, although one of the streams says NotTurning.
        Modes previous;
        std::vector<Stream> streams;
        Modes merged;
    } cases[] = {
        {"one stream", {}, {{CONTOUR_MOVE, "part", {{"stock", Turning}}}}, {{"stock", Turning}}},
        {"one that waits at its start",
         {},
         {{CONTOUR_MOVE, "part", {{"stock", Turning}}, false}},
         {{"stock", Turning}}},
        {"but for stocks on which others work",
         {},
         {{CONTOUR_MOVE, "part", {{"stock", Turning}}, false}, {CONTOUR_MOVE, "part", {}}},
         {}},
        {"a stock without a name",
         {},
         {{CONTOUR_MOVE, "other_part", {{"", TurningClockwise}}}, {CONTOUR_MOVE, "part", {{"", NotTurning}}}},
         {{"other_stock", TurningClockwise}, {"stock", NotTurning}}},
        {"who works on it knows best",
         {},
         {{CONTOUR_MOVE, "other_part", {{"stock", NotTurning}, {"other_stock", Turning}}},
          {CONTOUR_MOVE, "part", {{"stock", Turning}, {"other_stock", NotTurning}}}},
         {{"stock", Turning}, {"other_stock", Turning}}},
        {"it turns for one of them",
         {},
         {{TYPE_UNDEFINED, "", {{"stock", Turning}}}, {TYPE_UNDEFINED, "", {{"stock", NotTurning}}}},
         {{"stock", Turning}}},
        {"the first one counts",
         {},
         {{CONTOUR_MOVE, "", {{"stock", Turning}}},
          {CONTOUR_MOVE, "", {{"stock", TurningClockwise}, {"other_stock", Turning}}}},
         {{"stock", Turning}, {"other_stock", Turning}}},
        {"but not against moves of which nothing is known",
         {},
         {{CONTOUR_MOVE, "", {{"stock", Turning}}},
          {TYPE_UNDEFINED, "", {{"stock", TurningClockwise}, {"other_stock", Turning}}}},
         {{"stock", TurningClockwise}, {"other_stock", Turning}}},
        {"each says something of other stocks",
         {},
         {{CONTOUR_MOVE, "", {{"stock", Turning}, {"other_stock", Turning}}},
          {CONTOUR_MOVE, "", {{"stock", NotTurning}, {"third_stock", Turning}}}},
         {{"stock", Turning}, {"other_stock", Turning}, {"third_stock", Turning}}},
        {"two tools on one part",
         {},
         {{RETRACT_MOVE, "part", {{"stock", Turning}}}, {CONTOUR_MOVE, "part", {{"stock", TurningClockwise}}}},
         {{"stock", TurningClockwise}}},
        {"two tools on two parts",
         {},
         {{RETRACT_MOVE, "part", {{"stock", Turning}}},
          {CONTOUR_MOVE, "other_part", {{"other_stock", TurningClockwise}}}},
         {{"stock", Turning}, {"other_stock", TurningClockwise}}},
        {"unknown moves on one part, of which one turns it",
         {},
         {{TYPE_UNDEFINED, "part", {{"stock", NotTurning}}}, {TYPE_UNDEFINED, "part", {{"stock", Turning}}}},
         {{"stock", Turning}}},
        {"a tool change stops a stock",
         {},
         {{TOOL_CHANGE_MOVE, "part", {{"stock", NotTurning}}}, {TOOL_CHANGE_MOVE, "part", {{"stock", Turning}}}},
         {{"stock", NotTurning}}},
        {"unless it has turned before",
         {{"stock", TurningClockwise}},
         {{TOOL_CHANGE_MOVE, "part", {{"stock", NotTurning}}}, {TOOL_CHANGE_MOVE, "part", {{"stock", Turning}}}},
         {{"stock", TurningClockwise}}},
        {"and not when both go on to turn it",
         {},
         {{TOOL_CHANGE_MOVE, "part", {{"stock", Turning}}}, {TOOL_CHANGE_MOVE, "part", {{"stock", Turning}}}},
         {{"stock", Turning}}},
    };
    // Two parts with a stock each let a row tell the stock on which a tool works from the other
    // one. An unnamed stock is found through the part: "" together with other_part becomes
    // other_stock.
    rovan::vxRovanMachDef machine(tests::Metric, true);
    tests::AddObjects(machine, "workpiece:part stock:stock");
    tests::AddObjects(machine, "workpiece:other_part stock:other_stock", u"pallet");
    for (const auto& [name, previous, streams, merged] : cases)
    {
        // Round brackets make this a count and a value: two equal operations that carry the
        // earlier modes.
        const vxRovanStockModeComposer::Operations done(2, MakeOperation({CONTOUR_MOVE, "", previous}));
        vxRovanStockModeComposer composer(machine, done);
        for (const Stream& stream : streams)
        {
            // Lives for one turn of the loop, while GetModes is called after the last one. The
            // composer must therefore take what it needs during AddInputOperation and can't follow
            // the pointer later.
            const vxRovanCADCAMInputOperation operation = MakeOperation(stream);
            composer.AddInputOperation({.operation = &operation, .hasAdvanced = stream.hasAdvanced});
        }
        EXPECT_EQ(composer.GetModes(), merged) << name;
    }
}

} // namespace
