#pragma once

#include <misc/core/codes.h>
#include <misc/core/vxException.h>

/// A numbered error of the base library, which has the text for the number.
class ROVAN_API vxmiscException : public misc::vxRaisable<vxmiscException>
{
public:
    explicit vxmiscException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};
