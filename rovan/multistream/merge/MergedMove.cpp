/*
 * Builds the single move that several streams make together in one step of time. Reset begins a
 * step, Merge adds each stream in turn, EndStep lets the following spindle follow, and AppendTo
 * copies the result to the path. Axis values outlive Reset: an axis that nobody writes stays where
 * it is, and a stream that begins another operation starts from there. Merge first takes the
 * stream's values into m_values and then writes those that AxisUsage doesn't give to another
 * stream.
 */
#include <rovan/multistream/merge/MergedMove.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/operations/input/columns.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace
{

using opCollection::MoveAttributes;

/// A mode of synchronisation: the spindles belong together, but neither follows the other.
constexpr std::int32_t Paired = 1;

// No axis can have this index, so comparing with it is false for every real one.
constexpr std::size_t NoAxis = std::numeric_limits<std::size_t>::max();

/// The last one of the kind; null when there is none.
template <class Kind>
const Kind* FindAttribute(const MoveAttributes& attributes)
{
    const Kind* found = nullptr;
    for (const auto& attribute : attributes)
        if (const auto* const other = dynamic_cast<const Kind*>(attribute.Get()))
            found = other;
    return found;
}

// Keeps the order of both lists; names come before others, and a name that is there already keeps
// its place.
void AppendOnce(std::vector<misc::vxstring>& names, const std::vector<misc::vxstring>& others)
{
    for (const misc::vxstring& name : others)
        if (std::ranges::find(names, name) == names.end())
            names.push_back(name);
}

} // namespace

MergedMove::MergedMove(const vxRovanCADCAMInputOperation& layout, std::span<const float> startValues,
                       const rovan::vxRovanMachDef& definition, const SpindleSynchronization& spindles)
    : m_layout(layout),
      m_definition(definition),
      m_rotaryAxes(
          rovan::vxRovanMachDefHelper::CollectNamesOfKindInAllTrees(definition, rovan::mkdObjectType::RotationalAxis)),
      m_spindles(spindles),
      m_move(startValues.size())
{
    // One start value for each axis of the layout, from which the first interpolated pieces set
    // out.
    for (std::size_t axis = 0; axis < startValues.size(); ++axis)
        m_move.SetAxisValue(axis, startValues[axis]);
}

// Adds a copy and leaves the merged move as it is, so that the next step can go on from its
// values. The attribute is left out when there are no axes for it, because one without names would
// mean all rotary axes.
vxEnrichedPostedMove& MergedMove::AppendTo(cadcam::vxEnrichedPostedTP& moves) const
{
    vxEnrichedPostedMove& appended = moves.push_back(m_move);
    appended.SetComment(m_comment);
    appended.SetMoveId(m_moveId);
    if (!m_shortestPathAxes.empty())
        appended.AddAttribute(misc::MakeAutoPointer<vxShortestPathRotationAttribute>(m_shortestPathAxes));
    return appended;
}

void MergedMove::Reset(bool isSpindleFollowing)
{
    m_isSpindleFollowing = isSpindleFollowing;
    m_hasMovedMaster = false;
    m_comment.clear();
    m_commentTitles.clear();
    m_moveId.clear();
    m_shortestPathAxes.clear();
    // Rapid and phantom begin as true because the streams can only take them away; a feed rate of
    // 0 means that none has been given yet.
    m_move.SetRapid(true);
    m_move.SetPhantom(true);
    m_move.SetTime(0);
    m_move.SetFeedRate(0);
}

void MergedMove::Merge(Stream& stream, std::size_t index, double time, const AxisUsage& usage)
{
    const vxEnrichedPostedMove& move = *stream.GetMove().posted;
    if (!stream.IsMoving())
    {
        // A stream that waits adds its texts but has no say in values, time or feed.
        JoinTexts(stream);
        return;
    }
    const Piece piece = ChoosePiece(stream);
    // Has to come before WriteValues, for it may interpolate from the values that m_move still has
    // from before.
    const double pieceTime = TakeValues(stream, piece, time);
    m_move.SetTime(static_cast<float>(time));

    if (piece != Piece::Whole)
        MergeShortestPaths(stream);
    // Between taking and writing: the spindles are compared with where m_move has them now, and
    // the corrected values are then written.
    if (stream.GetMove().number == 1 && pieceTime <= StreamOperation::TimeTolerance)
        AdoptSpindles(stream);
    WriteValues(stream, index, piece, usage);
    MergeProperties(move, piece);
    // Once comments have been joined, a transition gets this short text in place of the comment of
    // the move to which it leads.
    JoinComment(piece == Piece::Transition && m_hasJoinedComments ? u"int" : move.GetComment(), stream);
    JoinId(move.GetMoveId());
}

MergedMove::Piece MergedMove::ChoosePiece(const Stream& stream) noexcept
{
    // The time is tested first, so even the first move of a later operation is whole if it takes
    // no time. Otherwise such a move is a transition from where the axes are, and moves after the
    // first are slices.
    const bool isFirstMove = stream.GetMove().number == 1;
    if (stream.GetMoveTime() <= StreamOperation::TimeTolerance || (isFirstMove && stream.IsInFirstOperation()))
        return Piece::Whole;
    return isFirstMove ? Piece::Transition : Piece::Slice;
}

