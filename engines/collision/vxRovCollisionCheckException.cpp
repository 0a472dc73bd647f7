/*
 * Builds the messages of errors met while checking collisions: the general exception takes the
 * text it is given, the other puts a sentence picked by the id before the name of the object.
 */
#include <engines/collision/vxRovCollisionCheckException.h>

namespace
{

const char16_t* GetText(vxRovCollisionCheckException::errorIDD id)
{
    if (id == vxRovCollisionCheckException::MissingBody)
        return u"This object has no body that could collide: ";
    // Every id but MissingBody ends here.
    return u"This object can't be checked for collisions: ";
}

} // namespace

vxRovCollisionCheckException::vxRovCollisionCheckException(errorIDD id, const misc::vxstring& message,
                                                           const misc::vxException* inner)
    : vxRaisable(id, message, inner)
{
}

vxCollisionCheckFormatException::vxCollisionCheckFormatException(errorIDD id, const misc::vxstring& object,
                                                                 const misc::vxException* inner)
    : vxRaisable(id, GetText(id) + object, inner)
{
}
