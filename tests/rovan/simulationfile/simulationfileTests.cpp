/*
 * Checks that a simulation survives being saved and loaded, that its bytes follow a fixed layout,
 * and that damaged input raises an error. Write and Read carry a whole simulation through string
 * streams, while ToFile and FromFile do the same for a single record and deal with the header
 * themselves. MakeSimulation supplies the well-filled example, built on MakeOperation and
 * MakeAttributes. Many checks compare bytes instead of objects, since bytes also show fields that
 * equality leaves out. Only the last test goes through vxRovanSerializationServices and files on
 * disk.
 */
#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/clif/vxCLIFDwellCommand.h>
#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <cadcam/posted/vxAdditionalInfoAttribute.h>
#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxCustomerMoveAttribute.h>
#include <cadcam/posted/vxExtendedMoveAttributeVisitor.h>
#include <cadcam/posted/vxKeepPartsAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>
#include <cadcam/posted/vxThreadAttribute.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/Records.h>
#include <tests/support/SampleTools.h>
#include <tests/support/TemporaryFolder.h>

#include <sstream>

namespace
{

using misc::MakeAutoPointer;
using tests::ToBytes;
using Operation = vxRovanCADCAMInputOperation;
using Defines = vxRovanOperationDefines;
using Synchronization = vxRovanOperationsSynchronizationData;
using Jaws = vxChuckJawsStateChangeAttribute;

std::string Write(const vxRovanSimulation& simulation)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    vxRovanSerializer(stream) << simulation;
    stream.Flush();
    return bytes.str();
}

// Errors of the deserializer pass straight through to the caller, which the tests on damaged bytes
// depend on.
vxRovanSimulation Read(const std::string& bytes)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    vxRovanSimulation simulation;
    vxRovanDeserializer(stream) >> simulation;
    return simulation;
}

// Nearly each number differs from its neighbours, so that two fields swapped in the file would
// show up in GetFields. The test that loads a simulation calls this again to get the expected
// values, so the result must stay the same from call to call.
opCollection::MoveAttributes MakeAttributes()
{
    const auto arc = MakeAutoPointer<vxArcAttribute>();
    arc->SetCenter({1, 2, 3});
    arc->SetAxis({0, 0, 1});
    arc->SetSubMove(true);
    arc->SetTotalTime(4);
    arc->SetReversed(true);
    arc->SetHostValue(5);
    const auto thread = MakeAutoPointer<vxThreadAttribute>();
    thread->SetFirstValue(6);
    thread->SetSecondValue(7);
    const auto info = MakeAutoPointer<vxAdditionalInfoAttribute>();
    info->AddInformation({u"one", u"two"});
    // An entry without texts has to survive as well, and must not vanish or merge with the one
    // before.
    info->AddInformation({});
    // The two constructors of this attribute are both used: one takes a list of jaws, the other a
    // set's id and a number.
    const auto jaws = MakeAutoPointer<Jaws>(std::vector<misc::vxstring>{u"jaw"}, Jaws::Unclamp);
    jaws->SetClampTargetId(u"part");
    const auto chuck = MakeAutoPointer<Jaws>(u"set", Jaws::Clamp, 8);
    chuck->SetClampTargetId(u"part");
    return {arc,
            thread,
            info,
            jaws,
            chuck,
            MakeAutoPointer<vxCustomerMoveAttribute>(),
            MakeAutoPointer<vxShortestPathRotationAttribute>(std::vector<misc::vxstring>{u"C"}),
            MakeAutoPointer<vxKeepPartsAttribute>(vxKeepPartsAttribute::Points{{1, 2, 3}},
                                                  vxKeepPartsAttribute::Lines{{{1, 2, 3}, {4, 5, 6}}},
                                                  u"stock",
                                                  true)};
}

