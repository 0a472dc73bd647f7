#pragma once

#include <cadcam/errors/codes.h>

#include <misc/core/vxException.h>

namespace misc
{

/// A file that a parser can't make sense of.
class ROVAN_API vxParserException : public vxRaisable<vxParserException>
{
public:
    /// @param keyword what was found, for code UnknownKeyword
    explicit vxParserException(std::uint32_t errorCode, const vxException* previous = nullptr,
                               const vxstring& keyword = {});
};

} // namespace misc
