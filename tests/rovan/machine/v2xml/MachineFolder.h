#pragma once

#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <tests/support/Files.h>
#include <tests/support/Meshes.h>
#include <tests/support/STLFiles.h>
#include <tests/support/TemporaryFolder.h>

namespace tests
{

/// A folder with the file of a machine, and what belongs to it.
class MachineFolder
{
public:
    [[nodiscard]] misc::vxstring GetPath(const std::string& fileName = "machine.xml") const
    {
        return misc::vxFileName(GetSystemPath(fileName).string(), false).GetFullPath();
    }
    [[nodiscard]] std::filesystem::path GetSystemPath(const std::string& fileName) const
    {
        return m_folder.Path() / fileName;
    }

    /// @param elements what stands behind the data of the machine
    void Write(const std::string& elements, const std::string& machineData = R"(version="1.8" units="metric")") const
    {
        WriteBytes(GetSystemPath("machine.xml"),
                   "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
                   "<machine_definition>\n<machine_data " +
                       machineData + "/>\n" + elements + "\n</machine_definition>\n");
    }

    /// A mesh of one triangle.
    void WriteTriangle(const std::string& fileName, float size, std::string_view header = {}) const
    {
        const cadcam::STLFacet facet{{0, 0, 1}, {{{0, 0, 0}, {size, 0, 0}, {0, size, 0}}}};
        std::filesystem::create_directories(GetSystemPath(fileName).parent_path());
        WriteBytes(GetSystemPath(fileName), BinarySTL(header, {facet}));
    }

    using Options = rovan::vxV2XMLReader::Options;
    [[nodiscard]] misc::vxAutoPointer<rovan::vxRovanMachDef> Read(const Options& options = {}) const
    {
        vxIMachineStream stream(GetPath());
        return rovan::vxV2XMLReader(stream).Read(options);
    }

private:
    TemporaryFolder m_folder;
};

/// A geometry with all that it needs.
inline std::string Geometry(const std::string& name, const std::string& attributes)
{
    return "<geometry name=\"" + name + "\" clrr=\"1\" clrg=\"0.5\" clrb=\"0\" " + attributes + "/>\n";
}

} // namespace tests