/// All that an attribute says, also what isn't compared.
struct Fields final : vxExtendedMoveAttributeVisitor
{
    void Visit(const vxShortestPathRotationAttribute& way) override { bytes += ToBytes(way.GetAxisNames()); }
    // There are no values to read here, so a fixed word stands for the attribute. Without it,
    // losing the attribute would leave the string unchanged.
    void Visit(const vxCustomerMoveAttribute& /*mark*/) override { bytes += "customer"; }
    void Visit(const vxChuckJawsStateChangeAttribute& change) override
    {
        bytes += ToBytes(change.GetClampState(),
                         change.GetRevolvingSetId(),
                         change.GetUnclampOffset(),
                         change.GetClampTargetId(),
                         change.GetJawObjects());
    }
    void Visit(const vxArcAttribute& arc) override
    {
        bytes += ToBytes(
            arc.GetCenter(), arc.GetAxis(), arc.IsSubMove(), arc.GetTotalTime(), arc.IsReversed(), arc.GetHostValue());
    }
    void Visit(const vxThreadAttribute& thread) override
    {
        bytes += ToBytes(thread.GetFirstValue(), thread.GetSecondValue());
    }
    void Visit(const vxAdditionalInfoAttribute& info) override { bytes += ToBytes(info.GetInformation()); }
    void Visit(const vxKeepPartsAttribute& parts) override
    {
        bytes += ToBytes(parts.GetPoints(), parts.GetStockId(), parts.IsPersistent());
        for (const cadcam::vx3dLine<float>& line : parts.GetLines())
            bytes += ToBytes(line.GetStartPoint(), line.GetEndPoint());
    }

    std::string bytes;
};

// Each attribute calls the Visit that fits its type, and all of them append to one string. Two
// lists therefore match only if their attributes also come in the same order.
std::string GetFields(const opCollection::MoveAttributes& attributes)
{
    Fields fields;
    for (const auto& attribute : attributes)
        attribute->AcceptVisitor(fields);
    return fields.bytes;
}

using ToolList = std::vector<tests::ToolPointer>;

// The mesh passed in is used for the tools and for a mesh replacement, and MakeSimulation uses the
// same one for a workpiece and a fixture. That lets the test see whether shared meshes are still
// shared after loading.
Operation MakeOperation(const ToolList& shapes, const cadcam::vxEnrichedTool::Meshes::mapped_type& mesh)
{
    const auto toolpath = MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    vxEnrichedPostedMove move(7); // more than lie in the move itself
    // Gives 0, 0.1, 0.2 and so on up to about 0.6. Most of these have no exact binary form, so a
    // detour through rounded text would be noticed.
    for (std::size_t axis = 0; axis < 7; ++axis)
        move.SetAxisValue(axis, 0.1F * static_cast<float>(axis));
    toolpath->push_back(move);
    // The type is cast from a bare number, and the round trip has to carry that number unchanged.
    move.SetMoveType(static_cast<vxEnrichedPostedMove::Types>(99));
    // The letter outside ASCII makes the text's encoding part of the check.
    move.SetComment(u"comment \u00e4");
    move.SetMoveId(u"N10");
    move.SetAttributes(MakeAttributes());
    // This second move has the same axis values as the first but also a comment, an id and the
    // attributes. It has to stay last, because the test fetches the attributes with back().
    toolpath->push_back(move);

    Operation::Tools tools;
    for (const auto& tool : shapes)
        tools.emplace_back(tool, u"tool", 5, 0.01, u"of steel", cadcam::vxEnrichedTool::Meshes{{2, mesh}}, true);
    // Seven names, one for each of the seven axis values set above.
    const Operation::Texts axes{u"X", u"Y", u"Z", u"A", u"B", u"C", u"W"};
    Operation operation(
        u"X Y", axes, tools, {{}, {}}, {{u"place", {}}}, toolpath, u"Face", 10, {{u"point", u"vice", true}});
    operation.SetToolJobs({{u"tool", u"stock"}, {u"", u"workpiece"}});
    operation.SetPostConfig({u"post", u"tool", u"workpiece"});
    Defines::SpindleInformation spindle;
    spindle.SetId(u"chuck");
    spindle.SetType(Defines::TurningSpindleType::Stock);
    spindle.SetMode(Defines::TurningSpindleMode::TurningClockwise);
    spindle.SetConstantSurfaceSpeed(200, 3000);
    operation.SetSpindleInformation({spindle});
    // A clone command can be saved here, unlike the dwell command in the last test, which makes
    // saving fail.
    operation.AddInitializationBlockCommand(MakeAutoPointer<vxCLIFCloneCommand>(u"from", u"to"));
    operation.SetUniqueNumber(11);
    operation.SetStopPositions({2});
    operation.SetIndexedStopCommands({1});
    // The second replacement names an object but has no mesh, so the empty case is written too.
    operation.SetMeshReplacements({{u"vice", mesh}, {u"nothing", {}}});
    operation.SetToolsAndCustomToolPointsForToolpathRendering({{u"tool", {1, 2, 3}}});
    operation.SetWarningMessages({u"careful"});
    operation.SetIndexedRTCPCommands({{1, {vxCLIFRTCPCommand::Mode::On, true}}});
    operation.SetMovePresentationFormat({{u"X", Operation::MovePresentationFormatSwitch::Hide}});
    Defines::WorkCoordinatePoint point(u"workpiece");
    point.GetTransforms()->emplace(54, cadcam::vxMatrix<double, 4, 4>());
    operation.SetWorkCoordinatePoint(point);
    return operation;
}