/// Returns how long the piece has been on its way.
double MergedMove::TakeValues(Stream& stream, Piece piece, double time)
{
    const StreamOperation& operation = stream.GetOperation();
    const std::span<const float> ends = stream.GetAxisValues(stream.GetMove());
    // A copy, since the interpolation and the spindles change the values.
    m_values.assign(ends.begin(), ends.end());
    if (piece == Piece::Whole)
    {
        stream.ConsumeAll();
        return stream.GetMoveTime();
    }

    const double total = stream.GetMoveTime();
    // Read before Consume, which uses up a part of that time.
    const double left = stream.GetTimeLeft();
    const double elapsed = stream.Consume(time);
    if (elapsed >= total)
        return elapsed; // ends where the host says, to the last bit
    if (piece == Piece::Slice && !stream.HasJustWaited())
    {
        // Measured from the start of the move, so rounding doesn't add up over the steps. From 10
        // to 30 in 4 units of time, steps of 1 and 2 give 15 at 1 and 25 at 3.
        const auto fraction = static_cast<float>(elapsed / total);
        const std::span<const float> starts = stream.GetAxisValues(stream.GetPreviousMove());
        for (std::size_t axis = 0; axis < m_values.size(); ++axis)
            m_values[axis] = starts[axis] + (m_values[axis] - starts[axis]) * fraction;
    }
    else
    {
        // A transition has no earlier move of its operation to start from, and after a wait the
        // axes may be elsewhere; so it covers a share of the way that is left. From 0 to 40 with 4
        // left, a step of 1 gives 10; the next one, with 3 left, adds a third of 30 and gives 20.
        const auto fraction = static_cast<float>(time / left);
        for (std::size_t axis = 0; axis < m_values.size(); ++axis)
        {
            const float start = m_move.GetAxisValue(operation.GetMergedAxes()[axis]);
            m_values[axis] = start + (m_values[axis] - start) * fraction;
        }
    }
    // Just for a piece that ends on the way; the others have the end values already.
    if (!stream.GetMove().posted->GetExtendedAttributes().empty())
        PlaceJaws(stream);
    return elapsed;
}

/// Jaws jump to where the move takes them, for that is when they clamp.
void MergedMove::PlaceJaws(const Stream& stream)
{
    const StreamMove& move = stream.GetMove();
    const auto* const jaws = FindAttribute<vxChuckJawsStateChangeAttribute>(move.posted->GetExtendedAttributes());
    if (jaws == nullptr)
        return;
    const vxRovanCADCAMInputOperation& operation = stream.GetOperation().GetInput();
    for (const misc::vxstring& jaw : jaws->GetJawObjects())
    {
        // Jaws outside the tree without a name are passed over, and so are those whose axis the
        // operation doesn't have.
        if (!m_definition.ContainsObjectInTree(jaw, {}))
            continue;
        const auto axis = rovan::vxRovanMachDefHelper::GetTranslationalAxisAbove(m_definition, jaw);
        if (axis && operation.IsAxisAvailable(axis->GetName()))
        {
            // An index among the operation's own axes, as m_values has them, not among the merged
            // ones.
            const std::size_t index = operation.GetIndexForAxis(axis->GetName());
            m_values[index] = stream.GetAxisValues(move)[index];
        }
    }
}

void MergedMove::WriteValues(const Stream& stream, std::size_t index, Piece piece, const AxisUsage& usage)
{
    // Without active synchronisation this stays NoAxis, and the comparison below never matches.
    const std::size_t master = m_spindles.IsActive() ? FindAxis(m_spindles.GetInfo().masterAxis) : NoAxis;
    const std::vector<std::size_t>& axes = stream.GetOperation().GetMergedAxes();
    for (std::size_t own = 0; own < m_values.size(); ++own)
    {
        const std::size_t axis = axes[own];
        if (usage.IsExcluded(index, axis))
            continue;
        m_move.SetAxisValue(axis, m_values[own]);
        m_hasMovedMaster |= axis == master;
    }
    // A transition counts as moving the master even if its stream doesn't have that axis.
    m_hasMovedMaster |= piece == Piece::Transition;
}

/// Whatever other streams say of its axis.
void MergedMove::EndStep()
{
    // Call it after the last Merge of the step, or a stream could overwrite the value of the
    // following spindle.
    const SpindleSynchronization::Info& info = m_spindles.GetInfo();
    const std::size_t master = m_spindles.IsActive() ? FindAxis(info.masterAxis) : NoAxis;
    if (master == NoAxis || !m_hasMovedMaster || !m_isSpindleFollowing)
        return;
    const std::size_t slave = FindAxis(info.slaveAxis);
    // Checked before the suspension, so a missing axis is an error even while the spindles are
    // apart.
    if (slave == NoAxis)
        throw std::out_of_range("No operation has the axis of the spindle that follows");
    if (info.isSuspended || info.isSwitching)
        return;
    const float value = m_move.GetAxisValue(master) + info.offset;
    // The sign applies to the offset too: a master at 30 with an offset of 10 puts the other one
    // at 40, or at -40 when the directions differ.
    m_move.SetAxisValue(slave, m_spindles.HaveAxesSameDirection() ? value : -value);
}

