/*
 * Reads and writes the transformation of an object as sixteen numbers in one attribute. Both
 * directions let only rigid motions through and put the identity in place of anything else.
 * ReadMatrix takes its warning from FindMatrixFault, which callers can also use alone to get the
 * text without a message.
 */
#include <rovan/machine/v2xml/matrixattribute.h>

#include <rovan/machine/v2xml/attributes.h>
#include <rovan/messages/vxRovanResource.h>

#include <cadcam/values/matrices.h>

#include <algorithm>
#include <optional>

namespace rovan
{
namespace
{

using Matrix = mkdKinematicObject::Matrix;

constexpr char Attribute[] = "initialvalue";
constexpr std::size_t ElementCount = 16;

// At 45 degrees sine and cosine are both 0.707107, whose squares add up to about 1.0000006. With
// 0.7 the sum is only 0.98, which is no pure rotation.
constexpr char16_t NeedsDecimals[] = u"Rotations need six decimals, such as 0.707107.";
constexpr char16_t NeedsAllElements[] = u"It needs 16 numbers.";

/// @param use what happens to the identity
misc::vxstring DescribeFault(const misc::vxstring& objectName, const char16_t* use, const char16_t* advice)
{
    return u"Coordinate transformation matrix contains more than rotations and/or translations (" + objectName +
           u"). Identity matrix will be " + use + u" instead. " + advice;
}

bool HasAllElements(const TiXmlElement& element)
{
    return GetPieces(element, Attribute).size() == ElementCount;
}

std::optional<Matrix> FindRigidMatrix(const TiXmlElement& element)
{
    // The count is checked before the copy below, which would otherwise run past the sixteen
    // elements of the array.
    if (!HasAllElements(element))
        return {};
    std::array<float, ElementCount> elements{};
    std::ranges::copy(GetNumbers<float>(element, Attribute), elements.begin());
    const Matrix matrix(elements);
    return cadcam::IsRigidMotion(matrix) ? std::optional(matrix) : std::nullopt;
}

} // namespace

Matrix ReadMatrix(const TiXmlElement& element, const misc::vxstring& objectName, float version)
{
    if (const misc::vxstring fault = FindMatrixFault(element, objectName, version); !fault.empty())
        Messages::DisplayWarning(fault);
    // The version affects only the warning: a rigid matrix in an old file is still used.
    return FindRigidMatrix(element).value_or(Matrix());
}

misc::vxstring FindMatrixFault(const TiXmlElement& element, const misc::vxstring& objectName, float version)
{
    constexpr float LastVersionWithoutMatrices = 1;
    if (version <= LastVersionWithoutMatrices || FindRigidMatrix(element))
        return {};
    // Both faults share one text, and the advice tells them apart: a wrong count of numbers, or
    // sixteen that don't make a rigid motion.
    return DescribeFault(objectName, u"used", HasAllElements(element) ? NeedsDecimals : NeedsAllElements);
}

void WriteMatrix(TiXmlElement& element, const misc::vxstring& objectName, const Matrix& matrix)
{
    const bool isRigid = cadcam::IsRigidMotion(matrix);
    if (!isRigid)
        Messages::DisplayWarning(DescribeFault(objectName, u"saved", NeedsDecimals));
    // The object keeps its own matrix; only the file gets the identity.
    const Matrix saved = isRigid ? matrix : Matrix();
    SetNumbers(element, Attribute, std::span<const float>(saved.GetData(), ElementCount));
}

} // namespace rovan
