#pragma once

#include <engines/collision/solids/vxCollGroup.h>

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/curves/vx3dGeometry.h>

namespace solid
{

/// Makes named collision solids and groups of them.
class vxCollSolidObjectFactory
{
public:
    using Object = misc::vxAutoPointer<collision::vxCollObject<double>>;
    using Matrix = cadcam::vxMatrix<double, 4, 4>;

    /// @throws misc::vxException as ConvertToSolid (converting.h)
    [[nodiscard]] Object CreateFrom3dGeometry(const cadcam::vx3dGeometry<double>& geometry,
                                              const misc::vxstring& name) const;
    [[nodiscard]] Object CreateFrom2dGeometry(const cadcam::vx2dGeometry<double>& geometry,
                                              const misc::vxstring& name) const;
    /// @param placement for a mesh; other objects say themselves where they are
    [[nodiscard]] Object CreateFromObject(const cadcam::vx3dObject<double>& object, const Matrix& placement,
                                          const misc::vxstring& name) const;
    [[nodiscard]] Object CreateFromObject(const cadcam::vx3dObject<double>& object, const misc::vxstring& name) const;

    /// @throws misc::vxException when a solid comes twice
    [[nodiscard]] Object CreateGroup(const std::vector<Object>& objects, const misc::vxstring& name) const;
    /// A solid for each object: "Vise [shape]", or "Vise [shape 1]" and so on.
    [[nodiscard]] Object
    CreateGroupFromObjects(const std::vector<misc::vxAutoPointer<cadcam::vx3dObject<double>>>& objects,
                           const misc::vxstring& name) const;

    /// All sums of a point of one solid and a point of the other, and the smallest convex body around both. Where their
    /// shapes sit within them doesn't count.
    /// @throws vxSolidAdaptersException for solids without a shape, turned otherwise than the other, or not convex
    [[nodiscard]] Object CreateMinkowskiSum(const Object& first, const Object& second) const;
    [[nodiscard]] Object CreateConvexHull(const Object& first, const Object& second) const;
};

} // namespace solid
