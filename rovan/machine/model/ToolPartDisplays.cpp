/*
 * Lays a job's look over a part's own one, which is kept aside until it is shown again.
 */
#include <rovan/machine/model/ToolPartDisplays.h>

namespace rovan
{

void ToolPartDisplays::Display::ShowForJob(const Appearance& appearance)
{
    if (!own)
        own = GetInitial();
    Set(appearance);
    SetInitial(appearance);
}

void ToolPartDisplays::Display::ShowOwn()
{
    if (!own)
        return;
    Set(*own);
    SetInitial(*own);
    own.reset();
}

} // namespace rovan
