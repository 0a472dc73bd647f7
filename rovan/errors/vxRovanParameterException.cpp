/*
 * Turns a cause into the number of its text and reads that text from the locale that the caller
 * passes.
 */
#include <rovan/errors/vxRovanParameterException.h>

#include <rovan/messages/errortext.h>

namespace exceptions
{
namespace
{

std::uint32_t GetCode(vxRovanParameterException::cause cause)
{
    switch (cause)
    {
    case vxRovanParameterException::NegativeTargetTolerance:
        return 134;
    case vxRovanParameterException::NegativeSTLTolerance:
        return 135;
    case vxRovanParameterException::UnknownSimulationMetrics:
        return 156;
    // Such a cause, 0 for example, leaves the code 0 and the message empty, and the locale isn't
    // asked.
    default:
        return 0;
    }
}

} // namespace

vxRovanParameterException::vxRovanParameterException(cause why, interact::vxLocaleIntf& locale)
    : vxRaisable(0, GetCode(why) == 0 ? misc::vxstring() : rovan::GetErrorText(locale, GetCode(why))), m_cause(why)
{
    SetErrorCode(GetCode(why)); // not before: the application's locale would replace the text
}

} // namespace exceptions
