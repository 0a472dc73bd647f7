#include <rovan/clif/vxCLIFMoveCommand.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>

vxCLIFMoveCommand::Id::Id(int blockNumber) : m_text(misc::ToString(blockNumber)) {}

vxCLIFMoveCommand::vxCLIFMoveCommand(const AxisValues& axisValues, const Id& id, const misc::vxstring& comment,
                                     bool isRapid, float feedRate, float time, float lead, bool isSubMove)
    : m_axisValues(axisValues),
      m_isRapid(isRapid),
      m_feedRate(feedRate),
      m_time(time),
      m_lead(lead),
      m_id(id.GetText()),
      m_comment(comment),
      m_isSubMove(isSubMove)
{
}

std::int32_t vxCLIFMoveCommand::GetBlkNumber() const noexcept
{
    try
    {
        return misc::FromString<std::int32_t>(m_id);
    }
    catch (const misc::vxException&)
    {
        return -1;
    }
}

void vxCLIFMoveCommand::SetBlkNumber(std::int32_t number)
{
    m_id = misc::ToString(number);
}

bool vxCLIFMoveCommand::operator==(const vxCLIFMoveCommand& other) const
{
    return m_axisValues == other.m_axisValues && m_isRapid == other.m_isRapid && m_feedRate == other.m_feedRate &&
           m_time == other.m_time && m_lead == other.m_lead && m_id == other.m_id && m_comment == other.m_comment &&
           m_isSubMove == other.m_isSubMove;
}
