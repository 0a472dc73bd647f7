#pragma once

#include <cadcam/stl/vxParserException.h>

namespace cadcam
{

/// An STL file that can't be read. Its number has a text of its own.
class ROVAN_API vxSTLParserException : public misc::vxRaisable<vxSTLParserException, misc::vxParserException>
{
public:
    explicit vxSTLParserException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};

} // namespace cadcam
