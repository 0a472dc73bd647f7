#pragma once

#include <cadcam/curves/visitgeometry.h>

#include <concepts>
#include <memory>

namespace cadcam
{

/// A copy of the same kind that shares nothing with the curve, in a pointer of the caller's choice: CopyGeometry(curve)
/// or CopyGeometry<boost::shared_ptr>(curve).
template <template <class> class Pointer = misc::vxAutoPointer, class T>
[[nodiscard]] Pointer<vx2dGeometry<T>> CopyGeometry(const vx2dGeometry<T>& curve)
{
    return VisitGeometry(curve,
                         []<class Kind>(const Kind& known) -> Pointer<vx2dGeometry<T>>
                         {
                             if constexpr (std::same_as<Pointer<Kind>, misc::vxAutoPointer<Kind>>)
                                 return misc::MakeAutoPointer<Kind>(known);
                             else
                                 return std::make_unique<Kind>(known);
                         });
}

} // namespace cadcam
