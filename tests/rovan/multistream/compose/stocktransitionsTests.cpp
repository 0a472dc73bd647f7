/*
 * Checks how the turning of a stock is settled when two operations meet. CombineStockModes chooses
 * one mode from the wishes of both, and ContinueStockMode tells whether the mode from before is
 * kept over the change. Both go by the kind of each operation's first move, the mode it asks for
 * and the previous mode. The cases are tables whose sides MakeState turns into the states that the
 * functions take.
 */
#include <rovan/multistream/compose/stocktransitions.h>

#include <gtest/gtest.h>

namespace
{

using namespace vxEnrichedPostedMoveN;
using enum StockState::Mode;
using Mode = StockState::Mode;

// What a case says of one operation. An empty workpiece takes away its say in the mode.
struct Side
{
    Types firstMove;
    Mode mode;
    const char* workpiece = "part";
};

StockState MakeState(const Side& side)
{
    StockState state;
    state.workpiece = side.workpiece;
    state.mode = side.mode;
    state.firstMove = side.firstMove;
    return state;
}

TEST(CombineStockModes, GoesByTheFirstMoves)
{
    // A contour outweighs other moves: Turning on a contour wins over TurningClockwise on an
    // approach. Between two contours standing wins, and a mode with a sense wins over plain
    // Turning. Two tool changes that disagree stop the stock, even if it was turning before.
    // Undefined gives way to whatever the other side says.
    const struct
    {
        const char* name;
        Side first;
        Side second;
        // Decides when an approach follows a retract: the sides ask for Turning and
        // TurningClockwise there, but the stock keeps TurningCounterClockwise.
        Mode previous;
        Mode combined;
    } cases[] = {
        {"a contour goes on", {CONTOUR_MOVE, Turning}, {APPROACH_MOVE, TurningClockwise}, Undefined, Turning},
        {"two contours that turn",
         {CONTOUR_MOVE, Turning},
         {CONTOUR_MOVE, TurningClockwise},
         Undefined,
         TurningClockwise},
        {"two contours, the first on a stock that stands",
         {CONTOUR_MOVE, NotTurning},
         {CONTOUR_MOVE, TurningClockwise},
         Undefined,
         NotTurning},
        {"a contour after a retract", {RETRACT_MOVE, Turning}, {CONTOUR_MOVE, NotTurning}, Turning, NotTurning},
        {"an approach after a retract goes on as before",
         {RETRACT_MOVE, Turning},
         {APPROACH_MOVE, TurningClockwise},
         TurningCounterClockwise,
         TurningCounterClockwise},
        {"a tool change stops the stock",
         {TOOL_CHANGE_MOVE, Turning},
         {TOOL_CHANGE_MOVE, TurningClockwise},
         Turning,
         NotTurning},
        {"but not when both agree", {TOOL_CHANGE_MOVE, Turning}, {TOOL_CHANGE_MOVE, Turning}, NotTurning, Turning},
        {"one that says nothing leaves it to the other",
         {TOOL_CHANGE_MOVE, Undefined},
         {EXIT_MACRO_MOVE, TurningClockwise},
         NotTurning,
         TurningClockwise},
        {"a contour after a tool change",
         {TOOL_CHANGE_MOVE, Turning},
         {CONTOUR_MOVE, TurningClockwise},
         Turning,
         TurningClockwise},
        {"an operation without a workpiece has no say",
         {RETRACT_MOVE, TurningClockwise},
         {CONTOUR_MOVE, NotTurning, ""},
         Undefined,
         TurningClockwise},
        {"an exit leaves it to the second operation",
         {EXIT_MACRO_MOVE, Turning},
         {CONTOUR_MOVE, TurningClockwise},
         Turning,
         TurningClockwise},
        {"an exit after an exit", {EXIT_MACRO_MOVE, NotTurning}, {EXIT_MACRO_MOVE, Turning}, Turning, NotTurning},
    };
    for (const auto& [name, first, second, previous, combined] : cases)
        EXPECT_EQ(CombineStockModes(MakeState(first), MakeState(second), previous), combined) << name;
}

TEST(ContinueStockMode, KeepsStocksTurningOverChanges)
{
    // The previous mode goes on if one side wants the stock to turn and the other says nothing, or
    // if both begin with a tool change and want it to turn. A side that wants it to stand prevents
    // this.
    const struct
    {
        const char* name;
        Side first;
        Side second;
        Mode previous;
        // Undefined means that there is nothing to carry on, which differs from NotTurning, a
        // demand to stand.
        Mode continued;
    } cases[] = {
        {"nobody says anything", {CONTOUR_MOVE, Undefined}, {CONTOUR_MOVE, Undefined}, Turning, Undefined},
        {"both say what they want", {CONTOUR_MOVE, Turning}, {CONTOUR_MOVE, Turning}, TurningClockwise, Undefined},
        {"one says nothing", {CONTOUR_MOVE, Turning}, {CONTOUR_MOVE, Undefined}, TurningClockwise, TurningClockwise},
        {"one wants it to stand", {CONTOUR_MOVE, NotTurning}, {CONTOUR_MOVE, Undefined}, TurningClockwise, Undefined},
        {"two tool changes",
         {TOOL_CHANGE_MOVE, Turning},
         {TOOL_CHANGE_MOVE, Turning},
         TurningClockwise,
         TurningClockwise},
        {"a tool change, and the other stands",
         {TOOL_CHANGE_MOVE, Turning},
         {CONTOUR_MOVE, NotTurning},
         TurningClockwise,
         Undefined},
    };
    // No side asks for TurningClockwise, so where it is the result, it can only come from the
    // previous mode.
    for (const auto& [name, first, second, previous, continued] : cases)
        EXPECT_EQ(ContinueStockMode(MakeState(first), MakeState(second), previous), continued) << name;
}

} // namespace
