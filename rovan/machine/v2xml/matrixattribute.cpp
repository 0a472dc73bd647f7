#include <rovan/machine/v2xml/matrixattribute.h>

#include <rovan/machine/v2xml/attributes.h>
#include <rovan/messages/vxRovanResource.h>

#include <cadcam/values/matrices.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Matrix = mkdKinematicObject::Matrix;

constexpr char Attribute[] = "initialvalue";
constexpr std::size_t ElementCount = 16;

/// @param use what happens to the identity
void Warn(const misc::vxstring& objectName, const char16_t* use)
{
    Messages::DisplayWarning(u"Coordinate transformation matrix contains more than rotations and/or translations (" +
                             objectName + u"). Identity matrix will be " + use +
                             u" instead. Rotations need six decimals, such as 0.707107.");
}

} // namespace

Matrix ReadMatrix(const TiXmlElement& element, const misc::vxstring& objectName, float version)
{
    if (GetPieces(element, Attribute).size() == ElementCount)
    {
        std::array<float, ElementCount> elements{};
        std::ranges::copy(GetNumbers<float>(element, Attribute), elements.begin());
        if (const Matrix matrix(elements); cadcam::IsRigidMotion(matrix))
            return matrix;
    }
    if (version > 1.0F)
        Warn(objectName, u"used");
    return {};
}

void WriteMatrix(TiXmlElement& element, const misc::vxstring& objectName, const Matrix& matrix)
{
    const bool isRigid = cadcam::IsRigidMotion(matrix);
    if (!isRigid)
        Warn(objectName, u"saved");
    const Matrix saved = isRigid ? matrix : Matrix();
    SetNumbers(element, Attribute, std::span<const float>(saved.GetData(), ElementCount));
}

} // namespace rovan
