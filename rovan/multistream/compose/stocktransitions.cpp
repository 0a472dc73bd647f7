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
    IfFirstTurns,
    IfSecondIsSilent, ///< and the second one's word counts else
};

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
    if (firstMove == EXIT_MACRO_MOVE)
        return {Second, IfSecondIsSilent};
    const auto row = std::ranges::find(rows, firstMove, &Row::firstMove);
    const auto column = std::ranges::find(SecondMoves, secondMove) - SecondMoves.begin();
    return row != std::end(rows) ? row->transitions[column] : Transition();
}

bool DoesFirstDecide(Decision decision, const StockState& first, const StockState& second)
{
    if (first.workpiece != second.workpiece)
        return second.workpiece.empty();
    const bool firstDecides = decision == First || (decision == FirstUnlessTurning && !first.IsTurning()) ||
                              (decision == SecondUnlessStanding && !second.IsTurning());
    // One that is held back before its contour leaves it to the other.
    const StockState& decider = firstDecides ? first : second;
    const StockState& other = firstDecides ? second : first;
    const bool isLeftToOther = !decider.hasAdvanced && decider.firstMove == CONTOUR_MOVE && other.hasAdvanced;
    return firstDecides != isLeftToOther;
}

/// A tool change stops the stock, and so does leaving a contour.
bool IsStopped(bool firstDecides, const StockState& first, const StockState& second)
{
    if (first.firstMove == TOOL_CHANGE_MOVE && (firstDecides || second.firstMove == TOOL_CHANGE_MOVE))
        return true;
    return firstDecides ? !first.IsTurning() : second.firstMove == EXIT_MACRO_MOVE || !second.IsTurning();
}

Mode GetContinuedMode(Continuation continuation, const StockState& first, const StockState& second, Mode previous)
{
    if (continuation == IfSecondIsSilent)
        return second.mode != Mode::Undefined ? second.mode : previous;
    return continuation == IfFirstTurns && first.IsTurning() ? previous : Mode::Undefined;
}

} // namespace

Mode CombineStockModes(const StockState& first, const StockState& second, Mode previous)
{
    const auto [decision, continuation] = GetTransition(first.firstMove, second.firstMove);
    const bool firstDecides = DoesFirstDecide(decision, first, second);
    if (IsStopped(firstDecides, first, second))
        return Mode::NotTurning;
    const Mode continued = GetContinuedMode(continuation, first, second, previous);
    if (continued != Mode::Undefined)
        return continued;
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
    const StockState& other = startsWithChange ? second : first;
    if (hadDirection && (startsWithChange || goesOnWithChange) && (other.IsTurning() || !other.hasAdvanced))
        return previous;
    if ((isSecondSilent && (startsWithChange || first.mode != Mode::NotTurning)) ||
        (isFirstSilent && (goesOnWithChange || second.mode != Mode::NotTurning)))
        return previous;
    return Mode::Undefined;
}
