#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <engines/simulation/vxEngine.h>

namespace rovan
{

/// Has the simulation engine know the machine that is simulated. Each object has a node there, which stands and looks
/// as the object did when the engine was last told.
///
/// It hears of objects that come and go. All else is told in one go whenever somebody wants to know something of the
/// engine, so nobody need speak of moves, tools, shapes and names.
class vxDemsaPlugin final : public vxMachineKinematicsProcessorPlugin
{
public:
    using Node = std::shared_ptr<const demsa::vxMachineItemNode>;

    /// To be added to the processor, whose objects it knows from now on.
    /// @param withComponentDetails reports each part of a tool by itself
    vxDemsaPlugin(const vxMachineKinematicsProcessor& processor, bool withComponentDetails);

    /// Tells the engine where the machine stands now.
    void Synchronize();

    /// Null for what isn't in the machine.
    [[nodiscard]] Node GetNode(const mkdKinematicObject& object) const;

    /// What touches where the machine stands now; see demsa::vxEngine.
    [[nodiscard]] demsa::vxCollisionReport CheckCollisions(const std::vector<demsa::vxEngine::NamePair>& pairs,
                                                           double tolerance);

    [[nodiscard]] bool HearsOfEachObject() const override { return false; }
    void OnObjectAdded(mkdKinematicObject* object, mkdKinematicObject* parent) override;
    void OnObjectRemoved(mkdKinematicObject* object) override;
    void OnClear() override;

private:
    struct Mirrored
    {
        const mkdKinematicObject* object;
        const mkdCoordinateTransform* carrier; ///< null for what stands on the ground
        demsa::vxEngine::Node node;
    };

    [[nodiscard]] const Mirrored* Find(const mkdKinematicObject* object) const;

    demsa::vxEngine m_engine;
    std::vector<Mirrored> m_objects;
    measures::vxMeasurable::Units m_units = measures::vxUnitsFactory::Metric; ///< of the shapes that the engine has
};

} // namespace rovan
