/*
 * Unpacks an archive, parses its manifest and builds the job set-up anew from the nested entries.
 * Read() checks the format and settles the units before Building walks the entries, since meshes
 * are made in those units. Nesting says what holds what: a part below a station starts a connector
 * tree there, and a part below a socket is connected to that socket. The connections gather in a
 * list that the whole recursion shares, until the station's tree takes them over.
 */
#include <engines/jobsetup/JobSetupFileReader.h>

#include <engines/jobsetup/keys.h>
#include <engines/jobsetup/manifest.h>
#include <engines/jobsetup/toolfile.h>

#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/core/numbertext.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/pack/ZipReader.h>

#include <platform/file.h>

#include <charconv>
#include <map>
#include <sstream>
#include <system_error>

namespace vxJobSetup
{
namespace
{

// Takes twelve numbers, row by row, and leaves the fourth row as the constructor made it. "1 0 0
// 5, 0 1 0 0, 0 0 1 0" puts 5 into place(0, 3).
cadcam::vxMatrix<double, 4, 4> ParsePlace(const misc::vxstring& value)
{
    const std::string text = value.ToAscii();
    const char* next = text.data();
    const char* const end = next + text.size();
    cadcam::vxMatrix<double, 4, 4> place;
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 4; ++column)
        {
            // from_chars skips no blanks by itself. Commas count as blanks here, so the end of a
            // row needs no case of its own.
            while (next != end && (*next == ' ' || *next == ','))
                ++next;
            // from_chars reads a decimal point whatever the locale. At the end of the text it
            // reports an error, so a place with fewer than twelve numbers ends in the exception,
            // too.
            const auto [after, error] = std::from_chars(next, end, place(row, column));
            if (error != std::errc())
                throw misc::vxException(0, u"The job set-up has a place that isn't one: " + value);
            next = after;
        }
    return place;
}

/// Builds the job set-up while it goes through the manifest.
class Building
{
public:
    // Keeps references, so both arguments have to outlive the object.
    Building(JobSetup& jobSetup, const pack::ZipReader& archive) : m_jobSetup(jobSetup), m_archive(archive) {}

    // What is neither kind of station goes to AddPart, which takes parts that stand on no station
    // and passes over plain values such as the format.
    void AddStations(const std::vector<ManifestEntry>& entries)
    {
        for (const ManifestEntry& entry : entries)
        {
            if (entry.key == keys::StockStation)
                AddStation<StockMountStation>(entry, &JobSetup::AddStockMountStation);
            else if (entry.key == keys::ToolStation)
                AddStation<ToolMountStation>(entry, &JobSetup::AddToolMountStation);
            else
                static_cast<void>(AddPart(entry));
        }
    }

private:
    template <class Station>
    void AddStation(const ManifestEntry& entry, void (JobSetup::*add)(const misc::vxAutoPointer<Station>&))
    {
        const auto station = misc::MakeAutoPointer<Station>(entry.value, entry.GetValue(keys::Title));
        // Without this entry the operation stays 0, which stands for being there from the start.
        if (const ManifestEntry* const operation = entry.Find(keys::Operation))
            station->operation = misc::FromString<std::uint32_t>(operation->value);
        (m_jobSetup.*add)(station);
        for (const ManifestEntry& each : entry.entries)
        {
            // Each part that stands directly on the station gets a tree of its own, so the
            // connections of the one before must not get into it.
            m_connections.clear();
            // Titles and operations are among these entries, too; they give null and so no tree,
            // as does a part without plugs.
            if (const MountedPart::Plug plug = AddPart(each))
            {
                // By now AddPart has gone through all that the part holds. The innermost
                // connections come first: for a stock on an adapter on another adapter, the pair
                // of the stock precedes that of the adapter below it.
                ConnectorTree& tree = *m_jobSetup.GetConnectorTable()->CreateNewTree(station, plug);
                for (const auto& [other, socket] : m_connections)
                    tree.AddConnection(other, socket);
            }
        }
    }

    /// @returns the plug with which it is mounted; null for what is no part
    MountedPart::Plug AddPart(const ManifestEntry& entry)
    {
        if (entry.key == keys::StockAdapter)
            return Add(entry, &JobSetup::AddStockAdapter);
        if (entry.key == keys::Stock)
            return Add(entry, &JobSetup::AddStock);
        if (entry.key == keys::ToolAdapter)
            return Add(entry, &JobSetup::AddToolAdapter);
        if (entry.key == keys::Tool)
            return Add(entry, &JobSetup::AddToolAssembly);
        return nullptr;
    }

    // Makes the part and goes on, through AddPart, to whatever its sockets hold. The overload of
    // Fill for the kind of part reads what other kinds don't have.
    template <class Part>
    MountedPart::Plug Add(const ManifestEntry& entry, void (JobSetup::*add)(const misc::vxAutoPointer<Part>&))
    {
        const auto part = misc::MakeAutoPointer<Part>(entry.value);
        Fill(*part, entry);
        (m_jobSetup.*add)(part);
        for (const ManifestEntry& each : entry.entries)
            if (each.key == keys::Plug)
                part->Add(AddFrame<DockingFramePlug>(each));
            else if (each.key == keys::Socket)
            {
                // The socket has to exist before the parts it holds are read, since their
                // connections refer to it.
                const auto socket = AddFrame<DockingFrameSocket>(each);
                part->Add(socket);
                for (const ManifestEntry& held : each.entries)
                    if (const MountedPart::Plug plug = AddPart(held))
                        m_connections.emplace_back(plug, socket);
            }
        // The first plug counts as the one with which the part is mounted, so the order of the
        // plugs in the manifest matters.
        return part->GetPlugs().empty() ? nullptr : part->GetPlugs().front();
    }

