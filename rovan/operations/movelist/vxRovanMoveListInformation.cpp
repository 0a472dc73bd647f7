/*
 * Turns a move into a row of texts whose cells line up with the column titles. GetTextRow
 * refreshes the cached titles first, because the later steps read them and the count that divides
 * comment columns from axis columns; then it appends number, id, details, comments and axis values
 * in that order. An axis that the operation doesn't drive gets its value from the MoveListSource.
 * The cache is keyed by the operation's unique number, so operations loaded anew under an old
 * number need InvalidateColumns.
 */
#include <rovan/operations/movelist/vxRovanMoveListInformation.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/operations/input/columns.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

namespace
{

using misc::vxstring;
using opCollection::vxRovanCoreMove;
using opCollection::vxRovanCoreOperation;
using Texts = vxRovanMoveListInformation::Texts;
using Position = opCollection::CoreMoves::Position;

// Must equal the number of cells that AddDetails appends, as AddAxisValues finds its columns in a
// full row by it.
constexpr std::size_t DetailCount = 6;

vxstring GetProperty(unsigned int number)
{
    return rovan::Messages::GetMsg(u"RovProperties", number);
}

vxstring GetListText(unsigned int number)
{
    return rovan::Messages::GetMsg(u"RovMoveList", number);
}

Texts GetAxisTitles(const vxRovanCoreOperation& operation)
{
    // An axis order given by the operation takes precedence; the header from the axis cache is
    // used only without one.
    return SplitAxisTitles(operation.axisOrder.empty()
                               ? opCollection::vxRovanOperationAxisCache::GetAxisColumnHeader(operation)
                               : operation.axisOrder);
}

bool IsBlank(const vxstring& text)
{
    return text.View().find_first_not_of(u' ') == std::u16string_view::npos;
}

vxstring GetKindText(vxEnrichedPostedMoveN::Types type)
{
    using namespace vxEnrichedPostedMoveN;
    // Approaches and retracts of a rewind share the text of the ordinary ones, while the rewind
    // itself counts as a connection.
    switch (type)
    {
    case APPROACH_MOVE:
    case REWIND_APPROACH_MOVE:
        return GetProperty(55);
    case ENTRY_MACRO_MOVE:
        return GetProperty(56);
    case CONTOUR_MOVE:
        return GetProperty(57);
    case CONNECTION_NOT_CLEAREANCE_ARREA_MOVE:
    case CONNECTION_CLEAREANCE_ARREA_MOVE:
    case REWIND_MOVE:
        return GetProperty(58);
    case EXIT_MACRO_MOVE:
        return GetProperty(59);
    case RETRACT_MOVE:
    case REWIND_RETRACT_MOVE:
        return GetProperty(60);
    case DWELL_MOVE:
        return GetListText(13);
    case TOOL_CHANGE_MOVE:
        return GetListText(14);
    default:
        return u"n/a";
    }
}

/// Of the first spindle.
vxstring GetSpindleText(const vxRovanCADCAMInputOperation::Spindles& spindles)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    if (spindles.empty())
        return u" ";
    switch (spindles.front().GetMode())
    {
    case Mode::NotTurning:
        return GetProperty(81);
    case Mode::Turning:
        return GetProperty(85);
    case Mode::TurningClockwise:
        return GetProperty(83);
    case Mode::TurningCounterClockwise:
        return GetProperty(84);
    default:
        return u" ";
    }
}

/// With the sub-moves that belong to the move.
double GetWholeTime(Position move)
{
    double time = move->GetTime();
    // Sub-moves come before their move, so the walk goes backwards and ends at the previous whole
    // move, whose time isn't added. Two sub-moves of 0.5 and a move of 1 give 2.
    while (move.GetIndex() > 0 && (--move)->IsSubMove())
        time += move->GetTime();
    return time;
}

/// 0 where the move has fewer values than the operation has axes.
float GetEntry(std::span<const float> values, std::size_t index)
{
    return index < values.size() ? values[index] : 0;
}

