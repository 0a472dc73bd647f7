#pragma once

#include <cadcam/errors/codes.h>

#include <misc/core/vxException.h>

/// A numbered error of the geometry, the tools and the toolpaths. A number without a text of its own reads
/// "cadcam error 2104."
class ROVAN_API vxcadcamException : public misc::vxRaisable<vxcadcamException>
{
public:
    explicit vxcadcamException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};
