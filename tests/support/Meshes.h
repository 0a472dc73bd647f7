/*
 * Builds triangles, cubes and blocks for tests, each shape from the one before. LooseCube lists
 * the faces with separate points, Cube welds them, and Block stretches and moves the welded points
 * while it keeps the triangles.
 */
#pragma once

#include <cadcam/mesh/vxTMesh.h>

/// Small meshes.
namespace tests
{

template <class T>
cadcam::MeshTriangle<T> Triangle(std::uint32_t p0, std::uint32_t p1, std::uint32_t p2)
{
    // The normal stays zero, since the points themselves are not known here.
    return {.points = {p0, p1, p2}, .normal = {}};
}

/// The twelve triangles of a cube with sides of 1, each with points of its own.
template <class T>
cadcam::vxContainerMeshDefines<T> LooseCube(const cadcam::vxTPoint3d<T>& corner = {})
{
    cadcam::vxContainerMeshDefines<T> cube(cadcam::vxContainerMeshDefines<T>::DefaultPrecision);
    // Both triangles share the diagonal from start. They turn from right to up, so right × up has
    // to point out of the cube: for the first face, (0, 1, 0) × (1, 0, 0) = (0, 0, -1), which is
    // down.
    const auto addFace =
        [&](const cadcam::vxTPoint3d<T>& start, const cadcam::vxTPoint3d<T>& right, const cadcam::vxTPoint3d<T>& up)
    {
        cube.AddTriangle(corner + start, corner + start + right, corner + start + right + up);
        cube.AddTriangle(corner + start, corner + start + right + up, corner + start + up);
    };
    addFace({0, 0, 0}, {0, 1, 0}, {1, 0, 0});
    addFace({0, 0, 1}, {1, 0, 0}, {0, 1, 0});
    addFace({0, 0, 0}, {1, 0, 0}, {0, 0, 1});
    addFace({0, 1, 0}, {0, 0, 1}, {1, 0, 0});
    addFace({0, 0, 0}, {0, 0, 1}, {0, 1, 0});
    addFace({1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    return cube;
}

/// A cube whose triangles share its eight corners.
template <class T>
cadcam::vxTMesh<T> Cube(const cadcam::vxTPoint3d<T>& corner = {})
{
    cadcam::vxTMesh<T> cube(measures::vxMeasurable::Units::Metric);
    cube.SetWelded(LooseCube(corner));
    return cube;
}

/// @param corner the one with the smallest coordinates
inline misc::vxAutoPointer<cadcam::vxTMesh<float>> Block(const cadcam::vxTPoint3d<float>& size,
                                                         const cadcam::vxTPoint3d<float>& corner = {})
{
    // Starting at the origin lets the size scale without shifting: with size 2, 3, 4 and corner 1,
    // 0, 0, the point 1, 1, 1 goes to 3, 3, 4. Sizes should be positive, as a single negative one
    // would turn the faces inside out.
    const cadcam::vxTMesh<float> cube = Cube<float>();
    std::vector<cadcam::vxTPoint3d<float>> points = cube.GetPoints();
    for (auto& point : points)
        point = corner + cadcam::vxTPoint3d<float>{size.x * point.x, size.y * point.y, size.z * point.z};
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(std::move(points), cube.GetTriangles(), cube.GetUnits());
}

} // namespace tests