/// The number at the start of a text. Words such as "infinite" are none.
std::optional<double> ReadNumber(const vxstring& text)
{
    const std::u16string_view view = text.View();
    const std::size_t start = std::min(view.find_first_not_of(u" \t"), view.size());
    // Skips signs and points to see whether a digit follows: "-.5" goes on to be converted, while
    // "-", "nan" and blank texts end here.
    const std::size_t digits = view.find_first_not_of(u"+-.", start);
    if (digits == std::u16string_view::npos || view[digits] < u'0' || view[digits] > u'9')
        return {};
    try
    {
        return misc::FromString<double>(text);
    }
    catch (const misc::vxException&)
    {
        // A text can begin with a digit and still fail to convert; it then counts as no number and
        // is shown as it stands.
        return {};
    }
}

} // namespace

const Texts& vxRovanMoveListInformation::GetColumns(const Operation& operation)
{
    EnsureColumns(operation);
    return m_columns;
}

void vxRovanMoveListInformation::EnsureColumns(const Operation& operation)
{
    // An operation without any columns leaves the list empty, so its titles are looked up again at
    // each call.
    if (m_operation == operation.uniqueNumber && !m_columns.empty())
        return;
    m_columns = SplitColumns(operation.commentColumns);
    // Taken before the axis titles are appended, since this count marks where they begin.
    m_commentColumnCount = m_columns.size();
    // Only when all titles are blank are they replaced, by one text with the numbers 1, 2, 3 after
    // it. A single real title keeps the others blank.
    if (std::ranges::all_of(m_columns, IsBlank))
        for (std::size_t index = 0; index < m_columns.size(); ++index)
            m_columns[index] = GetProperty(110) + misc::ToString(index + 1);
    std::ranges::move(GetAxisTitles(operation), std::back_inserter(m_columns));
    m_operation = operation.uniqueNumber;
}

std::size_t vxRovanMoveListInformation::GetCommentColumnCount(const Operation& operation,
                                                              std::span<const vxstring> machineAxes)
{
    constexpr unsigned int MoveIdTitle = 4;
    const std::size_t count = SplitColumns(operation.commentColumns).size();
    const Texts axes = GetAxisTitles(operation);
    if (axes.empty())
        return count + 1;
    // Part of a name is enough: a first title of "X" also matches a machine axis named "X1".
    const auto containsFirst = [&](const vxstring& axis) { return axis.find(axes.front()) != vxstring::npos; };
    const bool isAxisFirst = axes.front().find(GetListText(MoveIdTitle)) != vxstring::npos ||
                             std::ranges::any_of(machineAxes, containsFirst);
    // With three comment columns this gives 3 when the first axis title is recognised and 4
    // otherwise, the one more being for the number of the move.
    return isAxisFirst ? count : count + 1;
}

Texts vxRovanMoveListInformation::GetTextRow(const Operation& operation, const Position& move, bool isFull)
{
    // Has to come before the rest, or the row would be laid out by the columns of the operation
    // asked about last.
    EnsureColumns(operation);
    Texts row = {misc::ToString(move->GetBlockNr())};
    if (isFull || operation.hasMoveIds)
        row.push_back(move->GetMoveId());
    if (isFull)
        AddDetails(row, operation, move);
    if (AddComments(row, *move, isFull))
        AddAxisValues(row, operation, *move, isFull);
    return row;
}

