/*
 * Starts from an empty error and sets code and message afterwards, so a cause that isn't listed
 * keeps code 0 and shows only its detail.
 */
#include <rovan/errors/vxMachineSimulatorException.h>

#include <algorithm>
#include <iterator>

namespace rovan
{

vxMachineSimulatorException::vxMachineSimulatorException(Cause cause, const misc::vxstring& detail)
    : vxRaisable(0, MessageBits())
{
    MessageBits bits;
    if (constexpr Cause Known[] = {NoSuchElement, NoElementOfClass, XmlUtilities, XmlParser, DuplicateId};
        std::ranges::find(Known, cause) != std::end(Known))
    {
        SetErrorCode(cause);
        bits.push_back(MakeBit(cause));
    }
    if (!detail.empty())
        bits.insert(bits.end(), {{0, u" ("}, {0, detail}, {0, u")"}});
    // NoElementOfClass with the detail "X" gives four bits: the text of 11, " (", "X" and ")".
    SetMessageBits(bits);
}

} // namespace rovan
