/*
 * Turns geometry into named collision solids, puts them into groups, and makes one solid out of
 * two. The methods that start from geometry leave the shape to ConvertToSolid and add the name.
 * Sum and hull both run through Combine and differ only in the function they pass to it; Combine
 * checks the pair first and reads the two solids without changing them.
 */
#include <engines/collision/solids/vxCollSolidObjectFactory.h>

#include <engines/collision/solids/converting.h>
#include <engines/collision/solids/vxSolidAdaptersException.h>

#include <cmath>

namespace solid
{
namespace
{

using Object = vxCollSolidObjectFactory::Object;
using Matrix = vxCollSolidObjectFactory::Matrix;

Object Name(const SolidPointer& made, const misc::vxstring& name)
{
    made->SetName(name);
    return made;
}

// Compares the nine numbers of the upper left part one by one and leaves the translation out, so
// solids may stand apart. A turn of 0.001 radians about one axis changes a sine by about 0.001,
// far over the tolerance, and counts as different.
bool AreTurnedAlike(const Matrix& a, const Matrix& b) noexcept
{
    constexpr double Tolerance = 1e-6;
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            if (!(std::abs(a(row, column) - b(row, column)) <= Tolerance)) // also for what is no number
                return false;
    return true;
}

Object Combine(const Object& first, const Object& second,
               DT_ShapeHandle (*combineShapes)(DT_ShapeHandle first, DT_ShapeHandle second))
{
    const auto a = misc::DynamicPointerCast<vxCollSolidObject>(first);
    const auto b = misc::DynamicPointerCast<vxCollSolidObject>(second);
    const DT_ShapeHandle firstShape = a->GetShape()->GetHandle();
    const DT_ShapeHandle secondShape = b->GetShape()->GetHandle();
    if (firstShape == nullptr || secondShape == nullptr)
        throw vxSolidAdaptersException(vxSolidAdaptersException::InvalidObject);
    // The shapes are combined in their own frames and the result gets one turn for both, so that
    // turn has to be the same.
    if (!AreTurnedAlike(a->GetTransform(), b->GetTransform()))
        throw vxSolidAdaptersException(vxSolidAdaptersException::Rotated);
    const DT_ShapeHandle shape = combineShapes(firstShape, secondShape);
    if (shape == nullptr)
        throw vxSolidAdaptersException(vxSolidAdaptersException::NotConvex);

    const auto combined = misc::MakeAutoPointer<vxCollSolidComplexObject>();
    combined->SetShape(shape, DT_CreateObject(combined.Get(), shape));
    // Holds on to both source shapes, which therefore stay even if a and b go first.
    combined->SetComponentShapes({a->GetShape(), b->GetShape()});
    Matrix transform = a->GetTransform();
    // For a sum of points with a common turn R, R*p + s and R*q + t add up to R*(p + q) + (s + t).
    // Places (10, 0, 0) and (0, 5, 0) give (10, 5, 0).
    transform.SetTranslation(transform.GetTranslation() + b->GetTransform().GetTranslation());
    combined->SetTransform(transform);
    combined->SetTag(a->GetTag() + b->GetTag());
    combined->SetName(a->GetName() + u" + " + b->GetName());
    return combined;
}

} // namespace

Object vxCollSolidObjectFactory::CreateFrom3dGeometry(const cadcam::vx3dGeometry<double>& geometry,
                                                      const misc::vxstring& name) const
{
    return Name(ConvertToSolid(geometry, {}), name);
}

Object vxCollSolidObjectFactory::CreateFrom2dGeometry(const cadcam::vx2dGeometry<double>& geometry,
                                                      const misc::vxstring& name) const
{
    return Name(ConvertToSolid(geometry), name);
}

Object vxCollSolidObjectFactory::CreateFromObject(const cadcam::vx3dObject<double>& object, const Matrix& placement,
                                                  const misc::vxstring& name) const
{
    return Name(ConvertToSolid(object, placement), name);
}

Object vxCollSolidObjectFactory::CreateFromObject(const cadcam::vx3dObject<double>& object,
                                                  const misc::vxstring& name) const
{
    return CreateFromObject(object, {}, name);
}

Object vxCollSolidObjectFactory::CreateGroup(const std::vector<Object>& objects, const misc::vxstring& name) const
{
    const auto group = misc::MakeAutoPointer<collision::vxCollGroup<double>>();
    group->SetName(name);
    // The group shares the objects with the caller. When AddObject throws, the unfinished group is
    // dropped and the objects stay as they were.
    for (const Object& object : objects)
        group->AddObject(object);
    return group;
}

Object vxCollSolidObjectFactory::CreateGroupFromObjects(
    const std::vector<misc::vxAutoPointer<cadcam::vx3dObject<double>>>& objects, const misc::vxstring& name) const
{
    std::vector<Object> solids;
    for (std::size_t i = 0; i < objects.size(); ++i)
    {
        // The blank belongs to the number, so a lone object gets neither.
        const misc::vxstring number = objects.size() == 1 ? "" : " " + std::to_string(i + 1);
        solids.push_back(CreateFromObject(*objects[i], name + u" [shape" + number + u"]"));
    }
    return CreateGroup(solids, name);
}

Object vxCollSolidObjectFactory::CreateMinkowskiSum(const Object& first, const Object& second) const
{
    return Combine(first, second, DT_NewMinkowski);
}

Object vxCollSolidObjectFactory::CreateConvexHull(const Object& first, const Object& second) const
{
    return Combine(first, second, DT_NewHull);
}

} // namespace solid
