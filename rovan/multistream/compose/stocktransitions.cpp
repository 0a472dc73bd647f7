/*
 * Decides how one stock turns when two simultaneous operations both bear on it. CombineStockModes
 * first settles the cases where they agree or one is silent; only then the pair of first moves
 * picks from a table which operation decides and whether the previous mode may go on. A stop takes
 * precedence over the previous mode. ContinueStockMode uses no table: it returns either the
 * previous mode or Undefined.
 */
#include <rovan/multistream/compose/stocktransitions.h>

#include <algorithm>
#include <array>
#include <iterator>

using namespace vxEnrichedPostedMoveN;

namespace
{

using Mode = StockState::Mode;

/// Which of the operations says how the stock turns.
enum class Decision
{
    First,
    Second,
    FirstUnlessTurning,   ///< the second one when the first one turns the stock
    SecondUnlessStanding, ///< the first one when the second one doesn't turn it
};

/// When the stock rather turns as it did in the operation before.
enum class Continuation
{
    Never,
    IfFirstTurns
};

// The defaults also serve first moves that have no row of their own: the second operation decides.
struct Transition
{
    Decision decision = Decision::Second;
    Continuation continuation = Continuation::Never;
};

using enum Decision;
using enum Continuation;

/// The columns of the table, by the first moves of the second operation. One for all other types follows them.
constexpr std::array SecondMoves = {APPROACH_MOVE, EXIT_MACRO_MOVE, RETRACT_MOVE, CONTOUR_MOVE, TOOL_CHANGE_MOVE};

struct Row
{
    Types firstMove;
    Transition transitions[SecondMoves.size() + 1];
};

// Each row has a transition for each of SecondMoves in that order and a last one for other types,
// so a change to SecondMoves needs the same change in every row.
constexpr Row rows[] = {
    {TOOL_CHANGE_MOVE,
     {{SecondUnlessStanding}, {First}, {SecondUnlessStanding}, {SecondUnlessStanding}, {First}, {Second}}},
    {CONTOUR_MOVE, {{First}, {First}, {First}, {FirstUnlessTurning}, {First}, {FirstUnlessTurning}}},
    {RETRACT_MOVE,
     {{Second, IfFirstTurns},
      {First},
      {FirstUnlessTurning, IfFirstTurns},
      {Second},
      {First, IfFirstTurns},
      {FirstUnlessTurning}}},
    {APPROACH_MOVE, {{FirstUnlessTurning, IfFirstTurns}, {First}, {First}, {Second}, {First}, {FirstUnlessTurning}}},
};

Transition GetTransition(Types firstMove, Types secondMove)
{
    const auto row = std::ranges::find(rows, firstMove, &Row::firstMove);
    // For a type that isn't listed, find gives the end and the index is 5, the last column: after
    // CONTOUR_MOVE that is FirstUnlessTurning.
    const auto column = std::ranges::find(SecondMoves, secondMove) - SecondMoves.begin();
    return row != std::end(rows) ? row->transitions[column] : Transition();
}

bool DoesFirstDecide(Decision decision, const StockState& first, const StockState& second)
{
    return decision == First || (decision == FirstUnlessTurning && !first.IsTurning()) ||
           (decision == SecondUnlessStanding && !second.IsTurning());
}

/// A tool change stops the stock, and so does leaving a contour.
bool IsStopped(bool firstDecides, const StockState& first, const StockState& second)
{
    if (first.firstMove == TOOL_CHANGE_MOVE && (firstDecides || second.firstMove == TOOL_CHANGE_MOVE))
        return true;
    return firstDecides ? !first.IsTurning() : second.firstMove == EXIT_MACRO_MOVE || !second.IsTurning();
}

} // namespace

Mode CombineStockModes(const StockState& first, const StockState& second, Mode previous)
{
    // An operation also counts as silent when it has a mode but no workpiece while the other one
    // names one.
    const auto isSilent = [](const StockState& one, const StockState& other)
    { return one.mode == Mode::Undefined || (one.workpiece.empty() && !other.workpiece.empty()); };
    if (first.mode == second.mode || isSilent(second, first))
        return first.mode;
    if (isSilent(first, second))
        return second.mode;

    const auto [decision, continuation] = GetTransition(first.firstMove, second.firstMove);
    const bool firstDecides = DoesFirstDecide(decision, first, second);
    if (IsStopped(firstDecides, first, second))
        return Mode::NotTurning;
    // With RETRACT_MOVE turning clockwise and then APPROACH_MOVE turning counterclockwise, the
    // second one decides, but a previous clockwise is returned instead. Without a previous mode
    // the result is counterclockwise.
    if (continuation == IfFirstTurns && first.IsTurning() && previous != Mode::Undefined)
        return previous;
    return firstDecides ? first.mode : second.mode;
}

Mode ContinueStockMode(const StockState& first, const StockState& second, Mode previous)
{
    const bool isFirstSilent = first.mode == Mode::Undefined;
    const bool isSecondSilent = second.mode == Mode::Undefined;
    if (isFirstSilent && isSecondSilent)
        return Mode::Undefined;

    const bool startsWithChange = first.firstMove == TOOL_CHANGE_MOVE;
    const bool goesOnWithChange = second.firstMove == TOOL_CHANGE_MOVE;
    const bool hadDirection = previous == Mode::TurningClockwise || previous == Mode::TurningCounterClockwise;
    // When both begin with a tool change, the second one is asked.
    const StockState& other = startsWithChange ? second : first;
    if (hadDirection && (startsWithChange || goesOnWithChange) && other.IsTurning())
        return previous;
    // If the second one is silent and the first one stands without a tool change, the previous
    // mode doesn't go on and the result is Undefined.
    if ((isSecondSilent && (startsWithChange || first.mode != Mode::NotTurning)) ||
        (isFirstSilent && (goesOnWithChange || second.mode != Mode::NotTurning)))
        return previous;
    return Mode::Undefined;
}
