/*
 * Collects the files of a presentation, each under the name it has once unpacked, and packs them
 * into one executable. The list pairs a source path with a name, and the first path given for a
 * name stays. AddProgram, AddJob and AddParams fill it, and WritePresentation reads the sources
 * later, so they must still exist then.
 */
#include <rovan/presentation/PresentationFiles.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/presentation/vxRovanPresentationParamsBinOutput.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxmiscException.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>
#include <misc/files/vxStdOutputStream.h>
#include <misc/messages/codes.h>
#include <misc/pack/ExtractorParameters.h>
#include <misc/pack/vxGUISEExe.h>

#include <platform/file.h>

#include <algorithm>

namespace
{

bool IsOfCompiler(std::u16string_view name)
{
    // The dot at the end keeps longer names apart: libstdc++.so.6 matches, libstdc++fs.so does
    // not.
    constexpr std::u16string_view Runtime[] = {u"libstdc++.", u"libgcc_s.", u"libgomp."};
    return std::ranges::any_of(Runtime, [name](std::u16string_view library) { return name.starts_with(library); });
}

/// Else nobody could unpack it, or it would take the place of another one.
void CheckName(const misc::vxstring& name)
{
    // The added separators let one search cover the start, middle and end of the name.
    // "fonts\a.ttf" passes, "..\a" turns into "\..\a\" and is refused, and an empty name leaves
    // two separators in a row and is refused, too.
    const std::u16string path = u'\\' + std::u16string(name.View()) + u'\\';
    constexpr const char16_t* NoFolders[] = {u"\\\\", u"\\.\\", u"\\..\\"};
    if (std::ranges::any_of(NoFolders, [&](const char16_t* part) { return path.find(part) != path.npos; }))
        throw misc::vxException(0, u"A presentation can't hold a file of this name: " + name);
}

} // namespace

bool PresentationFiles::Has(const misc::vxstring& name) const
{
    return std::ranges::find(m_files, name, &List::value_type::second) != m_files.end();
}

void PresentationFiles::Add(const misc::vxstring& path, const misc::vxstring& name)
{
    // A missing source or a name already taken is skipped without an error, so the order of calls
    // decides which of two files with one name is packed.
    if (!misc::FileExists(path) || Has(name))
        return;
    CheckName(name);
    m_files.emplace_back(path, name);
}

misc::vxstring PresentationFiles::AddNew(const misc::vxstring& name)
{
    // A known name gives back its path, so calling AddParams twice writes one file again instead
    // of listing a second.
    const auto known = std::ranges::find(m_files, name, &List::value_type::second);
    if (known != m_files.end())
        return known->first;
    CheckName(name);
    // The number of files listed so far names the new one, so with three in the list it is called
    // 3. Only the path is handed out here; the caller has to write the file.
    return m_files.emplace_back(m_folder.GetPath() + misc::ToString(m_files.size()), name).first;
}

void PresentationFiles::AddProgram(const misc::vxstring& folder, bool includesRuntime)
{
    // Add would skip a missing program silently, and the presentation would be packed without it.
    if (!misc::FileExists(folder + ProgramName))
        throw exceptions::vxRovanException(codes::CorruptGuiLibrary, u"Corrupt default GUI DLL");
    for (const platform::FolderEntry& entry : platform::ListFolder(folder))
        if (!entry.isFolder && (includesRuntime || !IsOfCompiler(entry.name)))
            Add(folder + entry.name, entry.name);
    // Fonts are optional, and their names keep the subfolder so that they are unpacked into it
    // again.
    const misc::vxstring fonts = u"fonts\\";
    if (misc::IsDirectory(folder + fonts))
        for (const platform::FolderEntry& entry : platform::ListFolder(folder + fonts))
            Add(folder + fonts + entry.name, fonts + entry.name);
}

misc::vxstring PresentationFiles::AddJob(const vxRovanShell& shell)
{
    misc::vxstring name = misc::vxFileName(shell.GetMachineDefinitionHolder().GetFileName(), false).GetName();
    name = (name.empty() ? misc::vxstring(u"machine") : name) + u".xml";
    shell.CopyMachineDefinition(m_machineFolder.GetPath() + name);
    // Lists the folder only after the copy, so that whatever CopyMachineDefinition has written
    // beside the definition is packed as well.
    for (const platform::FolderEntry& entry : platform::ListFolder(m_machineFolder.GetPath()))
        if (!entry.isFolder)
            Add(m_machineFolder.GetPath() + entry.name, entry.name);
    vxRovanSerializationServices::SaveSimulationObject(*shell.GetSimulationSnapshot(), AddNew(u"simulation.bin"));
    return name;
}

void PresentationFiles::AddParams(const vxRovanPresentationParams& params)
{
    misc::vxStdOutputStream stream(AddNew(misc::vxstring(ProgramName) + u".bin"));
    vxRovanPresentationParamsBinOutput(stream) << params;
    stream.Close();
}

void WritePresentation(const PresentationFiles& files, const misc::vxstring& path)
{
    using rovan::Messages;
    pack::vxGUISEExe program(path);
    for (const auto& [source, name] : files.GetList())
        program.AddFile(source, name);
    program.SetFlag(true);
    program.SetNumber(pack::ExtractorParameters::Presentation);
    program.SetText2(Messages::GetMsg(u"vxRovan", 18));
    program.SetText3(Messages::GetMsg(u"vxRovan", 19));
    program.SetText4(Messages::GetMsg(u"vxRovan", 20));
    program.SetText5(Messages::GetMsg(u"vxRovan", 21));
    program.SetText6(Messages::GetMsg(u"MessageBox", 1));
    program.SetText7(Messages::GetMsg(u"MessageBox", 2));
    program.SetText8(PresentationFiles::ProgramName);

    // The program is put together in a temporary folder, and the copy to the path starts only once
    // CreateStub has returned.
    const TemporaryFolder folder;
    const misc::vxstring made = folder.GetPath() + PresentationFiles::ProgramName;
    program.CreateStub(made, true, true);
    try
    {
        platform::CopyFile(made, path, false);
    }
    catch (const std::system_error& error)
    {
        const misc::vxException reason(0, error.code().message());
        // The messages are chained from the inside out: the system's reason, then the path as
        // shown to the user, then that it can't be written.
        const misc::vxException file(0, misc::GetShownPath(path), &reason);
        throw vxmiscException(misc::codes::CantWrite, &file);
    }
    platform::MakeExecutable(path); // an older file may not have been
}
