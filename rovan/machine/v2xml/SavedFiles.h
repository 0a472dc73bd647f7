#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <map>
#include <optional>
#include <set>

namespace rovan
{

/// The files that a machine's document names. They all go into its folder, since it names them without theirs.
///
/// A name belongs to the first content that is saved under it; others get "-1", "-2" and so on. Names that differ in
/// capitals only are the same.
class SavedFiles
{
public:
    /// @param folder with its last backslash
    explicit SavedFiles(misc::vxstring folder) : m_folder(std::move(folder)) {}

    /// A file that is in the folder already keeps its name, whatever else asks for it. To be called for all of them
    /// before the first Add.
    void Reserve(const misc::vxstring& path);

    /// Both return the name by which the document finds the file.
    [[nodiscard]] misc::vxstring AddCopy(const misc::vxstring& path);
    [[nodiscard]] misc::vxstring AddMesh(const mkdPolygonalGeometry& geometry);

    /// Files that hold just that already aren't touched. The user is warned of each file that can't be copied.
    /// @throws vxRovanMachDefException 62 for a mesh file that may not be written, before anything is
    /// @throws misc::vxException for a mesh that can't be written otherwise
    void Write() const;

private:
    using Mesh = mkdPolygonalGeometry::Mesh;
    using Colors = std::optional<cadcam::vxSTLColorInfo>;

    struct File
    {
        misc::vxstring name;
        misc::vxstring source; ///< of a copy
        Mesh mesh;             ///< null for a copy
        Colors colors;
    };

    [[nodiscard]] misc::vxstring Add(const misc::vxstring& path, File file);
    [[nodiscard]] bool IsInPlace(const misc::vxstring& path) const;
    [[nodiscard]] static bool AreSame(const File& left, const File& right);
    void WriteMesh(const File& file) const;
    void Copy(const File& file) const;

    misc::vxstring m_folder;
    std::set<misc::vxstring> m_reserved; ///< in small letters, as are the next
    std::map<misc::vxstring, File> m_files;
};

/// @throws vxRovanMachDefException 62 "Couldn't access file ... in WRITE mode"
[[noreturn]] void ThrowNotWritable(const misc::vxstring& path, const misc::vxException* reason = nullptr);

} // namespace rovan
