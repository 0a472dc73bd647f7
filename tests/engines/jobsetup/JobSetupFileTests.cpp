/*
 * Checks that a job set-up survives being written to a zip file and read back, and that people can
 * read and edit the manifest inside. The file tests share MakeSetup, write what it builds into a
 * temporary folder, and then compare descriptions, look at the manifest or put together a changed
 * archive. A write that fails must leave the earlier file as it was. ParseManifest is also tested
 * by itself, with good and damaged text.
 */
#include <engines/jobsetup/JobSetupFileReader.h>
#include <engines/jobsetup/JobSetupFileWriter.h>
#include <engines/jobsetup/manifest.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/vxStdOutputStream.h>
#include <misc/pack/ZipReader.h>
#include <misc/pack/ZipWriter.h>

#include <tests/engines/jobsetup/Description.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using namespace vxJobSetup;
using measures::vxUnitsFactory;

// One triangle in inches whose box measures 1 x 1 x 0.5, the size that the manifest test expects
// for the plate.
misc::vxAutoPointer<Mesh> MakeMesh(const misc::vxstring& name)
{
    const auto triangles = misc::MakeAutoPointer<cadcam::vxTMesh<double>>(vxUnitsFactory::Inch);
    triangles->AddTriangle({0, 0, 0}, {1, 0, 0}, {0, 1, 0.5});
    const auto mesh = misc::MakeAutoPointer<Mesh>(triangles, name);
    mesh->colour = {10, 20, 30};
    return mesh;
}

misc::vxAutoPointer<DockingFramePlug> MakePlug(JobSetup& setup, const misc::vxstring& name)
{
    const auto plug = misc::MakeAutoPointer<DockingFramePlug>(name);
    setup.AddDockingFrame(plug);
    return plug;
}

/// A station with clamps, another one with two tools for one socket, and a stock that stands nowhere. The names are as
/// bad as hosts may have them.
misc::vxAutoPointer<JobSetup> MakeSetup()
{
    const auto setup = misc::MakeAutoPointer<JobSetup>(vxUnitsFactory::Inch);
    // In the manifest a colon parts key from value and # begins a comment, so these two values
    // show whether such characters come back unharmed.
    setup->machineDefinitionFile = u"mill: \u00DC.xml";
    setup->SetNCFile(u"C:\\jobs\\#1.nc");
    const auto clamping = misc::MakeAutoPointer<StockAdapter>(u"table");
    clamping->fixtures = {MakeMesh(u"vice"), MakeMesh(u"stop")};
    clamping->Add(MakePlug(*setup, u"table plug"));
    clamping->Add(misc::MakeAutoPointer<DockingFrameSocket>(u"seat"));
    setup->AddDockingFrame(clamping->GetSockets()[0]);
    setup->AddStockAdapter(clamping);
    const auto table = misc::MakeAutoPointer<StockMountStation>(u"table", u"");
    table->operation = 20;
    setup->AddStockMountStation(table);
    const auto held = misc::MakeAutoPointer<Stock>(u"plate");
    held->stockMesh = MakeMesh(u"raw");
    held->Add(MakePlug(*setup, u"plate plug"));
    setup->AddStock(held);
    setup->GetConnectorTable()
        ->CreateNewTree(table, clamping->GetPlugs()[0])
        ->AddConnection(held->GetPlugs()[0], clamping->GetSockets()[0]);

    const auto station = misc::MakeAutoPointer<ToolMountStation>(u"spindle", u"");
    setup->AddToolMountStation(station);

    const auto adapter = misc::MakeAutoPointer<ToolAdapter>(u"  a/b: <c>");
    adapter->mesh = MakeMesh(u"../\"x\" ");
    setup->AddToolAdapter(adapter);
    const auto adapterPlug = MakePlug(*setup, u"adapter plug");
    adapter->Add(adapterPlug);
    const auto socket = misc::MakeAutoPointer<DockingFrameSocket>(u"");
    socket->transform.SetTranslation({1, -2.5, 1e4});
    setup->AddDockingFrame(socket);
    adapter->Add(socket);

    ConnectorTree& tree = *setup->GetConnectorTable()->CreateNewTree(station, adapterPlug);
    // Both tools go into the same socket, so a reader mustn't keep just one tool for a socket.
    // Number 3 turns up again as T3 in the manifest and in the name of the tool's file.
    for (const std::uint32_t number : {3U, 7U})
    {
        const auto tool = misc::MakeAutoPointer<ToolAssembly>(u"tool");
        tool->number = number;
        tool->comment = u"for steel: hard";
        tool->CreateToolAssemblyFromVXTool(misc::MakeAutoPointer<cadcam::vxEndMill>());
        tool->holder = misc::MakeAutoPointer<Holder>(u"own holder");
        tool->holder->SetHolderDefinition(cadcam::vxHolderDefinition(2, 3, vxUnitsFactory::Metric));
        tool->SetPlug(MakePlug(*setup, u"tool plug"));
        setup->AddToolAssembly(tool);
        tree.AddConnection(tool->GetPlugs()[0], socket);
    }

    const auto stock = misc::MakeAutoPointer<Stock>(u"stock");
    stock->partMesh = MakeMesh(u"../\"X\" "); // a file of its own, also where capitals don't count
    // Moves a corner to x = -1, so the box differs from that of the adapter's mesh. If the two
    // shapes shared one file, the descriptions would no longer match.
    stock->partMesh->triangles->EditPoints()[0].x = -1;
    setup->AddStock(stock);
    return setup;
}