/// Says something in each place.
vxRovanSimulation MakeSimulation(const ToolList& shapes = {MakeAutoPointer<cadcam::vxEndMill>()})
{
    const auto mesh = tests::Block({10, 20, 30});
    vxRovanOperationsProgramme programme({MakeOperation(shapes, mesh)});
    programme.SetUnits(MakeAutoPointer<measures::vxUnitsFactory::Units>(measures::vxUnitsFactory::Inch));
    programme.SetInitialPosition(MakeAutoPointer<std::pair<std::int32_t, std::size_t>>(10, 1));
    programme.SetGlobalTransforms({{u"table", {}}});
    programme.SetWarningMessages({u"mind the vice"});
    const Synchronization::StreamPositionMarker marker{.stream = 1, .position = {.operation = 10, .move = 2}};
    programme.SetSynchronizationData(
        MakeAutoPointer<Synchronization>(Synchronization::Streams{{1, {10}}, {2, {20, 30}}},
                                         Synchronization::StreamsSyncMarkers{{4, {marker}}},
                                         Synchronization::SpindleSyncInfos{{10, {}}}));
    vxRovanSimulation simulation(programme);
    simulation.SetWorkpieces({{u"workpiece", mesh}});
    // The stock gets a block of its own, so the file holds a mesh that isn't shared beside the one
    // that is.
    simulation.SetStocks({{u"stock", tests::Block({1, 2, 3})}});
    simulation.SetFixtures({{u"vice", mesh}});

    using Graphic = rovan::vxToolPathGraphic<float>;
    Graphic::OpKeeper way;
    way.GetPointsPtr()->assign({{1, 2, 3}, {4, 5, 6}});
    way.SetColor(0, {1, 0, 0});
    way.SetMoveType(1, vxEnrichedPostedMoveN::CONTOUR_MOVE);
    const auto graphic = MakeAutoPointer<Graphic>(measures::vxUnitsFactory::Inch);
    graphic->AddOperation(way);
    simulation.SetToolpathGraphic(graphic);
    return simulation;
}

/// A raised error, or a simulation that can be written.
void TryToRead(const std::string& bytes)
{
    vxRovanSimulation simulation;
    try
    {
        simulation = Read(bytes);
    }
    catch (const misc::vxException& error)
    {
        EXPECT_FALSE(error.GetMessageWithHistory().empty());
        return;
    }
    // Writing walks through what was loaded, so a simulation that was accepted but is broken
    // inside gives itself away here. The bytes themselves don't matter.
    Write(simulation);
}

} // namespace

