#pragma once

#include <rovan/clif/programme/vxCLIFOperation.h>
#include <rovan/clif/programme/vxCLIFOperationsSynchronizationData.h>

#include <misc/core/units.h>

/// A whole job as commands. It is a record for hosts: the simulation takes a vxRovanOperationsProgramme.
///
/// Copies share units, synchronisation data and the commands. A programme that was moved from keeps the first two and
/// has empty lists.
class ROVAN_API vxCLIFOperationsProgramme
{
public:
    using Operations = std::list<vxCLIFOperation>;
    using Units = misc::vxAutoPointer<measures::vxUnitsFactory::Units>;
    using SynchronizationData = misc::vxAutoPointer<vxCLIFOperationsSynchronizationData>;
    using Texts = std::vector<misc::vxstring>;

    explicit vxCLIFOperationsProgramme(const Operations& operations) : m_operations(operations) {}

    [[nodiscard]] const Operations& GetOperations() const noexcept { return m_operations; }
    void SetOperations(const Operations& operations) { m_operations = operations; }

    /// Empty where the host hasn't said which.
    [[nodiscard]] Units GetUnits() const { return m_units; }
    void SetUnits(const Units& units) { m_units = units; }

    /// Empty when all operations run one after the other.
    [[nodiscard]] const SynchronizationData& GetSynchronizationData() const noexcept { return m_synchronizationData; }
    void SetSynchronizationData(const SynchronizationData& data) { m_synchronizationData = data; }

    /// Carried out before the first operation.
    [[nodiscard]] const vxCLIFCommands& GetInitializationBlock() const noexcept { return m_initializationBlock; }
    void SetInitializationBlock(const vxCLIFCommands& commands) { m_initializationBlock = commands; }
    void AddToInitializationBlock(const misc::vxAutoPointer<vxCLIFCommand>& command)
    {
        m_initializationBlock.push_back(command);
    }

    [[nodiscard]] const Texts& GetWarningMessages() const noexcept { return m_warningMessages; }
    void SetWarningMessages(const Texts& messages) { m_warningMessages = messages; }
    [[nodiscard]] float GetCurrentCLVersion() const noexcept { return m_currentCLVersion; }
    void SetCurrentCLVersion(float version) noexcept { m_currentCLVersion = version; }

    /// The initialisation block, the warnings and the version don't count.
    bool operator==(const vxCLIFOperationsProgramme& other) const;

private:
    misc::Given<Operations> m_operations;
    misc::Kept<Units> m_units;
    misc::Kept<SynchronizationData> m_synchronizationData;
    misc::Given<vxCLIFCommands> m_initializationBlock;
    misc::Given<Texts> m_warningMessages;
    float m_currentCLVersion = 1;
};
