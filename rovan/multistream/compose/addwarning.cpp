/*
 * Appends a message with its insert unless the same finished text is there, so one message number
 * can appear again with another insert.
 */
#include <rovan/multistream/compose/addwarning.h>

#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/FillInserts.h>

#include <algorithm>

void AddWarningOnce(const misc::vxstring& insert, std::uint32_t number, vxRovanCADCAMInputOperation::Texts& warnings)
{
    const misc::vxstring text = misc::FillInserts(rovan::Messages::GetMsg(u"vxRovan", number), {insert});
    if (std::ranges::find(warnings, text) == warnings.end())
        warnings.push_back(text);
}
