#pragma once

#include <misc/core/vxException.h>

/// A tool that can't be drawn. A number without a text of its own has that of an unknown error.
class ROVAN_API vxtoolapproximationException : public misc::vxRaisable<vxtoolapproximationException>
{
public:
    explicit vxtoolapproximationException(std::uint32_t errorCode, const misc::vxException* previous = nullptr);
};
