/*
 * Describes bodies by how far they reach in a direction, and finds their bounding boxes from that.
 * The DT_New functions make shapes from such a function, and sums and hulls combine those of two
 * convex shapes. An object pairs the content of a shape with a matrix, and DT_GetBBox asks it for
 * the reach along both ways of each axis.
 */
#include <engines/collision/solids/shapes.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>

/// How far a body reaches in a direction tells all about it that boxes need, and sums and hulls follow from it at once.
class DT_Shape
{
public:
    /// The greatest Dot(direction, point) of all points, for directions of any length.
    using Reach = std::function<double(const DT_Point& direction)>;

    // Filled by position, so the order of the members matters. Make gives only the first, which
    // leaves a shape convex and not empty.
    struct Content
    {
        Reach getReach;
        bool isConvex = true;
        bool isEmpty = false;
    };

    explicit DT_Shape(Content given) : content(std::make_shared<const Content>(std::move(given))) {}

    // Shared with objects and joined shapes, which therefore outlast DT_DeleteShape.
    std::shared_ptr<const Content> content;
};

class DT_Object
{
public:
    std::shared_ptr<const DT_Shape::Content> content;
    std::array<double, 16> matrix = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}; ///< column by column
};

namespace
{

DT_ShapeHandle Make(DT_Shape::Reach getReach)
{
    return new DT_Shape({std::move(getReach)});
}

/// Of a disc about y.
double GetDiscReach(double radius, const DT_Point& direction) noexcept
{
    return radius * std::hypot(direction.x, direction.z);
}

template <class Combine>
DT_ShapeHandle Join(DT_ShapeHandle first, DT_ShapeHandle second, const Combine& combine)
{
    // Complex shapes are marked as not convex, so they can't be joined; the result is then null.
    if (first == nullptr || second == nullptr || !first->content->isConvex || !second->content->isConvex)
        return nullptr;
    return Make([a = first->content, b = second->content, combine](const DT_Point& direction)
                { return combine(a->getReach(direction), b->getReach(direction)); });
}

} // namespace

DT_ShapeHandle DT_NewBox(double x, double y, double z)
{
    return Make([=](const DT_Point& d) { return (x * std::abs(d.x) + y * std::abs(d.y) + z * std::abs(d.z)) / 2; });
}

DT_ShapeHandle DT_NewCylinder(double radius, double height)
{
    return Make([=](const DT_Point& d) { return GetDiscReach(radius, d) + height / 2 * std::abs(d.y); });
}

DT_ShapeHandle DT_NewCone(double radius, double height)
{
    // The greater of tip and base rim. Radius 3 and height 4 reach 2 up, 2 down and 3 sideways.
    return Make([=](const DT_Point& d)
                { return std::max(height / 2 * d.y, GetDiscReach(radius, d) - height / 2 * d.y); });
}

DT_ShapeHandle DT_NewSphere(double radius)
{
    return Make([=](const DT_Point& d) { return radius * GetLength(d); });
}

DT_ShapeHandle DT_NewPoint(const DT_Point& point)
{
    return Make([=](const DT_Point& d) { return Dot(d, point); });
}

DT_ShapeHandle DT_NewLineSegment(const DT_Point& start, const DT_Point& end)
{
    return Make([=](const DT_Point& d) { return std::max(Dot(d, start), Dot(d, end)); });
}

DT_ShapeHandle DT_NewComplexShape(std::vector<std::vector<DT_Point>> pieces)
{
    std::vector<DT_Point> corners;
    for (const std::vector<DT_Point>& piece : pieces)
        corners.insert(corners.end(), piece.begin(), piece.end());
    // Has to be asked before the corners are moved into the lambda.
    const bool isEmpty = corners.empty();
    return new DT_Shape({[corners = std::move(corners)](const DT_Point& d)
                         {
                             // Stays at minus infinity without corners, which is why DT_GetBBox
                             // looks at isEmpty first.
                             double reach = -HUGE_VAL;
                             for (const DT_Point& corner : corners)
                                 reach = std::max(reach, Dot(d, corner));
                             return reach;
                         },
                         false,
                         isEmpty});
}

DT_ShapeHandle DT_NewMinkowski(DT_ShapeHandle first, DT_ShapeHandle second)
{
    // The farthest point of a sum is the sum of the farthest points, so the reaches add up.
    return Join(first, second, [](double a, double b) { return a + b; });
}

DT_ShapeHandle DT_NewHull(DT_ShapeHandle first, DT_ShapeHandle second)
{
    return Join(first, second, [](double a, double b) { return std::max(a, b); });
}

void DT_DeleteShape(DT_ShapeHandle shape) noexcept
{
    delete shape;
}

DT_ObjectHandle DT_CreateObject(void*, DT_ShapeHandle shape)
{
    return new DT_Object{.content = shape == nullptr ? nullptr : shape->content};
}

void DT_DestroyObject(DT_ObjectHandle object) noexcept
{
    delete object;
}

void DT_SetMatrixd(DT_ObjectHandle object, const double* matrix) noexcept
{
    std::copy_n(matrix, object->matrix.size(), object->matrix.begin());
}

void DT_GetBBox(DT_ObjectHandle object, DT_Point& first, DT_Point& second) noexcept
{
    const std::array<double, 16>& m = object->matrix;
    // Without a body, both corners stay at the position of the object.
    first = second = {m[12], m[13], m[14]};
    if (object->content == nullptr || object->content->isEmpty)
        return;
    // Takes a row of the matrix, which is the world axis seen from the body. Its length needn't be
    // 1, so scaling is covered.
    const auto getReach = [&](std::size_t axis, double sign)
    { return object->content->getReach({sign * m[axis], sign * m[axis + 4], sign * m[axis + 8]}); };
    // The reach towards -x is the negated least x, hence the minus: a line from x = 1 to 3 reaches
    // -1 that way, and the box starts at 0 - (-1) = 1.
    first = first - DT_Point{getReach(0, -1), getReach(1, -1), getReach(2, -1)};
    second = second + DT_Point{getReach(0, 1), getReach(1, 1), getReach(2, 1)};
}
