#include <rovan/shell/collision/vxRovanShellCollisionControl.h>

#include <rovan/shell/core/notbuilt.h>

vxRovanShellCollisionControl::vxRovanShellCollisionControl(shell::Core& core, shell::View& view,
                                                           const vxRovanCollisionDetectionParameters& parameters,
                                                           bool detectsProximity,
                                                           const vxRovanProximityDetectionParameters& safetyDistances)
    : m_core(core),
      m_view(view),
      m_parameters(parameters),
      m_detectsProximity(detectsProximity),
      m_safetyDistances(safetyDistances)
{
}

vxRovanShellCollisionControl::~vxRovanShellCollisionControl() {}

const vxRovanCollisionDetectionParameters&
vxRovanShellCollisionControl::GetCollisionDetectionParameters() const noexcept
{
    return m_parameters;
}

void vxRovanShellCollisionControl::SetCollisionDetectionParameters(
    const vxRovanCollisionDetectionParameters& /*parameters*/)
{
    shell::ThrowNotBuilt();
}

bool vxRovanShellCollisionControl::IsProximityDetectionEnabled() const noexcept
{
    return m_detectsProximity;
}

void vxRovanShellCollisionControl::SetProximityDetectionEnabled(bool /*isEnabled*/)
{
    shell::ThrowNotBuilt();
}

const vxRovanProximityDetectionParameters& vxRovanShellCollisionControl::GetToolPartsSafetyDistances() const noexcept
{
    return m_safetyDistances;
}

void vxRovanShellCollisionControl::SetToolPartsSafetyDistances(const vxRovanProximityDetectionParameters& /*distances*/)
{
    shell::ThrowNotBuilt();
}

bool vxRovanShellCollisionControl::IsCollisionControlEnabled() const noexcept
{
    return false;
}

void vxRovanShellCollisionControl::SetCollisionControlEnabled(bool isEnabled, bool /*rechecks*/)
{
    if (isEnabled)
        shell::ThrowNotBuilt();
}

bool vxRovanShellCollisionControl::IsCollisionCheckingActive() const
{
    return false;
}

bool vxRovanShellCollisionControl::SetCollisionChecking(bool isOn, bool /*rechecks*/)
{
    return std::exchange(m_followsMoves, isOn);
}

void vxRovanShellCollisionControl::RecheckCollisions() {}

void vxRovanShellCollisionControl::OnObjectAdded(const Object& /*object*/, const Object* /*parent*/) {}

void vxRovanShellCollisionControl::OnObjectRemoved(const Object& /*object*/) {}

void vxRovanShellCollisionControl::OnTransformChanged(const Object& /*object*/, const Object::Matrix& /*before*/,
                                                      const Object::Matrix& /*now*/)
{
}

void vxRovanShellCollisionControl::RefreshObject(const misc::vxstring& /*name*/) {}

void vxRovanShellCollisionControl::EnableObject(const misc::vxstring& /*name*/, bool /*isEnabled*/) {}

void vxRovanShellCollisionControl::RenameObject(const misc::vxstring& /*oldName*/, const misc::vxstring& /*newName*/) {}

void vxRovanShellCollisionControl::AddMountingCollisionPairs(const Mountings& /*mountings*/) {}

void vxRovanShellCollisionControl::RemoveMountingCollisionPairs(const Mountings& /*mountings*/) {}

void vxRovanShellCollisionControl::ReportVerifierToolCollision(const opCollection::MovePlace& /*place*/,
                                                               const misc::vxstring& /*toolName*/,
                                                               const misc::vxstring& /*otherName*/,
                                                               double /*completion*/, std::uint32_t /*flags*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::RestoreHighlightedToolParts() {}

void vxRovanShellCollisionControl::TakeMachine(const vxRovanMachineDefinitionHolder::Definition& /*machine*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::ForgetMachine() {}

void vxRovanShellCollisionControl::TakeProgramme() {}

void vxRovanShellCollisionControl::OnOperationChanged() {}

void vxRovanShellCollisionControl::Forget() {}

void vxRovanShellCollisionControl::Rewind() {}
