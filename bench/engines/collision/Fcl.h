/*
 * Turns a mesh into an FCL tree of bounding volumes and a pose into an FCL transform, so that FCL
 * can be given the same bodies in the same places.
 */
#pragma once

#include <engines/collision/core/Pose.h>

#include <cadcam/mesh/vxTMesh.h>

#include <fcl/fcl.h>

#include <memory>

/// Our meshes and places, as FCL takes them.
using FclModel = fcl::BVHModel<fcl::OBBRSSd>;

inline std::unique_ptr<FclModel> MakeFclModel(const cadcam::vxTMesh<float>& mesh)
{
    std::vector<fcl::Vector3d> points;
    // The points keep their order, so the triangles' indices hold without change.
    for (const auto& point : mesh.GetPoints())
        points.emplace_back(point.x, point.y, point.z);
    std::vector<fcl::Triangle> triangles;
    for (const auto& triangle : mesh.GetTriangles())
        triangles.emplace_back(triangle.points[0], triangle.points[1], triangle.points[2]);
    auto model = std::make_unique<FclModel>();
    // FCL takes triangles between beginModel and endModel, and builds the tree in endModel.
    model->beginModel();
    model->addSubModel(points, triangles);
    model->endModel();
    return model;
}

inline fcl::Transform3d ToFcl(const collision::Pose& pose)
{
    // The loops write the rotation alone; the rest of the matrix comes from the identity.
    fcl::Transform3d transform = fcl::Transform3d::Identity();
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            transform(row, column) = pose.rotation(static_cast<std::size_t>(row), static_cast<std::size_t>(column));
    transform.translation() = fcl::Vector3d(pose.position.x, pose.position.y, pose.position.z);
    return transform;
}
