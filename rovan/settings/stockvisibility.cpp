/*
 * Keeps one choice of the user in the Windows registry, and opens the storage anew for each
 * access.
 */
#include <rovan/settings/stockvisibility.h>

#include <misc/messages/debugwarning.h>
#include <misc/settings/vxParamStorageException.h>
#include <misc/settings/vxWinRegParamStorage.h>

namespace rovan
{
namespace
{

constexpr char16_t EnableStock[] = u"enableStock";

misc::vxWinRegParamStorage OpenStorage()
{
    return {u"VX", u"vxRovApp", u"ObjVisibilityWithVerifierEnabled"};
}

} // namespace

bool IsStockShownAtStart()
{
    // A missing entry counts as 1, and any number but 0 means shown.
    return OpenStorage().ReadInt(EnableStock, 1) != 0;
}

void SetStockShownAtStart(bool isShown)
{
    // Only storage errors end here; other exceptions reach the caller.
    try
    {
        OpenStorage().WriteInt(EnableStock, isShown ? 1 : 0);
    }
    catch (const misc::vxParamStorageException& error)
    {
        misc::WriteDebugWarning(u"SetStockShownAtStart", error.GetMessage());
    }
}

} // namespace rovan
