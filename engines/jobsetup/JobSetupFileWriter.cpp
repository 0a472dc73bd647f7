/*
 * Writes a job set-up as a zip archive: the manifest first, then the files it names. Listing walks
 * from the stations over plugs and sockets to the parts, builds the nested manifest entries and
 * registers a file for each shape and tool on the way. A registered file is a path with a function
 * that makes the content later, while the archive is written. So List() has to run before the
 * files are written, and the job set-up must stay unchanged until then.
 */
#include <engines/jobsetup/JobSetupFileWriter.h>

#include <engines/jobsetup/describetool.h>
#include <engines/jobsetup/keys.h>
#include <engines/jobsetup/manifest.h>
#include <engines/jobsetup/toolfile.h>

#include <cadcam/stl/binarystl.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdOutputStream.h>
#include <misc/pack/ZipWriter.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>
#include <sstream>

namespace vxJobSetup
{
namespace
{

// Ends within a sentence: WriteToFile puts the unit and a colon behind it, then the summary, and
// after that the explanation.
constexpr char Title[] = "# What to mount on the machine before the job starts, and where. Lengths are in ";
constexpr char Explanation[] =
    "#\r\n"
    "# The same in full follows, also for programs. The files that are named there lie beside this\r\n"
    "# one; those that end in .stl show the parts. Each place is a matrix in the machine's\r\n"
    "# coordinates, with all axes at their initial values.\r\n\r\n";

/// Files in the archive that are still to be written.
class FileList
{
public:
    using Content = std::function<std::string()>;

    /// @param name may be taken, or one that file systems refuse
    /// @returns the path in the archive
    misc::vxstring Add(const misc::vxstring& folder, const misc::vxstring& name, const misc::vxstring& extension,
                       Content content)
    {
        constexpr std::u16string_view Refused = u"\\/:*?\"<>|";
        constexpr std::size_t MostCharacters = 60; // file systems take 255 bytes
        // Sixty UTF-16 units take at most 180 bytes in UTF-8, which leaves room for a number and
        // the extension.
        std::u16string plain(name.View().substr(0, MostCharacters));
        // Slashes are replaced as well, so a name can't open a folder of its own: "a/b:c" becomes
        // "a_b_c".
        std::ranges::replace_if(
            plain, [&](char16_t unit) { return unit < u' ' || Refused.find(unit) != Refused.npos; }, u'_');
        misc::vxstring path = folder + plain + extension;
        // The condition itself claims the path, and the loop ends with the first one that was
        // free. Three meshes called "Vice" get "shapes/Vice.stl", "shapes/Vice (2).stl" and
        // "shapes/Vice (3).stl", and "vice" would be the fourth. The extension belongs to the
        // comparison, so the shape and the definition of a tool can have the same name.
        for (int number = 2; !m_taken.insert(misc::ToLowerCopy(path)).second; ++number)
            path = folder + plain + u" (" + misc::ToString(number) + u")" + extension;
        m_files.emplace_back(path, std::move(content));
        return path;
    }

    // Contents are made here, one after the other, in the order in which the files were added.
    void Write(pack::ZipWriter& archive) const
    {
        for (const auto& [path, content] : m_files)
            archive.Add(path, content());
    }

private:
    std::vector<std::pair<misc::vxstring, Content>> m_files;
    std::set<misc::vxstring> m_taken; ///< in small letters, since some systems don't tell them apart
};

std::string MakeSTL(const cadcam::vxTMesh<float>& mesh, const std::array<std::uint8_t, 3>& colour)
{
    constexpr std::uint8_t Opaque = 255;
    const cadcam::vxSTLColorInfo colours{.hasColor = true, .color = {colour[0], colour[1], colour[2], Opaque}};
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    cadcam::WriteBinarySTL(stream, mesh, cadcam::MakeSTLHeader(colours));
    return bytes.str();
}

std::string MakeSTL(const Mesh& mesh, JobSetup::Units units)
{
    // Works on a copy, since the mesh belongs to the job set-up and has to keep its units. Binary
    // STL stores floats, so nothing more precise is needed.
    cadcam::vxTMesh<float> same(mesh.triangles->GetUnits());
    mesh.triangles->CopyInto(same);
    same.SetUnits(units);
    return MakeSTL(same, mesh.colour);
}

/// Along the axes of the part.
misc::vxstring DescribeSize(const Mesh& mesh, JobSetup::Units units)
{
    const auto& box = mesh.triangles->GetBoundingBox();
    // The mesh may have other units than the job set-up: 4 x 2 x 1 inches become "101.6 x 50.8 x
    // 25.4" in a metric one.
    const double scale = measures::GetScaleFactor(mesh.triangles->GetUnits(), units);
    return FormatLength(box.GetSizeX() * scale) + u" x " + FormatLength(box.GetSizeY() * scale) + u" x " +
           FormatLength(box.GetSizeZ() * scale);
}

/// Row by row, with commas between. People need no more than these digits, nor do programs.
misc::vxstring FormatPlace(const cadcam::vxMatrix<double, 4, 4>& place)
{
    constexpr unsigned short Decimals = 9;
    // Half of the last decimal. What is smaller would be rounded to zero anyway, and setting it to
    // 0 first keeps a tiny negative number, such as a rotation leaves behind, from being written
    // with a sign.
    constexpr double Nothing = 5e-10;
    misc::vxstring text;
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 4; ++column)
        {
            const double number = std::abs(place(row, column)) < Nothing ? 0 : place(row, column);
            // Nothing goes before the first number, a blank between columns, and a comma with a
            // blank before each later row. ParsePlace in the reader relies on the same twelve
            // numbers in this order.
            text += column > 0 ? u" " : row > 0 ? u", " : u"";
            text += misc::ToStringTrimmed(number, Decimals);
        }
    return text;
}

/// Lists what stands on the stations, each thing below that which holds it.
class Listing
{
public:
    explicit Listing(const JobSetup& jobSetup) : m_jobSetup(jobSetup)
    {
        const auto add = [this](const auto& parts, const char* key)
        {
            for (const auto& part : parts)
                m_parts.push_back({part.Get(), key});
        };
        add(jobSetup.GetStockAdapters(), keys::StockAdapter);
        add(jobSetup.GetStocks(), keys::Stock);
        add(jobSetup.GetToolAdapters(), keys::ToolAdapter);
        add(jobSetup.GetToolAssemblies(), keys::Tool);
        // The map points into m_parts, so it can be filled only after all parts are in there; a
        // later push_back could move them.
        for (const Part& each : m_parts)
            for (const MountedPart::Plug& plug : each.part->GetPlugs())
                m_owners.emplace(plug.Get(), &each);
    }

