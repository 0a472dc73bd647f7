#pragma once

#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/messages/vxIProgressHandlerBase.h>

#include <cadcam/stl/vxSTLColorInfo.h>

#include <limits>
#include <map>
#include <optional>
#include <vector>

namespace rovan
{

/// Reads the mesh files of one machine: each file once, and many at a time. Objects get their meshes at once and share
/// them where they name the same file; all are empty until ReadAll.
class MeshLoader
{
public:
    using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;
    using Units = vxIMachineStream::Units;

    struct File
    {
        misc::vxstring path;
        Mesh mesh;
        cadcam::vxSTLColorInfo colors;
    };

    MeshLoader(vxIMachineStream& stream, Units units) noexcept : m_stream(stream), m_units(units) {}

    /// The path itself, or where the stream finds such a file. Nothing when there is none.
    [[nodiscard]] std::optional<misc::vxstring> Find(const misc::vxstring& path) const;

    /// The same for a bare name, which is looked for in the machine's folder only.
    [[nodiscard]] std::optional<misc::vxstring> FindBesideMachine(const misc::vxstring& fileName) const;

    /// The file lives as long as this object.
    const File& Add(const misc::vxstring& path);

    [[nodiscard]] Mesh MakeEmptyMesh() const { return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(m_units); }

    /// @param progress may be null; it is called on this thread only
    /// @throws vxRovanMachDefSemanticException 183 with the path and the reason, or 184 for one that is no
    ///         misc::vxException. Of several files it is always the one that was added first.
    void ReadAll(vxIProgressHandlerBase* progress);

private:
    class ReadCommand;

    struct Entry
    {
        File file;
        misc::vxAutoPointer<misc::vxException> error;
        bool isKnownError = true;
    };

    vxIMachineStream& m_stream;
    Units m_units;
    std::map<misc::vxstring, Entry> m_entries;
    std::vector<Entry*> m_order; ///< in which they were added
};

} // namespace rovan
