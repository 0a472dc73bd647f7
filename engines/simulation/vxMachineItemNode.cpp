#include <engines/simulation/vxMachineItemNode.h>

#include <cadcam/values/matrices.h>

namespace demsa
{
namespace
{

Matrix GetMotion(const vxMachineGeometryNode& /*geometry*/)
{
    return {};
}

Matrix GetMotion(const vxToolNode& /*tool*/)
{
    return {};
}

Matrix GetMotion(const vxTransformationNode& transformation)
{
    return transformation.matrix;
}

Matrix GetMotion(const vxTranslationAxisNode& axis)
{
    return Matrix::CreateTranslation(axis.value * axis.direction);
}

Matrix GetMotion(const vxRotationAxisNode& axis)
{
    Matrix turn = cadcam::RotationMatrixAroundAxis<float>(axis.direction, axis.value);
    Point turnedCentre = axis.centre;
    turnedCentre.Transform(turn);
    turn.SetTranslation(axis.centre - turnedCentre);
    return turn;
}

} // namespace

void vxMachineItemNode::UpdateGlobalMatrix()
{
    m_globalMatrix = m_carrier != nullptr ? Matrix::Multiply(m_carrier->m_matrixOfCarried, place) : place;
    m_matrixOfCarried =
        Matrix::Multiply(m_globalMatrix, std::visit([](const auto& of) { return GetMotion(of); }, kind));
}

} // namespace demsa