TEST(SimulationFile, GivesBackWhatWasSaved)
{
    const vxRovanSimulation saved = MakeSimulation(tests::MakeSampleTools());
    const std::string bytes = Write(saved);
    const vxRovanSimulation loaded = Read(bytes);
    EXPECT_TRUE(loaded.GetOperationsProgramme() == saved.GetOperationsProgramme());
    // The attributes are compared by their fields, because comparing the programmes doesn't cover
    // all of them.
    EXPECT_EQ(GetFields(loaded.GetOperations().front().GetEnrichedPostedTP()->back().GetExtendedAttributes()),
              GetFields(MakeAttributes()));
    EXPECT_TRUE(*loaded.GetToolpathGraphic() == *saved.GetToolpathGraphic());
    EXPECT_EQ(loaded.GetToolpathGraphic()->GetUnits(), measures::vxUnitsFactory::Inch);
    EXPECT_TRUE(*loaded.GetStocks().front().second == *saved.GetStocks().front().second);
    const auto& mesh = loaded.GetWorkpieces().front().second;
    // These are the pointers, not the meshes behind them as with the stocks above. Workpiece,
    // fixture and tool must share one object again after loading.
    EXPECT_EQ(mesh, loaded.GetFixtures().front().second) << "the file has it once";
    EXPECT_EQ(mesh, loaded.GetOperations().front().GetTools().front().GetMeshes().at(2));

    // What isn't compared shows in the bytes.
    EXPECT_EQ(Write(loaded), bytes);
}

/// The bytes of one record, behind the header.
template <class Record>
std::string ToFile(const Record& record)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    vxRovanSerializer(stream) << record;
    // Cuts off the six bytes that the serializer puts first: four for the version and two single
    // ones. The test for an empty simulation spells them out.
    return bytes.str().substr(6);
}

template <class Record>
Record FromFile(const std::string& bytes, std::uint32_t version = cadcam::NewestStreamVersion)
{
    // Puts a header in front so that the deserializer accepts a lone record. From version 344 on,
    // two more bytes follow the version; for an older one they must be left out, or they would be
    // read as part of the record.
    std::istringstream source(ToBytes(version) + (version < 344 ? "" : "\1\1") + bytes);
    misc::vxStdInputStream stream(&source);
    Record record;
    vxRovanDeserializer(stream) >> record;
    return record;
}

template <class Record>
void CheckRecord(const Record& record, const std::string& bytes)
{
    EXPECT_EQ(ToFile(record), bytes);
    EXPECT_EQ(ToFile(FromFile<Record>(bytes)), bytes);
}

