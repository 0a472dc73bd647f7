#pragma once

#include <misc/core/vxException.h>

/// A numbered error of the files from which the machine for posting is built.
class ROVAN_API vxQuadrelException : public misc::vxRaisable<vxQuadrelException>
{
public:
    explicit vxQuadrelException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};