/// Spindles that belong together mustn't jump where an operation starts, so it starts where they are.
void MergedMove::AdoptSpindles(Stream& stream)
{
    const StreamOperation& operation = stream.GetOperation();
    const StreamOperation::SpindleSyncInfo* const spindles = operation.GetSpindleSyncInfo();
    if (spindles == nullptr || (spindles->mode != Paired && spindles->mode != SpindleSynchronization::Info::Start))
        return;
    const std::vector<misc::vxstring>& names = operation.GetInput().GetAxisNames();
    for (std::size_t own = 0; own < m_values.size(); ++own)
    {
        const float value = m_move.GetAxisValue(operation.GetMergedAxes()[own]);
        const bool isSpindle = names[own] == spindles->masterAxis || names[own] == spindles->slaveAxis;
        if (isSpindle && m_values[own] != value)
        {
            // The stream has to know the new start as well; m_values is a copy taken earlier, so
            // it is set separately. A spindle at 90 thus stays there though the operation would
            // begin at 0.
            stream.StartAxisAt(own, value);
            m_values[own] = value;
        }
    }
}

/// Rapid is what no stream cuts, and the slowest feed counts.
void MergedMove::MergeProperties(const vxEnrichedPostedMove& move, Piece piece)
{
    // A transition leaves rapid as the other streams have it, but it does end phantom.
    m_move.SetRapid(m_move.IsRapid() && (piece == Piece::Transition || move.IsRapid()));
    m_move.SetPhantom(m_move.IsPhantom() && piece != Piece::Transition && move.IsPhantom());
    const float feedRate = m_move.GetFeedRate();
    // Zero is no feed and is ignored: 300, 0 and 200 give 200.
    if (move.GetFeedRate() > 0 && (feedRate == 0 || move.GetFeedRate() < feedRate))
        m_move.SetFeedRate(move.GetFeedRate());
}

// Keeps the axes of the operation that are rotary anywhere in the machine or its other trees, in
// the operation's order.
std::vector<misc::vxstring> MergedMove::FindRotaryAxes(const Stream& stream) const
{
    std::vector<misc::vxstring> names = stream.GetOperation().GetInput().GetAxisNames();
    std::erase_if(names,
                  [this](const misc::vxstring& name)
                  { return std::ranges::find(m_rotaryAxes, name) == m_rotaryAxes.end(); });
    return names;
}

/// The axes of the latest stream come first. Where it names none, all its rotary ones are meant.
void MergedMove::MergeShortestPaths(const Stream& stream)
{
    std::vector<misc::vxstring> names;
    for (const auto& attribute : stream.GetMove().posted->GetExtendedAttributes())
        if (const auto* const paths = dynamic_cast<const vxShortestPathRotationAttribute*>(attribute.Get()))
            AppendOnce(names, paths->GetAxisNames().empty() ? FindRotaryAxes(stream) : paths->GetAxisNames());
    // Earlier names follow without repetition: B, C from before and C from this stream give C, B.
    AppendOnce(names, m_shortestPathAxes);
    m_shortestPathAxes = std::move(names);
}

void MergedMove::JoinTexts(const Stream& stream)
{
    const vxEnrichedPostedMove& move = *stream.GetMove().posted;
    JoinComment(move.GetComment(), stream);
    JoinId(move.GetMoveId());
}

void MergedMove::JoinId(const misc::vxstring& moveId)
{
    // The separator stands just between two texts that aren't empty: 12, nothing and 7 give "12 +
    // 7".
    if (!m_moveId.empty() && !moveId.empty())
        m_moveId += u" + ";
    m_moveId += moveId;
}

/// The merged operation has the titles of all streams, each once.
void MergedMove::JoinComment(const misc::vxstring& comment, const Stream& stream)
{
    std::vector<std::size_t> places;
    if (const misc::vxstring& titles = stream.GetOperation().GetInput().GetCommentColumns(); !titles.empty())
        for (const misc::vxstring& title : SplitColumns(titles))
        {
            const auto known = std::ranges::find(m_commentTitles, title);
            // The column of the merged comment into which this cell goes. A new title gets the
            // index at which push_back is about to put it: with X, Y known, the titles Y, Z give
            // 1, 2. The place is taken first, because push_back may invalidate the iterator.
            places.push_back(static_cast<std::size_t>(known - m_commentTitles.begin()));
            if (known == m_commentTitles.end())
                m_commentTitles.push_back(title);
        }
    // Tested before m_comment changes. Reset doesn't clear the flag, so later steps still know of
    // it.
    m_hasJoinedComments |= !m_comment.empty() && !comment.empty();
    m_comment = JoinCells(m_comment, comment, places);
}

std::size_t MergedMove::FindAxis(const misc::vxstring& name) const
{
    // Asks first whether the layout has the axis, so callers get NoAxis for one that it lacks.
    return m_layout.IsAxisAvailable(name) ? m_layout.GetIndexForAxis(name) : NoAxis;
}
