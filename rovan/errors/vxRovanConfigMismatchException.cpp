#include <rovan/errors/vxRovanConfigMismatchException.h>

namespace exceptions
{

vxRovanConfigMismatchException::vxRovanConfigMismatchException(const misc::vxstring& elementName, op operation)
    : vxRaisable(83, MessageBits{MakeBit(83),
                                 {0, u"."},
                                 MakeBit(84),
                                 {0, u": "},
                                 {0, elementName},
                                 MakeBit(85),
                                 {0, u": "},
                                 {0, operation == ValueGet ? u"VALUE_GET." : u"VALUE_SET."}}),
      m_elementName(elementName),
      m_operation(operation)
{
}

} // namespace exceptions
