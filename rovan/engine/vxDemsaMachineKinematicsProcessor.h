#pragma once

#include <rovan/engine/vxDemsaKinematicTreeAdapter.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <engines/collision/vxRovCollisionCheckerNotificationHandler.h>

namespace rovan
{

/// Moves a machine both by itself and in the simulation engine, which cuts its stocks on the way.
///
/// One that is for the engine only moves nothing else in a step, and tells no plug-ins. It answers from the engine,
/// too. A simulation can't do with that: its picture, its stocks and its limits live on what plug-ins hear.
class vxDemsaMachineKinematicsProcessor final : public vxMachineKinematicsProcessor
{
public:
    vxDemsaMachineKinematicsProcessor(demsa::vxEngine& engine, bool isEngineOnly);

    [[nodiscard]] vxDemsaKinematicTreeAdapter& GetKinematicTreeAdapter() noexcept { return m_adapter; }
    [[nodiscard]] const vxDemsaKinematicTreeAdapter& GetKinematicTreeAdapter() const noexcept { return m_adapter; }

    /// Who hears what touches at the end of a step; null for nobody.
    void SetCollisionHandler(vxRovCollisionCheckerNotificationHandler* handler) noexcept { m_handler = handler; }
    /// What the engine has found, as the collision checker would tell it.
    void TellOfCollisions(const demsa::vxCollisionReport& report) const;

    void UpdateAxesValues(std::span<const misc::vxstring> axisNames, std::span<const float> values,
                          bool isSilent) override;
    void ApplyAllAxesValues(std::span<const misc::vxstring> axisNames, std::span<const float> values,
                            bool isSilent) override;
    void SetAxisValue(const misc::vxstring& axisName, double value, bool isSilent) override;
    void SetCoordinateTransformMatrix(const misc::vxstring& name, const Matrix& matrix) override;
    void SetCoordinateTransformMatrices(const std::map<misc::vxstring, Matrix>& matrices) override;

    [[nodiscard]] bool HasWireTool() const override;
    [[nodiscard]] misc::vxstring GetWireEDMToolIDForGivenHead(const misc::vxstring& headName) const override;
    [[nodiscard]] double GetAxisValue(const misc::vxstring& axisName) const override;
    [[nodiscard]] const Matrix& GetObjectTransform(const misc::vxstring& name) const override;
    /// The place of the first object as seen from the second, as the engine has them.
    [[nodiscard]] Matrix GetEngineRelativeTransform(const misc::vxstring& name,
                                                    const misc::vxstring& referenceName) const;

private:
    void EnsureNotCalledIfDemsaOnly(const char16_t* function) const;
    void MoveEngine(std::span<const misc::vxstring> axisNames, std::span<const float> values);

    demsa::vxEngine& m_engine;
    vxDemsaKinematicTreeAdapter m_adapter;
    const bool m_isEngineOnly;
    bool m_isInStep = false;
    std::uint64_t m_changeCount = 0; ///< of axis values
    vxRovCollisionCheckerNotificationHandler* m_handler = nullptr;
};

} // namespace rovan
