#include <engines/simulation/vxEngine.h>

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

vxEngine::vxEngine(const Handler& handler, bool withComponentDetails)
    : m_checker(0, {}, false, true, 0, withComponentDetails, {})
{
    m_checker.RegisterNotificationHandler(handler, true);
}

void vxEngine::SetNodes(const std::vector<vxMachineItemNode>& nodes)
{
    m_parts.clear();
    for (const vxMachineItemNode& node : nodes)
    {
        const auto carrier = m_parts.find(node.parentName);
        Part part{.place = node.place, .placeOfCarried = {}, .kind = node.kind};
        if (carrier != m_parts.end())
            part.place = Matrix::Multiply(carrier->second.placeOfCarried, node.place);
        part.placeOfCarried =
            Matrix::Multiply(part.place, std::visit([](const auto& kind) { return GetMotion(kind); }, node.kind));
        m_parts.insert_or_assign(node.name, std::move(part));
    }
}

Matrix vxEngine::GetGlobalMatrix(const misc::vxstring& name) const
{
    const auto part = m_parts.find(name);
    return part != m_parts.end() ? part->second.place : Matrix();
}

void vxEngine::CheckCollisions(const std::vector<NamePair>& pairs, double tolerance)
{
    std::erase_if(m_checkedShapes,
                  [this](const auto& checked)
                  {
                      const bool isGone = !m_parts.contains(checked.first);
                      if (isGone)
                          m_checker.RemoveObject(checked.first);
                      return isGone;
                  });
    if (tolerance != m_checker.GetCollisionDetectionTolerance())
        m_checker.SetCollisionDetectionTolerance(tolerance, {});
    for (const auto& [name, shape] : m_checkedShapes)
        m_checker.RemoveCollisionPairsInvolvingGivenObject(name);
    for (const auto& [first, second] : pairs)
    {
        const auto firstPart = m_parts.find(first);
        const auto secondPart = m_parts.find(second);
        if (firstPart == m_parts.end() || secondPart == m_parts.end())
            continue;
        TakeShape(first, firstPart->second);
        TakeShape(second, secondPart->second);
        m_checker.AddCollisionPair(first, second);
    }
    m_checker.CheckCollision(false);
}

/// Only when it is another one, for it takes its time.
void vxEngine::TakeShape(const misc::vxstring& name, const Part& part)
{
    const auto take = [&](const auto& shape, const auto& add)
    {
        const auto known = m_checkedShapes.find(name);
        if (known != m_checkedShapes.end() && known->second == decltype(known->second)(shape))
            return;
        add();
        m_checkedShapes.insert_or_assign(name, shape);
    };
    if (const auto* const tool = std::get_if<vxToolNode>(&part.kind))
        take(*tool,
             [&]
             {
                 if (tool->partMeshes.empty())
                     m_checker.AddObject(name, tool->tool, tool->meshTolerance);
                 else
                     m_checker.AddObject(name, tool->partMeshes);
             });
    else
    {
        const auto* const geometry = std::get_if<vxMachineGeometryNode>(&part.kind);
        const vxMachineGeometryNode shape = geometry != nullptr ? *geometry : vxMachineGeometryNode();
        take(shape, [&] { m_checker.AddObject(name, shape.mesh); });
    }
    m_checker.ObjectChanged(name, part.place);
}

} // namespace demsa
