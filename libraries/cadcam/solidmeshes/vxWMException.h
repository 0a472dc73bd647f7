#pragma once

#include <cadcam/errors/codes.h>

#include <misc/core/vxException.h>

/// An error of the geometry that solids are made with. A number without a text of its own has an empty one.
class ROVAN_API vxWMException : public misc::vxRaisable<vxWMException>
{
public:
    explicit vxWMException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};