void vxRovanMoveListInformation::AddDetails(Texts& row, const Operation& operation, const Position& move) const
{
    constexpr unsigned short FeedDecimals = 6;
    constexpr unsigned short TimeDecimals = 4;
    constexpr double SecondsPerMinute = 60;
    const bool isArc = !vxArcAttributeRetriever(move->GetExtendedAttributes()).GetArcAttribute().IsNull();
    const double feed = move->GetFeedRate();
    const double time = GetWholeTime(move);
    // A time of 0 may mean that nothing was measured, so it is shown as a number only if the
    // source vouches for its times. Otherwise time and length both get a text instead.
    const bool isTimeKnown = time != 0 || m_source.HasValidTimes();
    row.push_back(GetKindText(move->GetMoveType()) + GetProperty(isArc ? 61 : 63));
    row.push_back(misc::ToString(feed, FeedDecimals));
    row.push_back(isTimeKnown ? misc::ToString(time, TimeDecimals) : GetProperty(62));
    // Feed is per minute and time in seconds: a feed of 600 over 2 seconds gives a length of 20.
    row.push_back(isTimeKnown ? WriteNumber(feed * time / SecondsPerMinute) : GetProperty(62));
    row.push_back(GetSpindleText(operation.toolSpindles));
    row.push_back(GetSpindleText(operation.stockSpindles));
}

/// @returns false when the comment is all that follows
bool vxRovanMoveListInformation::AddComments(Texts& row, const vxRovanCoreMove& move, bool isFull) const
{
    const Texts pieces = SplitCells(move.GetComment());
    const bool hasAxisColumns = m_columns.size() > m_commentColumnCount;
    if (hasAxisColumns || (isFull && m_commentColumnCount > 0))
    {
        const std::size_t first = row.size();
        // Makes one cell for each comment column, however few pieces there are, so that the axis
        // values after them stay in their columns.
        row.resize(first + m_commentColumnCount);
        // Pieces beyond the last column are joined to the last cell with a space: with two
        // columns, "a", "b" and "c" become "a" and "b c".
        for (std::size_t index = 0; index < pieces.size(); ++index)
            if (index < m_commentColumnCount)
                row[first + index] = pieces[index];
            else if (!pieces[index].empty())
                row.back() += (row.back().empty() ? u"" : u" ") + pieces[index];
        return true;
    }

    // Without columns, the first piece of a short row is left out, and a cell stays empty at the end.
    for (std::size_t index = isFull ? 0 : 1; index < pieces.size(); ++index)
    {
        // Numbers are written again with the precision set for the list; other pieces stay as they
        // are.
        const std::optional<double> number = ReadNumber(pieces[index]);
        row.push_back(number ? WriteNumber(*number) : pieces[index]);
    }
    if (!isFull && !pieces.empty())
        row.emplace_back();
    return pieces.size() <= 1;
}

void vxRovanMoveListInformation::AddAxisValues(Texts& row, const Operation& operation, const vxRovanCoreMove& move,
                                               bool isFull) const
{
    // A full row begins with number, id and the details, so column 0 of the titles lies in cell 8.
    constexpr std::size_t FirstColumn = 2 + DetailCount;
    // Gives each title a cell before values are written by index; a row that is already longer
    // isn't cut.
    if (isFull)
        row.resize(std::max(row.size(), FirstColumn + m_columns.size()));
    for (std::size_t column = m_commentColumnCount; column < m_columns.size(); ++column)
    {
        const auto index = operation.axisNames.Find(m_columns[column]);
        const std::optional<double> value = index ? std::optional<double>(GetEntry(move.GetAxisValues(), *index))
                                                  : m_source.GetMachineAxisValue(m_columns[column]);
        // A short row grows cell by cell, so an unknown axis must still add a 0, or later values
        // would slip one column to the left. A full row has its cells already and leaves that one
        // empty.
        if (!isFull)
            row.push_back(WriteNumber(value.value_or(0)));
        else if (value)
            row[FirstColumn + column] = WriteNumber(*value);
    }
}

vxstring vxRovanMoveListInformation::WriteNumber(double value) const
{
    if (m_precision > 0)
        return misc::ToString(value, m_precision);
    constexpr double Largest = std::numeric_limits<std::int32_t>::max();
    // The cast cuts towards zero, so 2.9 gives 2 and -2.9 gives -2. Casting a double outside the
    // range of the integer is undefined, hence the clamp; NaN would pass through it and is turned
    // into 0 first.
    return misc::ToString(std::isnan(value) ? 0 : static_cast<std::int32_t>(std::clamp(value, -Largest - 1, Largest)));
}
