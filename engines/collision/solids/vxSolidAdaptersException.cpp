/*
 * Picks a fixed text for an error code, so that the exception carries code, text and previous
 * exception from the start.
 */
#include <engines/collision/solids/vxSolidAdaptersException.h>

namespace
{

const char16_t* GetText(std::uint32_t errorCode)
{
    switch (errorCode)
    {
    case vxSolidAdaptersException::InvalidObject:
        return u"At least one of the objects is invalid.";
    case vxSolidAdaptersException::NotConvex:
        return u"At least one of the objects is not convex.";
    case vxSolidAdaptersException::Rotated:
        return u"At least one of the objects is rotated, and must not be.";
    // The constructor takes a plain number, so codes outside the enum can arrive here.
    default:
        return u"Unknown error.";
    }
}

} // namespace

vxSolidAdaptersException::vxSolidAdaptersException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, GetText(errorCode), previous)
{
}
