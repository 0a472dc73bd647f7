#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>
#include <rovan/operations/input/vxRovanOperationsSynchronizationData.h>

#include <misc/core/units.h>

/// A whole job as the host hands it in: operations, and what they have in common.
///
/// Copies share units, synchronisation data, the initial position and the commands. A programme that was moved from
/// keeps the first three and has empty lists.
class ROVAN_API vxRovanOperationsProgramme
{
public:
    using Operations = std::list<vxRovanCADCAMInputOperation>;
    using Units = misc::vxAutoPointer<measures::vxUnitsFactory::Units>;
    using SynchronizationData = misc::vxAutoPointer<vxRovanOperationsSynchronizationData>;
    /// The number of an operation, and how many of its moves are done.
    using InitialPosition = misc::vxAutoPointer<std::pair<std::int32_t, std::size_t>>;
    using Tools = vxRovanCADCAMInputOperation::Tools;
    using Transforms = vxRovanCADCAMInputOperation::Transforms;
    using Texts = vxRovanCADCAMInputOperation::Texts;

    explicit vxRovanOperationsProgramme(const Operations& operations) : m_operations(operations) {}

    [[nodiscard]] const Operations& GetOperations() const noexcept { return m_operations; }
    void SetOperations(const Operations& operations) { m_operations = operations; }

    /// Empty where the host hasn't said which.
    [[nodiscard]] Units GetUnits() const { return m_units; }
    void SetUnits(const Units& units) { m_units = units; }

    /// Empty when all operations run one after the other.
    [[nodiscard]] const SynchronizationData& GetSynchronizationData() const noexcept { return m_synchronizationData; }
    void SetSynchronizationData(const SynchronizationData& data) { m_synchronizationData = data; }

    /// Where the simulation starts; empty for the beginning.
    [[nodiscard]] const InitialPosition& GetInitialPosition() const noexcept { return m_initialPosition; }
    void SetInitialPosition(const InitialPosition& position) { m_initialPosition = position; }

    // For all operations.

    [[nodiscard]] const Tools& GetGlobalTools() const noexcept { return m_globalTools; }
    void SetGlobalTools(const Tools& tools) { m_globalTools = tools; }
    [[nodiscard]] const Transforms& GetGlobalTransforms() const noexcept { return m_globalTransforms; }
    void SetGlobalTransforms(const Transforms& transforms) { m_globalTransforms = transforms; }
    /// Carried out before the first operation.
    [[nodiscard]] const vxCLIFCommands& GetInitializationBlock() const noexcept { return m_initializationBlock; }
    void SetInitializationBlock(const vxCLIFCommands& commands) { m_initializationBlock = commands; }
    [[nodiscard]] const Texts& GetWarningMessages() const noexcept { return m_warningMessages; }
    void SetWarningMessages(const Texts& messages) { m_warningMessages = messages; }

    /// The initialisation block and the warnings don't count.
    bool operator==(const vxRovanOperationsProgramme& other) const;

private:
    misc::Given<Operations> m_operations;
    misc::Kept<Units> m_units;
    misc::Kept<SynchronizationData> m_synchronizationData;
    misc::Kept<InitialPosition> m_initialPosition;
    misc::Given<Tools> m_globalTools;
    misc::Given<Transforms> m_globalTransforms;
    misc::Given<vxCLIFCommands> m_initializationBlock;
    misc::Given<Texts> m_warningMessages;
};
