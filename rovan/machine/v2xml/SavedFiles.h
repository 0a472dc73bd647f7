#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/v2xml/documentfiles.h>

#include <misc/files/vxReplacingOutputStream.h>

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace rovan
{

/// Files that go with this object, unless they are to be kept.
class NewFiles
{
public:
    NewFiles() = default;
    NewFiles(const NewFiles&) = delete;
    NewFiles& operator=(const NewFiles&) = delete;
    ~NewFiles();

    void Add(const misc::vxstring& path) { m_paths.push_back(path); }
    void Keep() noexcept { m_paths.clear(); }

private:
    std::vector<misc::vxstring> m_paths;
};

/// The files that a machine's document names. They all go into its folder, since it names them without theirs.
///
/// No file that is there is ever changed while a document needs it: other content gets a name of its own, with "-1",
/// "-2" and so on. Where nobody else uses the old file, another document then gives the new one its name back. So
/// whatever document is there when the process ends is whole:
///
///     AddMesh, AddCopy   find the names for the new document
///     FindOldNames       finds those for the final one
///     Write              makes the files that aren't there yet
///                        now the new document takes the old one's place
///     TakeOldNames       lets the old names lead to the new files, too
///                        now the final document takes the new one's place
///     DeleteReplaced     deletes the names that only the new one used
///
/// Names that differ in capitals only are the same.
class SavedFiles
{
public:
    /// @param document its full path; there may be an older one
    explicit SavedFiles(const misc::vxFileName& document);

    /// Both return the name by which the document finds the file. The user is warned of one that isn't there.
    [[nodiscard]] misc::vxstring AddCopy(const misc::vxstring& path);
    /// @throws vxRovanMachDefException 62 for a file of the machine that may not be written
    [[nodiscard]] misc::vxstring AddMesh(const mkdPolygonalGeometry& geometry);

    /// New files get their names at the end, all at once, so that hardly anything is left of them if the process ends.
    /// @throws vxRovanMachDefException 62 when one can't be written
    void Write(NewFiles& created) const;

    using OldNames = std::map<misc::vxstring, misc::vxstring>; ///< by the new ones

    [[nodiscard]] OldNames FindOldNames() const;

    /// False when one can't be had.
    [[nodiscard]] bool TakeOldNames(const OldNames& oldNames) const;
    void DeleteReplaced(const OldNames& oldNames) const;

private:
    using Mesh = mkdPolygonalGeometry::Mesh;
    using Colors = std::optional<cadcam::vxSTLColorInfo>;
    using Stream = misc::vxReplacingOutputStream;

    struct File
    {
        misc::vxstring name;
        misc::vxstring source; ///< of a copy
        Mesh mesh;             ///< null for a copy
        Colors colors;
        bool isThere = false;
        misc::vxstring oldName = {}; ///< of the file whose content this one replaces
    };

    [[nodiscard]] misc::vxstring Add(const misc::vxstring& path, File file);

    /// Says who gets an old name, if several would.
    void AddHeir(const misc::vxstring& oldKey, const misc::vxstring& key, bool isFirst);
    [[nodiscard]] misc::vxstring GetPath(const misc::vxstring& name) const;
    [[nodiscard]] bool IsInPlace(const misc::vxstring& path) const;
    [[nodiscard]] static bool AreSame(const File& left, const File& right);

    /// All is on the disk, but has no name yet.
    [[nodiscard]] std::unique_ptr<Stream> PrepareMesh(const File& file) const;

    misc::vxFileName m_document;
    FileNames m_ownNames;                             ///< of the older document
    std::map<misc::vxstring, File> m_files;           ///< by their names in small letters, as are the next
    std::map<misc::vxstring, misc::vxstring> m_heirs; ///< by old names
};

/// @throws vxRovanMachDefException 62 "Couldn't access file ... in WRITE mode"
[[noreturn]] void ThrowNotWritable(const misc::vxstring& path, const misc::vxException* reason = nullptr);

/// The same for whatever the action raises.
template <class Action>
auto WritingTo(const misc::vxstring& path, Action action)
{
    try
    {
        return action();
    }
    catch (const misc::vxException& error)
    {
        ThrowNotWritable(path, &error);
    }
}

} // namespace rovan