TEST(SimulationFile, GivesHostsEachRecordAlone)
{
    using Size = std::size_t;
    using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;
    using Marker = Synchronization::StreamPositionMarker;
    using Mode = vxCLIFRTCPCommand::Mode;
    using Point = cadcam::vxTPoint3d<float>;
    const misc::vxstring name = u"name";
    // A missing mesh is written as a zero of the size of std::size_t behind the name.
    CheckRecord(std::pair(name, misc::vxAutoPointer<cadcam::vxTMesh<float>>()), ToBytes(name, Size{0}));
    // The pointer itself leaves no trace in the bytes. After the key comes 17, the number that
    // tells the kind of command, then the mode and the flag.
    CheckRecord(MakeAutoPointer<std::pair<Size, vxCLIFRTCPCommand>>(7, vxCLIFRTCPCommand(Mode::On, true)),
                ToBytes(Size{7}, 17, 1, true));
    CheckRecord(std::list{Marker{.stream = 1, .position = {.operation = 2, .move = 3}}},
                ToBytes(Size{1}, Size{1}, 2, Size{3}));
    CheckRecord(std::list{5, 6}, ToBytes(Size{2}, 5, 6));
    // Points in a vector are written as doubles although they hold floats: 24 bytes for this one.
    // In the map further down, the same point takes three floats, 12 bytes. Changing either would
    // break the layout.
    CheckRecord(std::vector{Point{1, 2, 3}}, ToBytes(Size{1}, 1.0, 2.0, 3.0));
    CheckRecord(std::map<Size, Keeper::vxColor>{{4, {{0, 0.5, 1}, true}}},
                ToBytes(Size{1}, Size{4}, 0.0F, 0.5F, 1.0F, true));
    CheckRecord(std::map<Size, Keeper::FeedType>{{4, Keeper::FeedType::Rapid}}, ToBytes(Size{1}, Size{4}, 3));
    CheckRecord(std::map<Size, Keeper::MoveType>{{4, Keeper::CONTOUR_MOVE}},
                ToBytes(Size{1}, Size{4}, Keeper::CONTOUR_MOVE));
    CheckRecord(std::map<Size, Keeper::ObjectInterferenceType>{{4, Keeper::ObjectInterferenceType::Free}},
                ToBytes(Size{1}, Size{4}, 4));
    // The size is set as 2 but stands in the file as the float 2.0F, with the flag behind it as an
    // integer.
    CheckRecord(std::map<Size, Keeper::ExtraObject>{{4, {.size = 2, .flag = 3, .visible = true}}},
                ToBytes(Size{1}, Size{4}, 2.0F, 3, true));
    CheckRecord(std::map<misc::vxstring, const Point>{{name, {1, 2, 3}}}, ToBytes(Size{1}, name, 1.0F, 2.0F, 3.0F));

    rovan::coloredPolyLine line;
    line.polyLine.GetPoints() = {{1, 2, 3}, {4, 5, 6}};
    line.color = {0, 0.5, 1};
    // Counts nest: one line, then its two points, then six coordinates. The three parts of the
    // colour follow without a count.
    CheckRecord(std::list{line}, ToBytes(Size{1}, Size{2}, 1.0F, 2.0F, 3.0F, 4.0F, 5.0F, 6.0F, 0.0F, 0.5F, 1.0F));

    // Number 18 with two names is complete input, so the error has to come from the wrong kind of
    // command and not from bytes running out.
    EXPECT_THROW((FromFile<misc::vxAutoPointer<std::pair<Size, vxCLIFRTCPCommand>>>(ToBytes(Size{7}, 18, name, name))),
                 misc::vxException)
        << "a clone command";
}

TEST(SimulationFile, HoldsTheseBytesForNothing)
{
    const std::string zero(8, '\0');
    // The explicit length is needed because the text contains zero bytes; without it the string
    // would end after the second byte.
    const std::string header("\xd3\x07\0\0\1\1", 6);
    const std::string units("\1\0\0\0", 4);
    // Adds up to 85 bytes: 6 of header, nine zeros of 8 bytes each, 4 for the units and 3 single
    // bytes. A field added to or dropped from the format changes this.
    EXPECT_EQ(Write({}),
              header + zero + zero + zero + units + zero + zero + std::string(3, '\0') + zero + zero + zero + zero);
}

/// The titles of comments come first, and blanks separate those of axes.
TEST(SimulationFile, PutsCommentColumnsIntoTheHeader)
{
    struct Case
    {
        const char16_t* header;
        const char16_t* columns;
        const char16_t* joined;
    };
    // Blanks turn into separators when columns are put in front. A name already among the columns
    // isn't repeated, a header that has separators keeps its blanks, and without columns the
    // header stays as it is.
    for (const auto& [header, columns, joined] : {Case{u"X Y Z", u"C1", u"C1<EOC>X<EOC>Y<EOC>Z"},
                                                  Case{u"X", u"C1<EOC>X", u"C1<EOC>X"},
                                                  Case{u"X<EOC>Y Z", u"C1", u"C1<EOC>X<EOC>Y Z"},
                                                  Case{u"X Y", u"", u"X Y"}})
    {
        Operation operation;
        operation.SetHeaderAxisNames(header);
        operation.SetCommentColumns(columns);
        const vxRovanSimulation loaded = Read(Write(vxRovanSimulation(vxRovanOperationsProgramme({operation}))));
        EXPECT_EQ(loaded.GetOperations().front().GetHeaderAxisNames(), joined);
        // The columns are now part of the header, so they come back empty instead of appearing
        // twice.
        EXPECT_EQ(loaded.GetOperations().front().GetCommentColumns(), misc::vxstring());
    }
}

