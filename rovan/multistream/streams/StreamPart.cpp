/*
 * Puts the comments of the operations together, in the order of the parts.
 */
#include <rovan/multistream/streams/StreamPart.h>

misc::vxstring JoinComments(StreamParts parts)
{
    misc::vxstring joined;
    for (const StreamPart& part : parts)
    {
        if (!joined.empty())
            joined += u" + ";
        joined += part.operation->GetComment();
    }
    return joined;
}
