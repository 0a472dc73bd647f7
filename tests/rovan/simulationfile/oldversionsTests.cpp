/*
 * Builds simulation files of old versions byte by byte and checks what the deserializer makes of
 * them. The content is a list of pieces, each with the range of versions that have it; MakeFile
 * joins those that fit one version, and Read parses them and makes sure that nothing is left over.
 * ListVersions finds the versions around each change, and the answers table says what the result
 * must tell from which version on. Further tests cover tools that can't be kept as they were, and
 * versions that are refused.
 */
#include <rovan/operations/input/vxRovanSimulation.h>
#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

#include <functional>
#include <set>

namespace
{

using tests::ToBytes;

constexpr std::uint32_t NewestVersion = 2003;
// These are 64 bits wide because the files count their lists that way. ToBytes writes a value by
// its type, so One and a plain 1 give different bytes.
constexpr std::uint64_t None = 0;
constexpr std::uint64_t One = 1;
constexpr std::uint64_t Two = 2;
const misc::vxstring A = u"a";
const misc::vxstring B = u"b";

/// Bytes that the versions from the first to the last one have.
struct Piece
{
    // Both ends belong to the range. Pieces are written in the order of their list, not by
    // version, so that order must be the order of the fields in a file.
    std::uint32_t first;
    std::uint32_t last;
    std::string bytes;
};
using Pieces = std::vector<Piece>;

Piece Since(std::uint32_t first, const std::string& bytes)
{
    return {first, NewestVersion, bytes};
}

/// The name of an object with an empty mesh, or none.
Pieces MakeNamedMesh()
{
    const std::string noMesh = ToBytes(None);
    const std::string emptyBody = ToBytes(1, None, None);
    // For each version just one of the mesh pieces fits. Version 921 has the body again, between
    // versions that have only a count, so it needs a range of its own.
    return {Since(3, ToBytes(One, A)),
            {118, 788, ToBytes(1)}, // units
            {3, 9, ToBytes(0)},
            {10, 100, ToBytes(None)},
            {101, 111, ToBytes(None, None)},
            {112, 788, emptyBody},
            {789, 920, noMesh},
            {921, 921, emptyBody},
            Since(922, noMesh)};
}

Pieces MakeMove()
{
    // The axis value shrinks from double to float at version 133. As 2.5 is exact in both, the
    // expected answer stays the same.
    return {Since(3, ToBytes(One)), // axis
            {3, 132, ToBytes(2.5)},
            Since(133, ToBytes(2.5F)),
            Since(3, ToBytes(B)),
            Since(787, ToBytes(A)),
            Since(3, ToBytes(true, 1.0F, 2.0F, 3.0F)),
            Since(204, ToBytes(7)),
            Since(366, ToBytes(One, 1, 1.0, 2.0)), // a thread
            {370, 474, ToBytes(true)},
            Since(417, ToBytes(true)),
            Since(856, ToBytes(true))};
}

Pieces MakeEquipment()
{
    const misc::vxColor red(1, 0, 0);
    // The order is that of the fields, so the tool jobs of version 345 come after a name that was
    // added in 405. The job without a tool is in the bytes from 345 on, but the answers count it
    // only from 750 on.
    return {Since(261, ToBytes(One, red, red, red, red)),
            Since(281, ToBytes(One, A, B)),
            Since(403, ToBytes(true)),
            Since(405, ToBytes(A)),
            Since(345, ToBytes(Two, A, B, misc::vxstring(), B)), // tool jobs, one without a tool
            Since(746, ToBytes(A, B, A)),
            Since(643, ToBytes(One, A, 2, 3, 1, 900.0)), // a spindle
            Since(775, ToBytes(One, 17, 1, true)),       // RTCP
            Since(404, ToBytes(5, 6)),
            Since(787, ToBytes(true)),
            {465, 642, ToBytes(1U, A, 3)}, // how a spindle turns
            Since(468, ToBytes(One, 4)),
            Since(1036, ToBytes(One, 5))};
}

Pieces MakeGraphic()
{
    const misc::vxColor red(1, 0, 0);
    const std::string line = ToBytes(One, One, 1.0F, 2.0F, 3.0F, red);
    const std::string point = ToBytes(One, 1.0, 2.0, 3.0);
    const std::string color = ToBytes(One, None, red);
    const std::string maps = ToBytes(One, None, 3, One, None, 7, One, None, 2.0F, 2, true, None, None);
    // Up to version 166 each point has float coordinates and its own colour; from 167 on the
    // points are doubles and the colours follow in a list of their own.
    return {{3, 120, line},
            {121, 166, ToBytes(true) + line},
            Since(167, ToBytes(2)), // inches
            Since(387, ToBytes(One)),
            Since(167, point + color),
            Since(197, ToBytes(true)),
            Since(387, maps + ToBytes(None, std::uint64_t{9})),
            {387, 496, ToBytes(One)}};
}

/// A job with one operation of one move, and with a value in each field.
Pieces MakeSimulation(const std::string& tools = ToBytes(None))
{
    const cadcam::vxMatrix<double, 4, 4> matrix;
    // The tools are passed in as bytes, count included, so that a test can put its own in place of
    // the empty list.
    Pieces all = {Since(3, ToBytes(One, A)),
                  Since(1003, ToBytes(One, A, 2)),
                  Since(3, ToBytes(One, A)),
                  Since(951, ToBytes(misc::vxstring())),
                  Since(3, tools + ToBytes(One))}; // moves
    const auto add = [&](const Pieces& pieces) { all.insert(all.end(), pieces.begin(), pieces.end()); };
    add(MakeMove());
    add({Since(3, ToBytes(30, B, None))});
    add(MakeEquipment());
    // The operation has a named mesh too, but only from version 820 on. Pieces that end earlier
    // are dropped and the others are cut to start there: 789 to 920 becomes 820 to 920, while 112
    // to 788 goes.
    for (Piece piece : MakeNamedMesh())
        if (piece.last >= 820)
        {
            piece.first = std::max(piece.first, 820U);
            add({piece});
        }
    // Version 811 has this list as well, but 812 to 819 don't. None of the mesh pieces just added
    // fits 811, so the place among them makes no difference to the bytes.
    all.insert(all.end() - 3, {811, 811, ToBytes(One, A, None)});
    add({Since(761, ToBytes(One, A, 1.0F, 2.0F, 3.0F)),
         Since(925, ToBytes(One, B)),
         Since(1035, ToBytes(One, Two, 17, 1, true)),
         Since(2003, ToBytes(A, One, Two, matrix))});
    // This time the mesh is the workpiece's, which all versions have, so its pieces are used
    // uncut.
    add(MakeNamedMesh());
    add({Since(3, ToBytes(None))}); // stocks
    add(MakeGraphic());
    // Data of the whole programme. The last list is missing in versions 942 to 945, which is why
    // the answers on warnings go back to 0 there.
    add({Since(238, ToBytes(None)),
         Since(369, ToBytes(true, One, One, One, 30, None)),
         Since(929, ToBytes(One, 30, 1, 2, A, B, 1.0F, true, true, A, true, 2.0F, 3)),
         Since(392, ToBytes(true, 2, true, 30, Two)),
         Since(562, ToBytes(None, One, A, matrix)),
         Since(711, ToBytes(One, 18, A, B)),
         {933, 941, ToBytes(One, B)},
         Since(946, ToBytes(One, B))});
    return all;
}

std::string MakeFile(std::uint32_t version, const std::string& tools = ToBytes(None))
{
    // These versions have one flag after the version number, the others from 344 on have two.
    // Version 436 has one, 437 two, 440 one again.
    const bool tellsOnlySizes = (version >= 431 && version <= 436) || (version >= 440 && version <= 442);
    std::string bytes = ToBytes(version);
    if (version >= 344)
        bytes += tellsOnlySizes ? ToBytes(true) : ToBytes(true, true);
    for (const Piece& piece : MakeSimulation(tools))
        if (version >= piece.first && version <= piece.last)
            bytes += piece.bytes;
    return bytes;
}

vxRovanSimulation Read(const std::string& bytes)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    vxRovanSimulation simulation;
    vxRovanDeserializer(stream) >> simulation;
    char rest = 0;
    std::size_t count = 1;
    // One more byte must not be readable. Without this check, a field that the deserializer skips
    // at the end of a file would go unnoticed.
    EXPECT_THROW(stream.Read(&rest, count), misc::vxException) << "bytes are left";
    return simulation;
}

