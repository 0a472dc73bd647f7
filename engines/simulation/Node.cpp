/*
 * Places the parts of a machine, which form a tree. A node stands at its carrier's ofChildren
 * times its own place, and its motion on top of that gives the ofChildren for what it carries.
 * Changes of place or motion reach the nodes below only through Place, and wires are stretched
 * after that, since they need both guides where they stand now.
 */
#include <engines/simulation/Node.h>

#include <cadcam/values/matrices.h>

#include <misc/numbers/angles.h>

namespace demsa
{
namespace
{

Matrix GetMotion(const vxAxisMotion& axis, NodeType type)
{
    if (type == NodeType::TranslationAxis)
        return Matrix::CreateTranslation(axis.value * axis.direction);
    const auto [sine, cosine] = misc::FastSinCos(axis.value * misc::RadiansPerDegree);
    Matrix turn = cadcam::RotationMatrixAroundAxis<float>(
        axis.direction, {.sine = static_cast<float>(sine), .cosine = static_cast<float>(cosine)});
    // Turning about the origin displaces the centre, and the translation brings it back. With the
    // centre at (10, 0, 0) and 180 degrees about z, it lands at (-10, 0, 0); adding (20, 0, 0)
    // returns it to where it was.
    Point turnedCentre = axis.centre;
    turnedCentre.Transform(turn);
    turn.SetTranslation(axis.centre - turnedCentre);
    return turn;
}

/// A wire leads from its guide to the other one.
Matrix GetPlaceOfWire(const Node& guide, const Node& other)
{
    Point end = other.global.GetTranslation();
    end.Transform(guide.ofChildren.GetInverse());
    // Guides at the same point give no direction, so the wire keeps its own.
    return end == Point() ? Matrix() : cadcam::RotationMatrixBetweenVectors<float>({0, 0, 1}, end);
}

} // namespace

Node::~Node()
{
    for (const auto& child : children)
        child->parent = nullptr; // somebody may still have a handle of it
}

void Node::Place()
{
    global = parent != nullptr ? Matrix::Multiply(parent->ofChildren, place) : place;
    ofChildren = Matrix::MultiplyAffine(global, motion);
    for (const auto& child : children)
        child->Place();
}

// Nothing moves yet: global and ofChildren stay as they were until Place is called here or further
// up.
void Node::SetAxisValue(float value)
{
    axis.value = value;
    motion = GetMotion(axis, type);
}

void Node::StandAt(const Matrix& wanted)
{
    if (wanted == global)
        return;
    // Solves global = parent's ofChildren * place for the place. When the wanted position is just
    // that of the carrier, the identity is exact, without the rounding of an inverse.
    if (parent == nullptr)
        place = wanted;
    else
        place = wanted == parent->ofChildren ? Matrix() : Matrix::Multiply(parent->ofChildren.GetInverse(), wanted);
    Place();
}

Mesh Node::GetShape() const
{
    if (tool)
        return tool->shown;
    return stock != nullptr ? stock->GetMesh() : mesh;
}

void StretchWires(Node& root)
{
    root.Visit(
        [](Node& node)
        {
            // Gives null also when the other guide no longer exists; the wire then stays as it is.
            const auto other = node.type == NodeType::WireTool && node.parent != nullptr
                                   ? node.parent->partner.lock()
                                   : std::shared_ptr<const Node>();
            if (other == nullptr)
                return;
            node.place = GetPlaceOfWire(*node.parent, *other);
            node.Place();
        });
}

} // namespace demsa