    // Meant for one call: m_listed keeps what has been mounted, so a second one would throw at the
    // first mounted part.
    [[nodiscard]] std::vector<ManifestEntry> List()
    {
        ManifestEntry top({}, {});
        top.Add(keys::Format, misc::ToString(keys::NewestFormat));
        top.Add(keys::Machine, m_jobSetup.machineDefinitionFile);
        top.Add(keys::NCFile, m_jobSetup.GetNCFile());
        const bool isMetric = m_jobSetup.GetUnits() == measures::vxUnitsFactory::Metric;
        top.Add(keys::Lengths, isMetric ? keys::Millimetres : keys::Inches);
        for (const auto& station : m_jobSetup.GetStockMountStations())
            AddStation(top.Add(keys::StockStation, station->name), *station);
        for (const auto& station : m_jobSetup.GetToolMountStations())
            AddStation(top.Add(keys::ToolStation, station->name), *station);
        // Has to come after all stations, since only then does m_listed tell which parts are left
        // over.
        for (const Part& part : m_parts) // what stands on no station
            if (!m_listed.contains(part.part))
                AddPart(top, part);
        return std::move(top.entries);
    }

    [[nodiscard]] const FileList& GetFiles() const noexcept { return m_files; }

private:
    struct Part
    {
        const MountedPart* part;
        const char* key;
    };

    void AddStation(ManifestEntry& entry, const MountStation& station)
    {
        entry.Add(keys::Title, station.title);
        if (station.operation != 0)
            entry.Add(keys::Operation, misc::ToString(station.operation));
        // Several trees may begin at the same station, one for each part that stands on it, so the
        // search doesn't stop at the first.
        for (const ConnectorTable::Tree& tree : m_jobSetup.GetConnectorTable()->GetTrees())
            if (tree->GetStation().Get() == &station)
                AddOwner(entry, tree->GetFirstPlug());
    }

    void AddOwner(ManifestEntry& entry, const MountedPart::Plug& plug)
    {
        // A plug that belongs to none of the parts in the job set-up adds no entry.
        const auto owner = m_owners.find(plug.Get());
        if (owner != m_owners.end())
            AddPart(entry, *owner->second);
    }

