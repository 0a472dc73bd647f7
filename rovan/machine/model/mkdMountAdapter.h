#pragma once

#include <rovan/machine/model/mkdCoordinateTransform.h>

namespace rovan
{

/// The place where another machine part, such as a head from a magazine, can be mounted.
class ROVAN_API mkdMountAdapter final
    : public mkdKind<mkdMountAdapter, mkdObjectType::MountAdapter, mkdCoordinateTransform>
{
public:
    mkdMountAdapter(misc::vxstring name, Units units) : mkdKind(std::move(name), units) {}
};

} // namespace rovan
