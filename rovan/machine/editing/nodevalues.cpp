/*
 * Checks what records hold and turns it into what the objects of the model take: validators for
 * axes, groups for collision checks, file names and changes of an appearance. The two Require
 * functions either throw or return without having changed anything, so they can run ahead of an
 * edit. No state is shared; every function works from its arguments alone.
 */
#include <rovan/machine/editing/nodevalues.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/editing/nodecolors.h>

#include <cadcam/values/matrices.h>

#include <misc/core/codes.h>
#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/core/vxmiscException.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <cmath>
#include <span>

namespace rovan
{
namespace
{

double ReadValue(const misc::vxstring& text)
{
    const auto value = misc::FromString<double>(text);
    // Infinity and NaN fit into a double but are no positions where an axis could stop, so they
    // are refused like text that is no number.
    if (!std::isfinite(value))
        throw vxmiscException(misc::codes::NoNumberInText);
    return value;
}

} // namespace

void RequireRigidMotion(const misc::vxstring& name, const vxRovanMDefNode::Matrix& matrix)
{
    constexpr std::size_t ElementCount = 16;
    const std::span elements(matrix.GetData(), ElementCount);
    const bool isFinite = std::ranges::all_of(elements, [](float element) { return std::isfinite(element); });
    // Finiteness is tested first, so the check for a rigid motion never has to compare NaN or
    // infinite elements.
    if (!isFinite || !cadcam::IsRigidMotion(matrix))
        throw vxRovanMachDefSemanticException(codes::MatrixChangesShape, name);
}

void RequireAxisNumbers(const vxRovanMDefNode& node)
{
    const auto& [x, y, z] = node.AxisDirection;
    const auto& [centreX, centreY, centreZ] = node.RotationCenter;
    // The initial value is tested as a float. One like 1e39 lies beyond the float range of about
    // 3.4e38, becomes infinite and is refused.
    const bool areFinite = std::ranges::all_of(
        std::initializer_list<double>{x, y, z, centreX, centreY, centreZ, static_cast<float>(node.InitialValue)},
        [](double number) { return std::isfinite(number); });
    // Limits may be infinite, for an axis without an end; only NaN is refused.
    if (!areFinite || std::isnan(node.MinValue) || std::isnan(node.MaxValue))
        throw misc::vxException(0, u"What describes the axis " + node.Name + u" must be finite numbers.");
}

mkdAxis::Validator MakeValidator(const vxRovanMDefNode& node, double minimum, double maximum)
{
    constexpr double DefaultStep = 1; ///< as for machines that are read
    switch (node.DiscreteKind)
    {
    case 1:
        // A step of 0 counts as not given and becomes 1.
        return misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator<double>>(
            minimum, maximum, node.DiscreteStep == 0 ? DefaultStep : node.DiscreteStep);
    case 2:
    {
        misc::vxTokenizer pieces(u",", u"\"", true);
        pieces.Tokenize(node.DiscreteValues);
        std::list<double> values;
        // The text "0,45,90" gives three values. A single piece that can't be read throws, and
        // then there is no validator at all.
        std::ranges::transform(pieces, std::back_inserter(values), ReadValue);
        return misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(std::move(values));
    }
    default:
        // Unknown kinds end here as well and restrict nothing.
        return {};
    }
}

void ApplySurfaceChanges(mmedia::vxAppearance& appearance, const vxRovanMDefNode& node, const vxRovanMDefNode& current)
{
    // Values are compared in percent, as records hold them, so rounding between percent and share
    // can't pass for a change.
    if (node.Transparency != current.Transparency)
        appearance.SetTransparency(FromPercent(node.Transparency));
    if (node.Reflectivity != current.Reflectivity)
        appearance.SetReflectivity(FromPercent(node.Reflectivity));
    if (node.ReflectivityBitmapFileName != current.ReflectivityBitmapFileName)
        appearance.SetReflectivityBitmapFileName(GetReflectionFile(node));
}

vxCollisionGroup MakeCollisionGroup(const std::vector<misc::vxstring>& names)
{
    vxCollisionGroup group;
    for (const misc::vxstring& name : names)
        group.AddName(name);
    return group;
}

misc::vxFileName GetReflectionFile(const vxRovanMDefNode& node)
{
    return {node.ReflectivityBitmapFileName, false};
}

} // namespace rovan
