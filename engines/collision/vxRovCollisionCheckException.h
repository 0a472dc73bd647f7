#pragma once

#include <misc/core/vxException.h>

/// What went wrong when collisions were checked.
class ROVAN_API vxRovCollisionCheckException : public misc::vxRaisable<vxRovCollisionCheckException>
{
public:
    enum errorIDD : std::uint32_t
    {
        MissingBody = 190,    ///< an object that should have a body in the checker of the stock has none
        CantCheckObject = 191 ///< an object isn't there, or stands where nothing can stand
    };

    vxRovCollisionCheckException(errorIDD id, const misc::vxstring& message, const misc::vxException* inner = nullptr);
};

/// Names the object that the error is about.
class ROVAN_API vxCollisionCheckFormatException final
    : public misc::vxRaisable<vxCollisionCheckFormatException, vxRovCollisionCheckException>
{
public:
    vxCollisionCheckFormatException(errorIDD id, const misc::vxstring& object,
                                    const misc::vxException* inner = nullptr);
};