std::string Join(const auto&... values)
{
    std::ostringstream text;
    ((text << values << ' '), ...);
    return text.str();
}

/// What a simulation says of something, from which version on.
struct Answer
{
    const char* question;
    std::function<std::string(const vxRovanSimulation&, const vxRovanCADCAMInputOperation&)> ask;
    // The key is the first version for which the text holds, up to the next key. Each map must
    // start with 3, the lowest version tested, or the lookup would step back from its beginning.
    std::map<std::uint32_t, std::string> answers;
};

const Answer answers[] = {
    {"move",
     [](const auto&, const auto& operation)
     {
         // The default stands in for what a version lacks: the move type is 8 until version 204
         // brings the 7 that MakeMove writes.
         const auto& move = operation.GetEnrichedPostedTP()->front();
         return Join(move.GetAxisValue(0),
                     move.GetComment().ToAscii(),
                     move.IsRapid(),
                     move.GetTime(),
                     move.GetMoveType(),
                     move.GetExtendedAttributes().size(),
                     move.IsPhantom(),
                     move.GetMoveId().ToAscii(),
                     move.IsSubMove());
     },
     {{3, "2.5 b 1 3 8 0 0  0 "},
      {204, "2.5 b 1 3 7 0 0  0 "},
      {366, "2.5 b 1 3 7 1 0  0 "},
      {417, "2.5 b 1 3 7 1 1  0 "},
      {787, "2.5 b 1 3 7 1 1 a 0 "},
      {856, "2.5 b 1 3 7 1 1 a 1 "}}},
    {"mountings",
     [](const auto&, const auto& operation)
     {
         std::string text;
         for (const auto& mounting : operation.GetMountings())
             text += Join(mounting.mountPoint.ToAscii(), mounting.transfersStock, mounting.stockSource.ToAscii());
         return text;
     },
     {{3, ""}, {281, "a 0  "}, {403, "a 1  "}, {405, "a 1 a "}}},
    {"lists of the operation",
     [](const auto&, const auto& operation)
     {
         // The sizes stand in the same order as the digits of the texts below, so a new list needs
         // a digit in each of them.
         return Join(operation.GetMovePresentationFormat().size(),
                     operation.GetToolParams().size(),
                     operation.GetToolJobs().size(),
                     operation.GetInitializationBlock().size(),
                     operation.GetStopPositions().size(),
                     operation.GetIndexedStopCommands().size(),
                     operation.GetMeshReplacements().size(),
                     operation.GetToolsAndCustomToolPointsForToolpathRendering().size(),
                     operation.GetWarningMessages().size(),
                     operation.GetIndexedRTCPCommands().size(),
                     operation.GetWorkCoordinatePoint().GetTransforms()->size());
     },
     {{3, "0 0 0 0 0 0 0 0 0 0 0 "},
      {261, "0 1 0 0 0 0 0 0 0 0 0 "},
      {345, "0 1 1 0 0 0 0 0 0 0 0 "},
      {468, "0 1 1 0 1 0 0 0 0 0 0 "},
      {750, "0 1 2 0 1 0 0 0 0 0 0 "},
      {761, "0 1 2 0 1 0 0 1 0 0 0 "},
      {775, "0 1 2 1 1 0 0 1 0 0 0 "},
      {811, "0 1 2 1 1 0 1 1 0 0 0 "},
      {812, "0 1 2 1 1 0 0 1 0 0 0 "},
      {820, "0 1 2 1 1 0 1 1 0 0 0 "},
      {925, "0 1 2 1 1 0 1 1 1 0 0 "},
      {1003, "1 1 2 1 1 0 1 1 1 0 0 "},
      {1035, "1 1 2 1 1 0 1 1 1 1 0 "},
      {1036, "1 1 2 1 1 1 1 1 1 1 0 "},
      {2003, "1 1 2 1 1 1 1 1 1 1 1 "}}},
    {"numbers and names of the operation",
     [](const auto&, const auto& operation)
     {
         return Join(operation.GetNumber(),
                     operation.GetUniqueNumber(),
                     operation.GetParentNumber(),
                     operation.GetPostConfig().toolName.ToAscii());
     },
     {{3, "30 0 -1  "}, {404, "30 5 6  "}, {746, "30 5 6 b "}}},
    {"spindles",
     [](const auto&, const auto& operation)
     {
         std::string text;
         // Versions 465 to 642 have no speed for the spindle, so it is 0 there, and 900 from
         // version 643 on.
         for (const auto& spindle : operation.GetSpindleInformation())
             text += Join(spindle.GetId().ToAscii(), int(spindle.GetMode()), spindle.GetConstantRPM());
         return text;
     },
     {{3, ""}, {465, "a 3 0 "}, {643, "a 3 900 "}}},
    {"toolpath",
     [](const auto& simulation, const auto&)
     {
         const auto& graphic = *simulation.GetToolpathGraphic();
         const auto& operation = graphic.GetOperationByIndex(0);
         return Join(graphic.GetUnits(),
                     graphic.GetPointsCounter(),
                     operation.GetPoint(0).z,
                     operation.GetColor(0).GetRed(),
                     operation.GetColorMapPtr()->at(0).colorFlag,
                     int(operation.GetMoveType(0)),
                     operation.GetOperationNumber());
     },
     {{3, "1 1 3 1 0 0 1 "}, {167, "2 1 3 1 0 0 1 "}, {387, "2 1 3 1 0 7 9 "}}},
    {"programme",
     [](const auto& simulation, const auto&)
     {
         const auto& programme = simulation.GetOperationsProgramme();
         // There are no streams before version 369, so the pointer is checked and gives 0.
         const auto& streams = programme.GetSynchronizationData();
         return Join(streams ? streams->GetStreams().size() : 0,
                     streams ? streams->GetSpindleSyncInfos().size() : 0,
                     programme.GetUnits() ? *programme.GetUnits() : 0,
                     programme.GetInitialPosition() ? programme.GetInitialPosition()->second : 0,
                     programme.GetGlobalTransforms().size(),
                     programme.GetInitializationBlock().size(),
                     programme.GetWarningMessages().size());
     },
     {{3, "0 0 0 0 0 0 0 "},
      {369, "1 0 0 0 0 0 0 "},
      {392, "1 0 2 2 0 0 0 "},
      {562, "1 0 2 2 1 0 0 "},
      {711, "1 0 2 2 1 1 0 "},
      {929, "1 1 2 2 1 1 0 "},
      {933, "1 1 2 2 1 1 1 "},
      {942, "1 1 2 2 1 1 0 "},
      {946, "1 1 2 2 1 1 1 "}}},
};

