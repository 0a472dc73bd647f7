#pragma once

#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint3d.h>

#include <vector>

/// Simple bodies, and objects that place them. A shape stands centred in its own frame, with the axis of round ones
/// along y and the tip of a cone upwards; sizes are full extents. Handles are null for what could not be made.

class DT_Shape;
class DT_Object;
using DT_ShapeHandle = DT_Shape*;
using DT_ObjectHandle = DT_Object*;
using DT_Point = cadcam::vxTPoint3d<double>;

[[nodiscard]] DT_ShapeHandle DT_NewBox(double x, double y, double z);
[[nodiscard]] DT_ShapeHandle DT_NewCylinder(double radius, double height);
[[nodiscard]] DT_ShapeHandle DT_NewCone(double radius, double height);
[[nodiscard]] DT_ShapeHandle DT_NewSphere(double radius);
[[nodiscard]] DT_ShapeHandle DT_NewPoint(const DT_Point& point);
[[nodiscard]] DT_ShapeHandle DT_NewLineSegment(const DT_Point& start, const DT_Point& end);

/// Any number of convex pieces, each given by its corners. It isn't convex as a whole.
[[nodiscard]] DT_ShapeHandle DT_NewComplexShape(std::vector<std::vector<DT_Point>> pieces);

/// All sums of a point of one and a point of the other; null unless both are convex.
[[nodiscard]] DT_ShapeHandle DT_NewMinkowski(DT_ShapeHandle first, DT_ShapeHandle second);
/// The smallest convex body around both; null unless both are convex.
[[nodiscard]] DT_ShapeHandle DT_NewHull(DT_ShapeHandle first, DT_ShapeHandle second);

/// Objects and combined shapes that use it keep what they need of it.
void DT_DeleteShape(DT_ShapeHandle shape) noexcept;

[[nodiscard]] DT_ObjectHandle DT_CreateObject(void* client, DT_ShapeHandle shape);
void DT_DestroyObject(DT_ObjectHandle object) noexcept;

/// @param matrix 16 numbers, column by column
void DT_SetMatrixd(DT_ObjectHandle object, const double* matrix) noexcept;

/// Two opposite corners. Without anything in it, the box is a point where the object stands.
void DT_GetBBox(DT_ObjectHandle object, DT_Point& first, DT_Point& second) noexcept;
