#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanSimulation.h>

#include <optional>

/// The machine of a simulation, and what the host wants of machines.
///
/// The simulation moves the objects of the definition itself. Operations mount others on it and change the shapes of
/// its parts, so there is a copy without all that.
class vxRovanMachineDefinitionHolder
{
public:
    using Definition = misc::vxAutoPointer<rovan::vxRovanMachDef>;
    using Units = measures::vxMeasurable::Units;

    struct Parts
    {
        vxRovanSimulation::NamedMeshes workpieces;
        vxRovanSimulation::NamedMeshes stocks;
        vxRovanSimulation::NamedMeshes fixtures;
    };

    vxRovanMachineDefinitionHolder();

    // The machine. Both definitions are null without one.

    /// The machine that is simulated, edited and saved.
    [[nodiscard]] const Definition& GetMachineDefinition() const noexcept { return m_definition; }
    /// The machine without the job, as it was when it was loaded, edited or saved last.
    [[nodiscard]] const Definition& GetSimulationCopy() const noexcept { return m_simulationCopy; }

    /// Takes another machine, or none, which has no file and comes without the copy.
    void SetMachineDefinition(const Definition& definition);
    void RenewSimulationCopy();

    /// Why collisions with this machine may go unnoticed, in the user's words.
    [[nodiscard]] const std::vector<misc::vxstring>& GetWarnings() const noexcept { return m_warnings; }
    /// @returns whether it is new
    bool AddWarning(const misc::vxstring& text);

    /// What hosts have brought last of each kind and the machine had no objects for.
    [[nodiscard]] const Parts& GetLeftOutParts() const noexcept { return m_leftOutParts; }
    [[nodiscard]] Parts& GetLeftOutParts() noexcept { return m_leftOutParts; }

    /// Where the machine was loaded from or saved to last; empty for a new one.
    [[nodiscard]] const misc::vxstring& GetFileName() const noexcept { return m_fileName; }
    void SetFileName(const misc::vxstring& path) { m_fileName = path; }

    /// What a new machine is called, in the user's language.
    [[nodiscard]] const misc::vxstring& GetDefaultMachineName() const noexcept { return m_defaultName; }

    /// While the host edits the machine, there is no simulation.
    [[nodiscard]] bool IsInEditMode() const noexcept { return m_isInEditMode; }
    void SetIsInEditMode(bool isInEditMode) noexcept { m_isInEditMode = isInEditMode; }

    [[nodiscard]] bool IsLoadedFromStream() const noexcept { return m_isLoadedFromStream; }
    void SetLoadedFromStream(bool isLoaded) noexcept { m_isLoadedFromStream = isLoaded; }

    // Units

    /// Those of the machine; without one those that the host wants, or else metric ones.
    [[nodiscard]] Units GetUnits() const noexcept;

    /// Those in which the machine is saved, whatever the units of the loaded programme: those with which the host has
    /// started or, if it named none, those in which the machine came.
    [[nodiscard]] Units GetOwnUnits() const noexcept { return m_startUpUnits.value_or(m_unitsOfFile); }

    /// Those in which the host wants to see machines; empty to leave them in their own. Each machine that is loaded
    /// starts in them, and a programme may change them until then.
    [[nodiscard]] const std::optional<Units>& GetDisplayUnits() const noexcept { return m_displayUnits; }
    void SetDisplayUnits(std::optional<Units> units) noexcept { m_displayUnits = m_startUpUnits = units; }
    void ChangeDisplayUnits(Units units) noexcept;
    void RestoreDisplayUnits() noexcept { m_displayUnits = m_startUpUnits; }

    // Options of loading

    [[nodiscard]] bool GetUseStlColor() const noexcept { return m_usesStlColor; }
    void SetUseStlColor(bool uses) noexcept { m_usesStlColor = uses; }
    [[nodiscard]] bool GetDisableMachineConfig() const noexcept { return m_disablesMachineConfig; }
    void SetDisableMachineConfig(bool disables) noexcept { m_disablesMachineConfig = disables; }
    /// Where the files of workpieces, stocks, fixtures and tail stocks lie; empty for the folder of the machine.
    [[nodiscard]] const misc::vxstring& GetMachineGeometriesFolderPath() const noexcept { return m_geometriesFolder; }
    void SetMachineGeometriesFolderPath(const misc::vxstring& path) { m_geometriesFolder = path; }

private:
    Definition m_definition;
    Definition m_simulationCopy;
    std::vector<misc::vxstring> m_warnings;
    Parts m_leftOutParts;
    misc::vxstring m_fileName;
    misc::vxstring m_defaultName;
    bool m_isInEditMode = false;
    bool m_isLoadedFromStream = false;

    Units m_unitsOfFile = measures::vxUnitsFactory::Metric;
    std::optional<Units> m_startUpUnits;
    std::optional<Units> m_displayUnits;

    bool m_usesStlColor = false;
    bool m_disablesMachineConfig = false;
    misc::vxstring m_geometriesFolder;
};
