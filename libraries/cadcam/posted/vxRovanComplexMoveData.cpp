/*
 * Keeps the rare parts of a move in a separately allocated block and the rest in the move itself.
 * Setting an empty comment, id or attribute list doesn't create the block, and the getters fall
 * back on shared empty values while it is missing. Clearing these values later empties the block's
 * fields but doesn't free it.
 */
#include <cadcam/posted/vxRovanComplexMoveData.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>

#include <platform/lasting.h>

#include <limits>

namespace opCollection
{

static_assert(sizeof(vxRovanComplexMoveData) == 48, "a programme has millions of moves");

const misc::vxstring& GetEmptyString() noexcept
{
    return platform::GetLasting<misc::vxstring>();
}

// A unique_ptr can't be copied, so the block is cloned. The new list points to the same
// attributes.
vxRovanComplexMoveData::vxRovanComplexMoveData(const vxRovanComplexMoveData& other)
    : m_extras(other.m_extras ? std::make_unique<Extras>(*other.m_extras) : nullptr),
      m_axisValues(other.m_axisValues),
      m_type(other.m_type),
      m_isRapid(other.m_isRapid),
      m_isPhantom(other.m_isPhantom),
      m_isSubMove(other.m_isSubMove),
      m_feedRate(other.m_feedRate),
      m_spindleSpeed(other.m_spindleSpeed),
      m_time(other.m_time)
{
}

vxRovanComplexMoveData& vxRovanComplexMoveData::operator=(const vxRovanComplexMoveData& other)
{
    // The temporary selects the move assignment, not this operator again. If copying throws, this
    // move is still unchanged.
    return *this = vxRovanComplexMoveData(other);
}

void vxRovanComplexMoveData::SetAxisCount(std::size_t count)
{
    if (count == 0)
        return;
    // Must come before the cast, which would turn 65,536 into 0.
    if (count > std::numeric_limits<std::uint16_t>::max())
        throw vxcadcamException(cadcam::codes::InvalidAxisCount);
    m_axisValues.Resize(static_cast<std::uint16_t>(count));
    std::fill_n(m_axisValues.GetData(), count, 0.0F);
}

void vxRovanComplexMoveData::SetMoveType(Types type)
{
    // 13 bits hold 0 to 8191, and 8191 is the marker. So 8190 still fits, while 8191, 9000 and -1
    // go to the block.
    const bool isRare = type < 0 || type >= RareType;
    if (isRare)
        MakeExtras().type = type;
    m_type = isRare ? RareType : static_cast<std::uint16_t>(type) & RareType;
}

void vxRovanComplexMoveData::SetComment(const misc::vxstring& comment)
{
    // With a block present, even an empty text must be written, or the old comment would stay.
    if (m_extras || !comment.empty())
        MakeExtras().comment = comment;
}

void vxRovanComplexMoveData::SetMoveId(const misc::vxstring& moveId)
{
    if (m_extras || !moveId.empty())
        MakeExtras().moveId = moveId;
}

void vxRovanComplexMoveData::SetAttributes(const MoveAttributes& attributes)
{
    if (m_extras || !attributes.empty())
        MakeExtras().attributes = attributes;
}

void vxRovanComplexMoveData::AddAttribute(const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute)
{
    MakeExtras().attributes.push_back(attribute);
}

bool vxRovanComplexMoveData::operator==(const vxRovanComplexMoveData& other) const
{
    if (this == &other)
        return true;
    const auto isEqual = [](const auto& one, const auto& another) { return *one == *another; };
    // Types are compared through the getter because 9000 and 9001 both have the marker in m_type.
    // A move with an emptied block equals one without a block.
    return GetComment() == other.GetComment() && GetMoveId() == other.GetMoveId() &&
           std::ranges::equal(GetExtendedAttributes(), other.GetExtendedAttributes(), isEqual) &&
           cadcam::AxisValuesEqual(m_axisValues, other.m_axisValues) && m_isRapid == other.m_isRapid &&
           m_isPhantom == other.m_isPhantom && m_feedRate == other.m_feedRate &&
           m_spindleSpeed == other.m_spindleSpeed && m_time == other.m_time && GetMoveType() == other.GetMoveType() &&
           m_isSubMove == other.m_isSubMove;
}

const MoveAttributes& vxRovanComplexMoveData::GetNoAttributes() noexcept
{
    return platform::GetLasting<MoveAttributes>();
}

void vxRovanComplexMoveData::ThrowIndexOutOfBounds()
{
    throw vxcadcamException(cadcam::codes::IndexOutOfBounds);
}

vxRovanComplexMoveData::Extras& vxRovanComplexMoveData::MakeExtras()
{
    if (!m_extras)
        m_extras = std::make_unique<Extras>();
    return *m_extras;
}

} // namespace opCollection
