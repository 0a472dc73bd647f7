#pragma once

#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/messages/vxIProgressProcess.h>

class MachineLoading;

/// Loads a machine: into the simulation by Run, or for the caller alone by Load.
class vxRovanProcLoadMachineDefinition final : public vxIProgressProcess
{
public:
    /// Both must live as long as this object.
    /// @param loading null for a process that is only asked to Load
    explicit vxRovanProcLoadMachineDefinition(vxIMachineStream& stream, MachineLoading* loading = nullptr) noexcept
        : m_stream(stream), m_loading(loading)
    {
    }

    /// @throws what MachineLoading::LoadMachineDefinition does
    std::int32_t Run(vxIProgressDialogHandler* handler) override;

    /// Reads the machine. Without a simulation this may be done on any thread, and nothing is asked of the user.
    /// @param geometriesFolder see vxV2XMLReader::Options::meshFolder
    /// @param progress may be null
    /// @throws misc::vxException without a code and with the whole text, whatever is wrong with the files
    void Load(bool useStlColor, const misc::vxstring& geometriesFolder, vxIProgressDialogHandler* progress = nullptr);

    /// Null before Load has been done.
    [[nodiscard]] const misc::vxAutoPointer<rovan::vxRovanMachDef>& GetMachineDefinition() const noexcept
    {
        return m_definition;
    }
    /// See vxV2XMLReader::GetWarnings.
    [[nodiscard]] const std::vector<misc::vxstring>& GetWarnings() const noexcept { return m_warnings; }
    [[nodiscard]] bool IsLoaded() const noexcept { return !m_definition.IsNull(); }

    [[nodiscard]] vxIMachineStream& GetStream() const noexcept { return m_stream; }
    [[nodiscard]] vxIMachineStream::NamedFile GetFileNameStream() const { return m_stream.OpenDefinitionFile(); }

    /// That of Run; may be null.
    [[nodiscard]] vxIProgressDialogHandler* GetProgressHandler() const noexcept { return m_progress; }

private:
    void WarnOfStarts(const std::vector<misc::vxstring>& axes) const;

    vxIMachineStream& m_stream;
    MachineLoading* m_loading;
    vxIProgressDialogHandler* m_progress = nullptr;
    misc::vxAutoPointer<rovan::vxRovanMachDef> m_definition;
    std::vector<misc::vxstring> m_warnings;
};