/// The versions on both sides of each change.
std::set<std::uint32_t> ListVersions()
{
    // The edges of the flags at the start of a file, which MakeFile writes outside the pieces and
    // the loop below can't find.
    std::set<std::uint32_t> versions = {343, 344, 430, 431, 436, 437, 439, 440, 442, 443};
    // A piece from 133 to 200 would give 132, 133, 200 and 201. The bounds keep the versions
    // within 3 and NewestVersion: a piece that starts at 3 gives no 2, and one that lasts to 2003
    // gives no 2004.
    for (const Piece& piece : MakeSimulation())
        versions.insert(
            {std::max(piece.first, 4U) - 1, piece.first, piece.last, std::min(piece.last + 1, NewestVersion)});
    return versions;
}

} // namespace

TEST(OldSimulationFiles, AreReadWithAllThatTheirVersionHas)
{
    for (const std::uint32_t version : ListVersions())
    {
        SCOPED_TRACE(version);
        const vxRovanSimulation simulation = Read(MakeFile(version));
        // The answers use the first operation, so the test must stop here if there is none.
        ASSERT_EQ(simulation.GetOperations().size(), 1U);
        EXPECT_EQ(simulation.GetWorkpieces().size(), 1U);
        for (const auto& [question, ask, byVersion] : answers)
            EXPECT_EQ(ask(simulation, simulation.GetOperations().front()),
                      std::prev(byVersion.upper_bound(version))->second)
                << question;
    }
}