TEST(SimulationFile, RaisesErrorsWhereItIsDamaged)
{
    // The default single tool keeps this short, which matters because each byte leads to five
    // attempts at reading.
    const std::string bytes = Write(MakeSimulation());
    for (std::size_t place = 0; place < bytes.size(); ++place)
    {
        SCOPED_TRACE(place);
        // Each shortened file has to raise an error, from the empty one to the one that lacks just
        // its last byte.
        EXPECT_THROW(Read(bytes.substr(0, place)), misc::vxException);
        // Flips the lowest bit, the highest bit, then all eight: a byte of 4 becomes 5, 0x84 and
        // 0xfb. The result may still be a valid simulation, so TryToRead accepts both outcomes.
        for (const char mask : {'\1', '\x80', '\xff'})
        {
            std::string changed = bytes;
            changed[place] = static_cast<char>(changed[place] ^ mask);
            TryToRead(changed);
        }
        std::string filled = bytes; // such as a count
        // Eight bytes of 0xff make the largest std::size_t where a count stands. Near the end
        // fewer than eight are left to replace, so the string grows, by seven bytes at the last
        // place.
        filled.replace(place, 8, 8, '\xff');
        TryToRead(filled);
    }
}

TEST(SimulationFile, LeavesTheOldOneWholeWhenItCantBeSaved)
{
    const tests::TemporaryFolder folder;
    const auto file = folder.Path() / "old.sim";
    const misc::vxstring path = file.string();
    vxRovanSerializationServices::SaveSimulationObject(MakeSimulation(), path);
    const std::string old = tests::ReadBytes(file);
    EXPECT_EQ(Write(*vxRovanSerializationServices::RetrieveSimulationObject(path)), old);

    Operation operation;
    operation.AddInitializationBlockCommand(MakeAutoPointer<vxCLIFDwellCommand>(1.0F, misc::vxstring(), false));
    const vxRovanSimulation unsuitable(vxRovanOperationsProgramme({operation}));
    // This save fails because of the content, the next one for lack of space. Both aim at the path
    // of the good file, whose bytes are compared only after the two failures.
    EXPECT_THROW(vxRovanSerializationServices::SaveSimulationObject(unsuitable, path), misc::vxException);
    {
        // Half the length of the old file is too little for the same simulation, so writing breaks
        // off part-way. The braces end the disk object before the file is read again.
        const tests::FullDisk disk(old.size() / 2);
        // The first entry of the error's history has to name the file that couldn't be saved.
        const auto getName = [](const misc::vxException& error) { return error.GetHistory().front().second; };
        EXPECT_THAT([&] { vxRovanSerializationServices::SaveSimulationObject(MakeSimulation(), path); },
                    testing::Throws<misc::vxException>(testing::ResultOf(getName, path)));
    }
    EXPECT_EQ(tests::ReadBytes(file), old);
    // The default iterator marks the end, so this counts the folder's entries. Just the old file
    // may be there, with no half-written one beside it.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);
    // A file that doesn't exist is reported with the same code as input that ends too soon.
    EXPECT_THAT([] { (void)vxRovanSerializationServices::RetrieveSimulationObject(u"/no/file.sim"); },
                tests::Raises(misc::codes::UnexpectedEndOfInput));
}
