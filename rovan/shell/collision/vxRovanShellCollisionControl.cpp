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
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::SetCollisionControlEnabled(bool /*isEnabled*/, bool /*rechecks*/)
{
    shell::ThrowNotBuilt();
}

bool vxRovanShellCollisionControl::IsCollisionCheckingActive() const
{
    shell::ThrowNotBuilt();
}

bool vxRovanShellCollisionControl::SetCollisionChecking(bool /*isOn*/, bool /*rechecks*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::RecheckCollisions()
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::OnObjectAdded(const Object& /*object*/, const Object* /*parent*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::OnObjectRemoved(const Object& /*object*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::OnTransformChanged(const Object& /*object*/, const Object::Matrix& /*before*/,
                                                      const Object::Matrix& /*now*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::RefreshObject(const misc::vxstring& /*name*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::EnableObject(const misc::vxstring& /*name*/, bool /*isEnabled*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::RenameObject(const misc::vxstring& /*oldName*/, const misc::vxstring& /*newName*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::AddMountingCollisionPairs(const Mountings& /*mountings*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::RemoveMountingCollisionPairs(const Mountings& /*mountings*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::ReportVerifierToolCollision(const opCollection::MovePlace& /*place*/,
                                                               const misc::vxstring& /*toolName*/,
                                                               const misc::vxstring& /*otherName*/,
                                                               double /*completion*/, std::uint32_t /*flags*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::RestoreHighlightedToolParts()
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::TakeMachine(const vxRovanMachineDefinitionHolder::Definition& /*machine*/)
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::ForgetMachine()
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::TakeProgramme()
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::OnOperationChanged()
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::Forget()
{
    shell::ThrowNotBuilt();
}

void vxRovanShellCollisionControl::Rewind()
{
    shell::ThrowNotBuilt();
}