/// What can't be kept as it was is told, and the job can be saved again.
TEST(OldSimulationFiles, MayHaveToolsThatCantExist)
{
    using Point = cadcam::vxTPoint2d<double>;
    constexpr std::uint32_t Version = 32;
    const std::string rest = ToBytes(5, 0.01, B); // number, tolerance, comment
    const std::string arbor = ToBytes(1, 2, Point{7, 0}, Point{7, 11});
    const std::string holder = ToBytes(1, 2, Point{25, 0}, Point{25, 30});
    const std::string narrowMill = ToBytes(16, 1, 6.0, 5.0, 1, 10.0, 20.0, 40.0) + arbor + holder;
    const std::string noTool = ToBytes(9999);
    // Both tools are followed by the same closing fields, even the one that has nothing but its
    // type.
    const vxRovanSimulation simulation = Read(MakeFile(Version, ToBytes(Two) + narrowMill + rest + noTool + rest));

    const auto& tools = simulation.GetOperations().front().GetTools();
    ASSERT_EQ(tools.size(), 2U);
    // The holder's profile runs from height 0 to 30, and it is kept although the mill under it is
    // changed.
    EXPECT_NEAR(tools[0].GetTool()->GetHolder().GetSolid().GetHeight(), 30, 1e-9);
    // The second tool stays in the list as one without length, so the number of tools is still
    // that of the file.
    EXPECT_EQ(tools[1].GetTool()->GetPartsLength(cadcam::ToolParts::All), 0);
    // Just one warning is expected, for the mill; the missing tool adds none.
    EXPECT_EQ(simulation.GetOperationsProgramme().GetWarningMessages(),
              std::vector{GetText(cadcam::LostData::TaperMillWidened)});

    std::ostringstream saved;
    misc::vxStdOutputStream stream(&saved);
    vxRovanSerializer(stream) << simulation;
    // The stream is flushed before its text is taken, so that no bytes are still held back.
    stream.Flush();
    // Read also checks that the saved bytes are used up, so this covers more than the number of
    // tools.
    EXPECT_EQ(Read(saved.str()).GetOperations().front().GetTools().size(), 2U);
}

TEST(OldSimulationFiles, ThatNobodyKnowsAreRefused)
{
    // Versions next to the known range, 3 to 2003, and far from it. The largest doesn't fit a
    // signed 32-bit number, where it would turn negative and pass a check for the upper bound
    // alone.
    for (const std::uint32_t version : {0U, 2U, 2004U, 4'000'000'000U})
        EXPECT_THAT([&] { Read(ToBytes(version, true, true)); }, tests::Raises(2335)) << version;
}
