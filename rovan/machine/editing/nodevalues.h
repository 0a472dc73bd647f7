#pragma once

#include <rovan/machine/editing/vxRovanMDefNode.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/vxCollisionGroup.h>

#include <mmedia/values/vxAppearance.h>

/// What records say, as objects have it. What no machine can have is refused here, before anything changes.
namespace rovan
{

/// What such a matrix carries would have another shape than what is checked for collisions, and no file can hold it.
/// @throws vxRovanMachDefSemanticException 161 unless the matrix turns and moves only
void RequireRigidMotion(const misc::vxstring& name, const vxRovanMDefNode::Matrix& matrix);

/// @throws misc::vxException when the direction, the centre or the initial value is no finite number, or a limit none
void RequireAxisNumbers(const vxRovanMDefNode& node);

/// Null when the record allows all values between the limits.
/// @throws misc::vxmiscException 2579 for a listed value that is no number
[[nodiscard]] mkdAxis::Validator MakeValidator(const vxRovanMDefNode& node, double minimum, double maximum);

/// Gives the appearance what the record says otherwise than the current one. So how something is shown for a while
/// doesn't become a part of the machine, nor does anything change that records can't tell exactly.
/// @throws misc::vxRangeException<float> unless transparency and reflectivity lie in 0 to 100 percent
void ApplySurfaceChanges(mmedia::vxAppearance& appearance, const vxRovanMDefNode& node, const vxRovanMDefNode& current);

[[nodiscard]] vxCollisionGroup MakeCollisionGroup(const std::vector<misc::vxstring>& names);

[[nodiscard]] misc::vxFileName GetReflectionFile(const vxRovanMDefNode& node);

} // namespace rovan
