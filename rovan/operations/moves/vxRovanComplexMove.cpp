/*
 * Gives access to a move through a handle that either borrows it from the programme's list or owns
 * a copy. The getters reach the move through GetCoreMove, which refuses a borrowed move once the
 * programme is unloaded. The end time and the comment without separators are worked out on demand
 * and then kept in the handle, so later changes of the move don't reach them. A copy gets its end
 * time at once, while the programme can still supply the times.
 */
#include <rovan/operations/moves/vxRovanComplexMove.h>

#include <rovan/errors/vxRovanTimeBasedException.h>
#include <rovan/operations/moves/LoadedProgramme.h>
#include <rovan/operations/moves/MoveTimes.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/operations/moves/vxRovanCoreMove.h>

#include <misc/core/vxTokenizer.h>

namespace opCollection
{

namespace
{

float GetEndTime(const vxRovanCoreMove& move, const MoveTimes* times)
{
    // Nobody knowing the times is an error for the caller, whereas times that exist but can't be
    // used count as 0 below.
    if (times == nullptr)
        throw misc::vxException(0, u"DynamicMoveInfoService instance has not been built yet.");
    try
    {
        return static_cast<float>(times->TimeAt(move));
    }
    catch (const exceptions::vxRovanTimeBasedException&)
    {
        return 0;
    }
}

misc::vxstring JoinWithoutSeparators(const misc::vxstring& text, const misc::vxstring& separator, bool isWhole)
{
    misc::vxTokenizer tokenizer(u" ", u"\"", true);
    // With "ab" as the separator, SetSeparator splits only where both characters stand together,
    // SetDelimiters at each "a" and each "b".
    if (isWhole || separator == u"<EOC>")
        tokenizer.SetSeparator(separator);
    else
        tokenizer.SetDelimiters(separator);
    tokenizer.Tokenize(text);
    if (tokenizer.GetTokenCount() == 0)
        return text;

    // The blank follows the first piece only: "A;B;C" split at ";" becomes "A BC". A text with a
    // single piece gets the blank too, at its end.
    misc::vxstring joined = tokenizer.GetToken(0) + u" ";
    for (std::size_t token = 1; token < tokenizer.GetTokenCount(); ++token)
        joined += tokenizer.GetToken(token);
    return joined;
}

} // namespace

vxRovanComplexMove::vxRovanComplexMove(vxRovanCoreMove& move, const ProgrammeLink& programme) noexcept
    : m_coreMove(misc::Borrow(&move)), m_programme(programme)
{
}

vxRovanComplexMove vxRovanComplexMove::MakeCopy(const vxRovanCoreMove& move, const ProgrammeLink& programme)
{
    vxRovanComplexMove copy;
    copy.m_coreMove = misc::MakeAutoPointer<vxRovanCoreMove>(move);
    copy.m_programme = programme;
    copy.m_isCopy = true;
    // Must happen here: after unloading, GetTimes returns null and GetEndTime would throw. For the
    // same reason no copy can be made while the times are unknown.
    copy.m_absoluteTime = GetEndTime(move, programme->GetTimes());
    return copy;
}

vxRovanCoreMove& vxRovanComplexMove::GetCoreMove() const
{
    // A handle that shows no move has no programme to ask, and a copy doesn't depend on it.
    if (m_programme && !m_isCopy)
        CheckLoaded(m_programme);
    return *m_coreMove;
}

float vxRovanComplexMove::GetAbsoluteTime() const
{
    // The result is stored only if nothing throws, so a call made before the times are known can
    // be repeated later. A handle without a move stores 0. Once stored, the time is returned even
    // after unloading.
    if (!m_absoluteTime)
        m_absoluteTime = m_coreMove ? GetEndTime(GetCoreMove(), m_programme->GetTimes()) : 0;
    return *m_absoluteTime;
}

int vxRovanComplexMove::GetAdditionalInfo() const
{
    return static_cast<int>(GetCoreMove().GetAdditionalInfo());
}

void vxRovanComplexMove::SetAdditionalInfo(int info)
{
    GetCoreMove().SetAdditionalInfo(static_cast<std::uint32_t>(info));
}

std::uint16_t vxRovanComplexMove::GetAxisCount() const
{
    return GetCoreMove().GetAxisCount();
}

float vxRovanComplexMove::GetAxisValue(std::size_t index) const
{
    return GetCoreMove().GetAxisValue(index);
}

std::uint32_t vxRovanComplexMove::GetBlockNr() const
{
    return GetCoreMove().GetBlockNr();
}

std::uint32_t vxRovanComplexMove::GetNciNr() const
{
    return GetCoreMove().GetNciNr();
}

const misc::vxstring& vxRovanComplexMove::GetComment() const
{
    return GetCoreMove().GetComment();
}

const misc::vxstring& vxRovanComplexMove::GetMoveId() const
{
    return GetCoreMove().GetMoveId();
}

misc::vxstring vxRovanComplexMove::GetCommentWithoutSeparators(const misc::vxstring& separator, bool isWhole) const
{
    if (m_comment)
        return *m_comment;
    const vxRovanCoreMove& move = GetCoreMove();
    const misc::vxstring& text = move.GetComment().empty() ? move.GetMoveId() : move.GetComment();
    // An empty text isn't kept, so a later call looks at the move again.
    if (text.empty())
        return text;
    m_comment = misc::MakeAutoPointer<misc::vxstring>(JoinWithoutSeparators(text, separator, isWhole));
    return *m_comment;
}

const MoveAttributes& vxRovanComplexMove::GetExtendedAttributes() const
{
    return GetCoreMove().GetExtendedAttributes();
}

MoveAttributes::const_iterator vxRovanComplexMove::GetExtendedAttributesBegin() const
{
    return GetExtendedAttributes().begin();
}

MoveAttributes::const_iterator vxRovanComplexMove::GetExtendedAttributesEnd() const
{
    return GetExtendedAttributes().end();
}

float vxRovanComplexMove::GetFeedRate() const
{
    return GetCoreMove().GetFeedRate();
}

float vxRovanComplexMove::GetSpindleSpeed() const
{
    return GetCoreMove().GetSpindleSpeed();
}

float vxRovanComplexMove::GetTime() const
{
    return GetCoreMove().GetTime();
}

vxRovanComplexMove::Types vxRovanComplexMove::GetMoveType() const
{
    return GetCoreMove().GetMoveType();
}

bool vxRovanComplexMove::IsRapid() const
{
    return GetCoreMove().IsRapid();
}

bool vxRovanComplexMove::IsPhantom() const
{
    return GetCoreMove().IsPhantom();
}

bool vxRovanComplexMove::IsSubMove() const
{
    return GetCoreMove().IsSubMove();
}

vxRovanCoreMove::StreamLocations vxRovanComplexMove::GetReferenceStreamLocations() const
{
    vxRovanCoreMove::StreamLocations locations = GetCoreMove().GetReferenceStreamLocations();
    // A copy passes GetCoreMove even after unloading, but its locations are merely borrowed, so
    // they need a check of their own. Without locations there is nothing to protect, and the empty
    // pointer is returned.
    if (locations)
        CheckLoaded(m_programme); // which they belong to
    return locations;
}

} // namespace opCollection
