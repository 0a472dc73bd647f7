#include <rovan/clif/vxCLIFKeepPartsCommand.h>

#include <cadcam/posted/linesequal.h>

vxCLIFKeepPartsCommand::vxCLIFKeepPartsCommand(const Points& points, const misc::vxstring& stockId, bool isPersistent)
    : m_points(points), m_isPersistent(isPersistent), m_stockId(stockId)
{
}

vxCLIFKeepPartsCommand::vxCLIFKeepPartsCommand(const Lines& lines, const misc::vxstring& stockId, bool isPersistent)
    : m_lines(lines), m_isPersistent(isPersistent), m_stockId(stockId)
{
}

bool vxCLIFKeepPartsCommand::operator==(const vxCLIFKeepPartsCommand& other) const
{
    return cadcam::AreLinesEqual(m_lines, other.m_lines) && m_points == other.m_points &&
           m_isPersistent == other.m_isPersistent && m_stockId == other.m_stockId;
}
