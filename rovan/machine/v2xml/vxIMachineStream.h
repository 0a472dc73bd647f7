#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/files/vxBinInputStream.h>
#include <misc/files/vxFileName.h>

#include <vector>

/// Where a machine definition and the files that it names come from. This class takes them from the disk; a host that
/// keeps them elsewhere overrides what it needs.
///
/// The definition lies in an xml file, whatever extension the path has that the stream is made for.
class ROVAN_API vxIMachineStream
{
public:
    using Units = measures::vxMeasurable::Units;
    using Mesh = cadcam::vxTMesh<float>;

    /// A file by its name. It need not exist.
    class ROVAN_API vxFileNameStream
    {
    public:
        vxFileNameStream(bool flag, misc::vxstring path) : m_path(std::move(path)), m_flag(flag) {}
        virtual ~vxFileNameStream() = default;

        /// The full path; empty when the host has named no file.
        [[nodiscard]] virtual misc::vxstring GetFileName() const { return m_path; }

        /// Nobody but the host reads it.
        [[nodiscard]] virtual bool GetFlag() const { return m_flag; }

    private:
        misc::vxstring m_path;
        bool m_flag;
    };
    using NamedFile = misc::vxAutoPointer<vxFileNameStream>;

    explicit vxIMachineStream(const misc::vxstring& path);
    virtual ~vxIMachineStream() = default;

    /// Name and extension of the definition, its name alone, and its folder with the last backslash. All files are
    /// looked for by what these answer.
    [[nodiscard]] virtual misc::vxstring GetFileName() { return m_path.GetFileName(); }
    [[nodiscard]] virtual misc::vxstring GetName() { return m_path.GetName(); }
    [[nodiscard]] virtual misc::vxstring GetFolder() { return m_path.GetFolder(); }

    [[nodiscard]] virtual bool DefinitionFileExists();
    [[nodiscard]] virtual NamedFile OpenDefinitionFile();

    /// Puts in its place where a file of the machine is to be looked for. Bare names and names below some folder lead
    /// to the folder of the definition, names that go up from there ("..\") stay as they are, and a full path counts
    /// only while the definition's folder has no such file.
    virtual void ResolveFileName(misc::vxFileName& name);

    /// Whoever keeps files elsewhere answers for them here, too: nobody asks for a mesh that isn't there.
    [[nodiscard]] virtual bool FileExists(misc::vxstring path);
    [[nodiscard]] virtual bool IsExistingFile(misc::vxstring path);

    /// Objects get no mesh from such a file. One that isn't on the disk, but exists for the host, isn't empty.
    [[nodiscard]] virtual bool IsMissingOrEmpty(misc::vxstring path);
    [[nodiscard]] virtual NamedFile OpenFile(const misc::vxFileName& name);

    /// The picture of the machine, a gif beside the definition.
    /// @returns whether it is there
    [[nodiscard]] virtual bool FindImageFile(misc::vxFileName& file);
    [[nodiscard]] virtual NamedFile OpenImageFile();
    [[nodiscard]] virtual NamedFile OpenBitmapFile(misc::vxstring name);

    /// Null unless it is a binary STL.
    /// @throws cadcam::vxSTLParserException InvalidSTLFormat for a binary one whose size is wrong, where sizes must be
    /// exact
    [[nodiscard]] virtual misc::vxAutoPointer<misc::vxBinInputStream> OpenBinarySTL(misc::vxstring path);

    /// Whether any bytes behind the last triangle of a binary STL are an error. Those that may be triangles always are.
    [[nodiscard]] virtual bool RequiresExactBinarySTLSize() { return false; }

    /// Whether meshes come from GetMesh, ready made, instead of from files.
    [[nodiscard]] virtual bool ProvidesMeshes() { return false; }
    [[nodiscard]] virtual misc::vxAutoPointer<Mesh> GetMesh(misc::vxstring path, Units units);

    /// Whether meshes may be read on several threads at a time. Only this class promises that by itself.
    [[nodiscard]] virtual bool AllowsParallelReading();

    /// Whether an axis may start outside its limits.
    [[nodiscard]] virtual bool AcceptsInitialValuesOutsideLimits() { return false; }

    /// The full paths of further files without which a host can't read its machines, such as a library of its own. They
    /// go along with a machine that is packed to be shown elsewhere.
    [[nodiscard]] virtual std::vector<misc::vxstring> GetAuxiliaryList() { return {}; }

private:
    /// A file beside the definition, or where its name leads to.
    [[nodiscard]] misc::vxFileName Locate(const misc::vxFileName& request, const misc::vxstring& extension);

    misc::vxFileName m_path;
};