    template <class Frame>
    misc::vxAutoPointer<Frame> AddFrame(const ManifestEntry& entry)
    {
        const auto frame = misc::MakeAutoPointer<Frame>(entry.value);
        // The writer leaves out the place of an identity; the frame then keeps the transform with
        // which it was made.
        if (const ManifestEntry* const place = entry.Find(keys::Place))
            frame->transform = ParsePlace(place->value);
        m_jobSetup.AddDockingFrame(frame);
        return frame;
    }

    void Fill(StockAdapter& adapter, const ManifestEntry& entry)
    {
        // An adapter may have several fixtures, so this goes through all entries instead of asking
        // for one.
        for (const ManifestEntry& each : entry.entries)
            if (each.key == keys::Fixture)
                adapter.fixtures.push_back(ReadMesh(&each));
    }
    void Fill(ToolAdapter& adapter, const ManifestEntry& entry) { adapter.mesh = ReadMesh(entry.Find(keys::Shape)); }
    void Fill(Stock& stock, const ManifestEntry& entry)
    {
        stock.partMesh = ReadMesh(entry.Find(keys::FinishedPart));
        stock.stockMesh = ReadMesh(entry.Find(keys::RawPart));
    }
    void Fill(ToolAssembly& assembly, const ManifestEntry& entry)
    {
        if (const ManifestEntry* const number = entry.Find(keys::Number))
            assembly.number = misc::FromString<std::uint32_t>(number->value);
        assembly.comment = entry.GetValue(keys::Comment);
        const misc::vxstring file = entry.GetValue(keys::File);
        // Makes an assembly just for a file that is new here. When two tools name the same file,
        // it is read once, and both get the same holder, arbor and tool, while number and comment
        // remain their own.
        const auto [known, isNew] = m_tools.try_emplace(file, file);
        if (isNew)
            ReadToolFile(m_archive.Read(file), known->second);
        assembly.holder = known->second.holder;
        assembly.arbor = known->second.arbor;
        assembly.CreateToolAssemblyFromVXTool(known->second.GetTool());
    }

    /// @param entry null for no mesh
    [[nodiscard]] misc::vxAutoPointer<Mesh> ReadMesh(const ManifestEntry* entry)
    {
        if (entry == nullptr)
            return nullptr;
        const misc::vxstring file = entry->GetValue(keys::File);
        auto known = m_meshes.find(file);
        if (known == m_meshes.end())
            known = m_meshes.emplace(file, ReadMesh(m_archive.Read(file))).first;
        // A copy for each entry, as the same shape may have another name elsewhere. The triangles
        // behind it are shared.
        const auto mesh = misc::MakeAutoPointer<Mesh>(known->second);
        mesh->name = entry->value;
        return mesh;
    }

    [[nodiscard]] Mesh ReadMesh(const std::string& content) const
    {
        std::istringstream bytes(content);
        misc::vxStdInputStream stream(&bytes);
        // The numbers in the file are taken to be in the units of the job set-up, into which the
        // writer has converted them.
        cadcam::vxTMesh<float> triangles(m_jobSetup.GetUnits());
        cadcam::vxSTLColorInfo colours;
        cadcam::vxTSTLTranslator<>::ReadBinarySTL(stream, triangles, colours);
        Mesh mesh(misc::MakeAutoPointer<cadcam::vxTMesh<double>>(ToDouble(triangles)), {});
        // Copies three values, as many as the mesh has; the opacity behind them stays out.
        std::copy_n(colours.color.begin(), mesh.colour.size(), mesh.colour.begin());
        return mesh;
    }

    JobSetup& m_jobSetup;
    const pack::ZipReader& m_archive;
    ConnectorTree::Connections m_connections; ///< below the thing that stands on the station
    // By their files: parts that name the same one share what it holds.
    std::map<misc::vxstring, Mesh> m_meshes;
    // These assemblies never get into the job set-up themselves. They keep what has been read from
    // a tool file for the next part that names it.
    std::map<misc::vxstring, ToolAssembly> m_tools;
};

} // namespace

misc::vxAutoPointer<JobSetup> JobSetupFileReader::ReadFile(const misc::vxstring& path)
{
    std::string archive;
    try
    {
        platform::File file(path, platform::File::Access::Read);
        archive = platform::ReadRest(file, file.GetSize());
    }
    catch (const std::system_error& error)
    {
        // Callers thus have one type of exception to catch, for missing files and for damaged
        // ones.
        throw misc::vxException(0, u"The job set-up can't be read: " + misc::vxstring(error.what()));
    }
    return Read(archive);
}

misc::vxAutoPointer<JobSetup> JobSetupFileReader::Read(std::string_view archive)
{
    const pack::ZipReader reader(archive);
    // Puts the entries below a nameless one, so that values at the top can be looked up like those
    // of a part.
    const ManifestEntry top({}, {}, ParseManifest(reader.Read(misc::vxstring(keys::ManifestFile))));
    if (top.GetValue(keys::Format) != misc::ToString(keys::NewestFormat))
        throw misc::vxException(0, u"This version can't read the job set-up.");
    // Whatever isn't inches counts as metric.
    const bool hasInches = top.GetValue(keys::Lengths) == keys::Inches;
    const auto jobSetup =
        misc::MakeAutoPointer<JobSetup>(hasInches ? measures::vxUnitsFactory::Inch : measures::vxUnitsFactory::Metric);
    jobSetup->machineDefinitionFile = top.GetValue(keys::Machine);
    jobSetup->SetNCFile(top.GetValue(keys::NCFile));
    Building(*jobSetup, reader).AddStations(top.entries);
    return jobSetup;
}

} // namespace vxJobSetup