TEST(JobSetup, NamesDockingFramesThatHaveNoName)
{
    // The first plug is expected to get 3, and the plug with a name takes up a number too, so the
    // next one gets 5. Sockets count apart from plugs, so the first socket has 3 again.
    JobSetup setup(vxUnitsFactory::Metric);
    EXPECT_EQ(MakePlug(setup, u"")->name, u"JSDockingFramePlug3");
    EXPECT_EQ(MakePlug(setup, u"own")->name, u"own");
    EXPECT_EQ(MakePlug(setup, u"")->name, u"JSDockingFramePlug5");
    const auto socket = misc::MakeAutoPointer<DockingFrameSocket>(u"");
    setup.AddDockingFrame(socket);
    EXPECT_EQ(socket->name, u"JSDockingFrameSocket3");
}

TEST(JobSetupFile, IsReadAsItWasWritten)
{
    const TemporaryFolder folder;
    const misc::vxstring file((folder.Path() / "setup.zip").string());
    const auto setup = MakeSetup();
    // 300 letters, 600 bytes in UTF-8, are more than common file systems take for one name. No
    // entry may carry the name unshortened, yet the set-up that is read back must still match.
    const misc::vxstring longName(std::u16string(300, u'\u00DC'));
    setup->GetStocks()[0]->stockMesh = MakeMesh(longName);
    JobSetupFileWriter(setup).WriteToFile(file);
    EXPECT_FALSE(pack::ZipReader(ReadBytes(folder.Path() / "setup.zip")).Has(u"shapes/" + longName + u".stl"));
    const auto read = JobSetupFileReader::ReadFile(file);
    EXPECT_EQ(Describe(*read), Describe(*setup));
    EXPECT_EQ(*read->GetToolAssemblies()[1]->GetTool(), *setup->GetToolAssemblies()[1]->GetTool());
}

TEST(JobSetupFile, TellsPeopleWhatToMountWhere)
{
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "setup.zip";
    JobSetupFileWriter(MakeSetup()).WriteToFile(file.string());
    const std::string archive = ReadBytes(file);
    const std::string manifest = pack::ZipReader(archive).Read(u"manifest.txt");
    // The set-up is in inches while the mill is 10 mm wide: 10 / 25.4 gives 0.394, and 50 and 80
    // mm give 1.969 and 3.15. These lines begin with #, so they are for people and ParseManifest
    // passes over them.
    EXPECT_THAT(manifest,
                testing::HasSubstr("\r\n#   table (from operation 20 on), vice, stop: plate, 1 x 1 x 0.5\r\n"
                                   "#   spindle,   a/b: <c>: T3, End mill, diameter 0.394, length out of the holder "
                                   "1.969, length over all 3.15, for steel: hard\r\n"));
    EXPECT_THAT(manifest, testing::HasSubstr("\r\ntool station: spindle\r\n"));
    EXPECT_THAT(manifest,
                testing::HasSubstr("      tool: tool\r\n"
                                   "        number: 3\r\n"
                                   "        comment: for steel: hard\r\n"
                                   "        kind: End mill\r\n"
                                   "        diameter: 0.394\r\n"));
}

