#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/curves/vx3dGeometry.h>
#include <cadcam/mesh/vxContainerMeshDefines.h>

#include <string>

/// Geometry as text, for debuggers, logs and failed tests. Numbers have all the digits that tell them from others; of
/// long lists only the beginning is shown. For float and double.
namespace cadcam
{

template <class T>
[[nodiscard]] std::string Describe(const vx2dGeometry<T>& curve);
template <class T>
[[nodiscard]] std::string Describe(const vx3dGeometry<T>& curve);
template <class T>
[[nodiscard]] std::string Describe(const vxContainerMeshDefines<T>& mesh);

} // namespace cadcam
