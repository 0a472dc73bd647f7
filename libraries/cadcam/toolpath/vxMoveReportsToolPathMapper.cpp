/*
 * Finds reports by the pointer to the move, so a clone of a move has none of its own.
 */
#include <cadcam/toolpath/vxMoveReportsToolPathMapper.h>

#include <misc/core/vxException.h>

const vxMoveReport& vxMoveReportsToolPathMapper::GetMoveReport(const Move& move) const
{
    const auto found = m_reports.find(move);
    if (found == m_reports.end())
        throw misc::vxException(0,
                                u"vxMoveReportsToolPathMapper ->  No move report found for the given toolpath move.");
    // Refers into the map: good until Clear, and a later SetMoveReport for the same move shows
    // through it.
    return found->second;
}
