#pragma once

#include <platform/export.h>

#include <cstdint>

namespace mmedia
{

/// What is seen behind the scene.
struct ROVAN_API vxOpenGLBackgroundImage
{
    enum bgType : std::int32_t
    {
        Color,
        Gradient,
        Image
    };
};

} // namespace mmedia