/// Somebody may have copied lines.
TEST(JobSetupFile, IsReadOnceForAllThatNameIt)
{
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "setup.zip";
    JobSetupFileWriter(MakeSetup()).WriteToFile(file.string());
    // The archive goes into memory first, since the same path is overwritten below.
    const std::string archive = ReadBytes(file);
    const pack::ZipReader written(archive);
    {
        misc::vxStdOutputStream stream(file.string());
        pack::ZipWriter changed(stream);
        changed.Add(u"manifest.txt",
                    "format: 1\nlengths: mm\n"
                    "stock: a\n  raw part: first\n    file: shapes/vice.stl\n"
                    "stock: b\n  raw part: second\n    file: shapes/vice.stl\n"
                    "tool: c\n  file: tools/tool T3.tool\ntool: d\n  file: tools/tool T3.tool\n");
        for (const char16_t* const name : {u"shapes/vice.stl", u"tools/tool T3.tool"})
            changed.Add(name, written.Read(name));
        // A zip file ends with its directory, so Finish has to come before the stream is closed,
        // and both before the file is read.
        changed.Finish();
        stream.Close();
    }
    const auto setup = JobSetupFileReader::ReadFile(file.string());
    EXPECT_EQ(setup->GetStocks()[1]->stockMesh->name, u"second");
    // Pointers are compared here: a file that is named twice must give one shared object, while
    // the names come from the manifest.
    EXPECT_EQ(setup->GetStocks()[0]->stockMesh->triangles, setup->GetStocks()[1]->stockMesh->triangles);
    EXPECT_EQ(setup->GetToolAssemblies()[0]->GetTool(), setup->GetToolAssemblies()[1]->GetTool());
}

TEST(JobSetupFile, StaysWhenANewOneCantBeWritten)
{
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "setup.zip";
    WriteBytes(file, "old");
    {
        // The disk is full in this block only, so the second failure below has to come from the
        // set-up itself.
        const FullDisk disk(100);
        EXPECT_THAT([&] { JobSetupFileWriter(MakeSetup()).WriteToFile(file.string()); },
                    Raises<vxmiscException>(misc::codes::CantWrite));
    }
    const auto setup = MakeSetup(); // with a tool in two places
    // The first tree belongs to the table, while the tool's plug already sits in the tree of the
    // spindle.
    setup->GetConnectorTable()->GetTrees()[0]->AddConnection(setup->GetToolAssemblies()[0]->GetPlugs()[0],
                                                             setup->GetToolAdapters()[0]->GetSockets()[0]);
    EXPECT_THAT([&] { JobSetupFileWriter(setup).WriteToFile(file.string()); }, Raises(0));
    EXPECT_EQ(ReadBytes(file), "old");
}

TEST(Manifest, CanBeEdited)
{
    // Text as editors may leave it: a byte order mark, both kinds of line end, a blank line,
    // comments and a space after a value. Two spaces of indent make a child, so second and third
    // belong to first.
    const auto entries =
        ParseManifest("\xEF\xBB\xBF# For people\n\nfirst: 1 \r\n  second:\r\n  # more\n  third: a: b\n");
    ASSERT_EQ(entries.size(), 1U);
    EXPECT_EQ(entries[0].GetValue("second"), u"");
    EXPECT_EQ(entries[0].GetValue("third"), u"a: b");
    // Refused are a line without a colon, a first line that is indented, an indent of one space,
    // and a step of two levels at once.
    for (const char* const damaged : {"first", "  first: 1", " first: 1", "first: 1\n    second: 2"})
        EXPECT_THAT([&] { static_cast<void>(ParseManifest(damaged)); }, Raises(0)) << damaged;
}

} // namespace
