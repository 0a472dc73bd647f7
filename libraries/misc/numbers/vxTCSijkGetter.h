#pragma once

#include <misc/numbers/vxTijCoordSystem3d.h>
#include <misc/numbers/vxTijkCoordSystem3d.h>

namespace geoDef
{

/// Takes origin and axes out of any coordinate system; a plane's third axis is i x j.
template <class T>
struct ROVAN_API vxTCSijkGetter final : vxTCSGetter3dIntf<T>
{
    using Vector = mathdef::vxTVector3<T>;

    void Visit(const vxTijkCoordSystem3d<T>& system) override
    {
        origin = system.GetOrigin();
        i = system.GetI();
        j = system.GetJ();
        k = system.GetK();
    }
    void Visit(const vxTijCoordSystem3d<T>& system) override
    {
        origin = system.GetOrigin();
        i = system.GetI();
        j = system.GetJ();
        k = Cross(i, j);
    }

    Vector origin;
    Vector i;
    Vector j;
    Vector k;
};

} // namespace geoDef
