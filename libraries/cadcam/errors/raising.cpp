/*
 * Both functions throw with the number 0, so only the text tells such errors apart, as in "Offset:
 * no length".
 */
#include <cadcam/errors/raising.h>

#include <misc/core/vxException.h>

#include <string>

namespace cadcam
{

void ThrowNotImplemented()
{
    throw misc::vxException(0, u"Not implemented");
}

void ThrowAt(std::u16string_view operation, std::u16string_view message)
{
    throw misc::vxException(0, std::u16string(operation).append(u": ").append(message));
}

} // namespace cadcam