    void AddPart(ManifestEntry& parent, const Part& part)
    {
        // Besides finding a part that is mounted twice, this ends the recursion if parts hold each
        // other in a circle.
        if (!m_listed.insert(part.part).second)
            throw misc::vxException(0, u"The job set-up has mounted this in two places: " + part.part->name);
        // The reference stays good while the parent gets no further entries; everything below adds
        // to the new entry alone.
        ManifestEntry& entry = parent.Add(part.key, part.part->name);
        if (const auto* const adapter = dynamic_cast<const ToolAdapter*>(part.part))
            AddMesh(entry, keys::Shape, adapter->mesh);
        else if (const auto* const holding = dynamic_cast<const StockAdapter*>(part.part))
            for (const auto& fixture : holding->fixtures)
                AddMesh(entry, keys::Fixture, fixture);
        else if (const auto* const stock = dynamic_cast<const Stock*>(part.part))
        {
            AddMesh(entry, keys::FinishedPart, stock->partMesh);
            AddMesh(entry, keys::RawPart, stock->stockMesh);
            // The last entry is the raw part that AddMesh has just added. Without a mesh it adds
            // none, and the size would land at another entry.
            if (stock->stockMesh)
                entry.entries.back().Add(keys::Size, DescribeSize(*stock->stockMesh, m_jobSetup.GetUnits()));
        }
        else if (const auto* const tool = dynamic_cast<const ToolAssembly*>(part.part))
            AddTool(entry, *tool);
        // The plugs keep their order, because the reader mounts a part with the first one.
        for (const MountedPart::Plug& plug : part.part->GetPlugs())
            AddPlace(entry.Add(keys::Plug, plug->name), *plug);
        for (const MountedPart::Socket& socket : part.part->GetSockets())
            AddSocket(entry.Add(keys::Socket, socket->name), socket);
    }

    static void AddPlace(ManifestEntry& entry, const DockingFrame& frame)
    {
        if (!frame.transform.IsIdentity(0))
            entry.Add(keys::Place, FormatPlace(frame.transform));
    }

    void AddSocket(ManifestEntry& entry, const MountedPart::Socket& socket)
    {
        AddPlace(entry, *socket);
        // Connections are pairs of plug and socket, so whatever sits in this socket is found by
        // going through all trees. AddOwner then lists it below the socket, with its own sockets
        // in turn.
        for (const ConnectorTable::Tree& tree : m_jobSetup.GetConnectorTable()->GetTrees())
            for (const auto& [plug, holding] : tree->GetConnections())
                if (holding == socket)
                    AddOwner(entry, plug);
    }

    void AddMesh(ManifestEntry& parent, const char* key, const misc::vxAutoPointer<Mesh>& mesh)
    {
        // The entry keeps the name as it is, while the path may have been changed, hence an entry
        // for the file. The function holds the mesh by its pointer, as it runs long after this
        // method has returned.
        if (mesh)
            parent.Add(key, mesh->name)
                .Add(keys::File,
                     m_files.Add(u"shapes/",
                                 mesh->name,
                                 u".stl",
                                 [mesh, units = m_jobSetup.GetUnits()] { return MakeSTL(*mesh, units); }));
    }

    void AddTool(ManifestEntry& entry, const ToolAssembly& assembly)
    {
        if (assembly.number != 0)
            entry.Add(keys::Number, misc::ToString(assembly.number));
        if (!assembly.comment.empty())
            entry.Add(keys::Comment, assembly.comment);
        // For the files alone: a "Drill" with number 5 gets "tools/Drill T5.tool", while its entry
        // is still called "Drill".
        const misc::vxstring name =
            assembly.number != 0 ? assembly.name + u" T" + misc::ToString(assembly.number) : assembly.name;
        if (const ToolAssembly::Tool& tool = assembly.GetTool())
        {
            constexpr std::array<std::uint8_t, 3> Steel = {170, 175, 180};
            DescribeTool(entry, *tool, m_jobSetup.GetUnits());
            // Unlike other shapes this one is made at once, since an empty one must leave no entry
            // in the manifest.
            if (const auto shape = MakeShape(*tool, m_jobSetup.GetUnits()); shape.GetNumberOfTriangles() > 0)
                entry.Add(keys::Shape,
                          m_files.Add(u"tools/", name, u".stl", [shape, Steel] { return MakeSTL(shape, Steel); }));
        }
        // Refers to the assembly itself, which therefore has to live until the files are written.
        entry.Add(keys::File, m_files.Add(u"tools/", name, u".tool", [&assembly] { return WriteToolFile(assembly); }));
    }

    const JobSetup& m_jobSetup;
    std::vector<Part> m_parts;
    std::map<const DockingFramePlug*, const Part*> m_owners;
    std::set<const MountedPart*> m_listed;
    FileList m_files;
};

} // namespace

void JobSetupFileWriter::WriteToFile(const misc::vxstring& path) const
{
    Listing listing(*m_jobSetup);
    // Comes before the stream is opened, so a part in two places throws before anything is
    // written.
    const std::vector<ManifestEntry> entries = listing.List();
    const std::string unit = ManifestEntry({}, {}, entries).GetValue(keys::Lengths).ToAscii();
    const std::string manifest =
        Title + unit + ":\r\n#\r\n" + SummarizeManifest(entries) + Explanation + FormatManifest(entries);
    misc::vxReplacingOutputStream stream(path);
    pack::ZipWriter archive(stream);
    archive.Add(misc::vxstring(keys::ManifestFile), manifest);
    listing.GetFiles().Write(archive);
    // The directory of a zip archive stands at its end, so the archive has to be finished before
    // the stream is committed.
    archive.Finish();
    stream.Commit();
}

} // namespace vxJobSetup
