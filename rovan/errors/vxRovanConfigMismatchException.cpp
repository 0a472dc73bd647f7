/*
 * Describes a failed read or write of an element as a row of bits, in which coded ones are looked
 * up and literal ones stay as they are.
 */
#include <rovan/errors/vxRovanConfigMismatchException.h>

#include <misc/messages/codes.h>

namespace exceptions
{

// The suffix text stands after the name: element "X" with ValueSet ends in "X", that text, ": "
// and "VALUE_SET.".
vxRovanConfigMismatchException::vxRovanConfigMismatchException(const misc::vxstring& elementName, op operation)
    : vxRaisable(codes::ConfigurationMismatch, MessageBits{MakeBit(codes::ConfigurationMismatch),
                                                           {0, u"."},
                                                           MakeBit(codes::Element),
                                                           {0, u": "},
                                                           {0, elementName},
                                                           MakeBit(codes::OperationSuffix),
                                                           {0, u": "},
                                                           {0, operation == ValueGet ? u"VALUE_GET." : u"VALUE_SET."}}),
      m_elementName(elementName),
      m_operation(operation)
{
}

} // namespace exceptions
