#pragma once

#include <rovan/presentation/TemporaryFolder.h>

#include <misc/core/vxstring.h>

#include <utility>
#include <vector>

class vxRovanPresentationParams;
class vxRovanShell;

/// What a presentation carries, under the names that its files have there, which may begin with folders and then hold
/// backslashes. Of several with one name the first counts.
class PresentationFiles
{
public:
    using List = std::vector<std::pair<misc::vxstring, misc::vxstring>>;

    /// That of the program that shows presentations.
    static constexpr char16_t ProgramName[] = u"vxRovanPresentation";

    [[nodiscard]] const List& GetList() const noexcept { return m_files; } ///< paths, with their names
    [[nodiscard]] bool Has(const misc::vxstring& name) const;

    /// Nothing for a file that isn't there.
    /// @throws misc::vxException for a name that leads to no file within the presentation, as below
    void Add(const misc::vxstring& path, const misc::vxstring& name);
    /// @returns the path at which the file is to be written; that of the file that has this name already, if one has
    [[nodiscard]] misc::vxstring AddNew(const misc::vxstring& name);

    /// @param folder where the program lies with its libraries; ends in a backslash
    /// @param includesRuntime also those of the compiler, which computers with OpenGL have
    /// @throws exceptions::vxRovanException CorruptGuiLibrary without a program
    void AddProgram(const misc::vxstring& folder, bool includesRuntime);

    /// The machine with all its files, and the job from its beginning. What scripts have made of its moves goes along,
    /// since they don't run there.
    /// @returns the name of the machine's definition
    misc::vxstring AddJob(const vxRovanShell& shell);

    void AddParams(const vxRovanPresentationParams& params);

private:
    TemporaryFolder m_folder;
    TemporaryFolder m_machineFolder; ///< apart, so that all in it is of the machine
    List m_files;
};

/// Writes the program that somebody can start who has nothing of ours. An old one stays until the new one is whole.
/// @throws misc::vxException
void WritePresentation(const PresentationFiles& files, const misc::vxstring& path);
