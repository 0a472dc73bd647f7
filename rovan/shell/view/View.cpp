#include <rovan/shell/view/View.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void View::AddObjectGraphics(const Object& /*object*/)
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::UpdateObjectGraphics(const Object& /*object*/)
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::RemoveObjectGraphics(const Object& /*object*/)
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::MoveObject(const Object& /*object*/, const Matrix& /*transform*/)
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::RebuildMachineGraphics()
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

ObjectGroupVisualState View::GetObjectGroupVisualState(ObjectGroupType /*group*/) const
{
    ThrowNotBuilt();
}

void View::SetObjectGroupVisualState(ObjectGroupType /*group*/, ObjectGroupVisualState /*state*/, bool /*storesOnly*/)
{
    ThrowNotBuilt();
}

ObjectGroupVisualState View::GetStoredVisualState(ObjectGroupType /*group*/) const
{
    ThrowNotBuilt();
}

bool View::SetAutomaticRendering(bool /*isOn*/, bool /*keepsWaiting*/, bool /*isForced*/)
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
    return false;
}

bool View::GetAutomaticRendering() const
{
    return m_graph == nullptr || m_graph->IsImmediateUpdate();
}

void View::FlushGraphUpdates(bool isForced)
{
    if (m_graph != nullptr)
        m_graph->FlushPendingObjectUpdates(isForced);
}

void View::SetMachineMatrix(const Matrix& matrix)
{
    if (m_graph != nullptr)
        m_graph->SetSceneTransform(matrix);
}

void View::ReapplyFocus(bool /*resetsNames*/)
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::ShowWorkCoordinatePoint(bool shows)
{
    m_showsWorkCoordinatePoints = shows;
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::UpdateWorkCoordinatePointTransforms()
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::AdoptMachine()
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::ForgetMachine()
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

void View::Forget()
{
    m_moveList.InvalidateColumns();
}

void View::Rewind()
{
    if (m_graph != nullptr)
        ThrowNotBuilt();
}

bool View::HasValidTimes() const
{
    return m_core.programme->hasValidTimes;
}

std::optional<double> View::GetMachineAxisValue(const misc::vxstring& /*name*/) const
{
    ThrowNotBuilt();
}

} // namespace shell
