/*
 * Builds presentation parameter files byte by byte for each version the reader knows and checks
 * what is read from them. MakeFile lists the pieces in file order with the versions that have
 * them, Join strings together those of one version, and ReadVersion or ReadFile turns them into
 * parameters, without or with a header. Further tests write parameters and read them back, and
 * damage files to see them refused.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/presentation/paramsrecord.h>
#include <rovan/presentation/vxRovanPresentationParamsBinInput.h>
#include <rovan/presentation/vxRovanPresentationParamsBinOutput.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

#include <functional>
#include <limits>
#include <set>

namespace
{

using tests::ToBytes;
using Params = vxRovanPresentationParams;

// The last version that is read; 2004 is refused.
constexpr std::uint32_t NewestVersion = 2003;
constexpr std::uint32_t Marker = 0x4C4757A0;
// For texts whose content no test looks at.
const misc::vxstring A = u"a";

/// Bytes that the versions from the first to the last one have.
struct Piece
{
    // Both ends belong to the range.
    std::uint32_t first;
    std::uint32_t last;
    std::string bytes;
};

Piece Since(std::uint32_t first, const std::string& bytes)
{
    return {first, NewestVersion, bytes};
}

/// A value in each field that is neither its default nor that of its neighbours.
std::vector<Piece> MakeFile()
{
    const misc::vxColor red(1, 0, 0);
    // Nine doubles and six floats. Versions from 1113 on have four of these in a row, the older
    // ones a single one.
    const std::string camera =
        ToBytes(1.0, 2.0, 3.0, 4.0, 5.0, 6.0, 0.0, 0.0, 1.0, -1.0F, 1.0F, 2.0F, -2.0F, 0.0F, 9.0F);
    const std::string binding(6, '\1');
    // Repeats the six bytes of a binding: a count of 3 gives 18 bytes.
    const auto bindings = [&](std::size_t count)
    {
        std::string all;
        for (; count > 0; --count)
            all += binding;
        return all;
    };
    const std::string view = ToBytes(2, false, 0, 2, false, 0);
    // The order is that of the file and has to stay so, because the bytes carry no names: a piece
    // at the wrong place shifts everything after it. A field that changed its form has one piece
    // ending where the next begins. Version 412 still has a single flag for "all the way", version
    // 413 has a number and a flag instead.
    return {Since(3, ToBytes(misc::vxstring(u"m.xml"), true, A, A, A, A)),
            Since(249, ToBytes(A)),
            Since(245, ToBytes(A)),
            Since(3, ToBytes(true, 2)), // inches
            Since(3, ToBytes(true)),    // checks
            {3, 412, ToBytes(true)},    // all the way
            Since(413, ToBytes(2, true)),
            Since(424, ToBytes(false)),
            Since(413, ToBytes(0.0, 7.0)),
            Since(855, ToBytes(true, false)),
            Since(993, ToBytes(false)),
            Since(251, ToBytes(0.25, 0.5)),
            Since(3, ToBytes(0.75, true)),
            Since(3, camera),
            Since(1113, camera + camera + camera),
            Since(3, ToBytes(red)),
            {3, 442, ToBytes(false)},
            Since(443, ToBytes(2, 3, misc::vxstring(u"b.png"), A)),
            Since(3, ToBytes(2, red, red, 8, 30.0)),
            {3, 838, bindings(26 + 6)},
            {278, 838, bindings(1)},
            {223, 838, bindings(3)},
            {259, 838, bindings(3)},
            {349, 838, bindings(1)},
            {732, 838, bindings(1)},
            Since(3, ToBytes(misc::vxstring(u"caption"))),
            Since(171, ToBytes(false)),
            Since(822, ToBytes(true)),
            Since(171, ToBytes(false)),
            Since(177, ToBytes(3, 4)),
            Since(1090, ToBytes(true, false, 2.5)),
            Since(363, ToBytes(true, 3)),
            Since(177, ToBytes(700U)),
            Since(738, ToBytes(5)),
            Since(459, ToBytes(false, 3U)),
            Since(179, view),
            Since(1074, ToBytes(2)),
            Since(179, ToBytes(true)),
            Since(690, ToBytes(true, true)),
            Since(694, ToBytes(false, false)),
            Since(201, ToBytes(false)),
            {755, 854, ToBytes(false)},
            {256, 280, ToBytes(true, 1.0F)},
            Since(281, ToBytes(3U)),
            {380, 412, ToBytes(true)},
            Since(381, ToBytes(misc::vxstring(u"c:\\other.ini"))),
            Since(537, ToBytes(true, true)),
            Since(579, ToBytes(9.0)),
            Since(537, ToBytes(true, 1.0, 2.0, 3.0)),
            {537, 643, ToBytes(1U)},
            Since(756, ToBytes(true, 3, red)),
            Since(917, ToBytes(25)),
            Since(980, ToBytes(6.0)),
            Since(926, ToBytes(true)),
            Since(987, ToBytes(1)),
            Since(1104, ToBytes(0)),
            Since(1044, ToBytes(false)),
            Since(1088, ToBytes(2)),
            Since(1096, ToBytes(true, 4)),
            Since(1096, view + ToBytes(2, true, true) + view + ToBytes(2, false, true)),
            Since(1096, view + ToBytes(2, false, true) + view + ToBytes(2, false, true)),
            Since(1105, ToBytes(true))};
}

// For version 442 this takes the flag that ends there and leaves out the four background values
// that begin with 443.
std::string Join(const std::vector<Piece>& pieces, std::uint32_t version)
{
    std::string bytes;
    for (const Piece& piece : pieces)
        if (version >= piece.first && version <= piece.last)
            bytes += piece.bytes;
    return bytes;
}

// The version is handed over directly, so these bytes need no marker or header.
Params ReadVersion(std::uint32_t version)
{
    return tests::FromBytes<Params>(Join(MakeFile(), version), {.version = version});
}

// Takes a whole file, in which marker and version come first and decide how the rest is read.
Params ReadFile(const std::string& bytes)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    Params params;
    vxRovanPresentationParamsBinInput(stream) >> params;
    return params;
}

std::string WriteFile(const Params& params)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    vxRovanPresentationParamsBinOutput(stream) << params;
    return bytes.str();
}

} // namespace

/// Each field begins or ends somewhere, and all bytes are taken there and in the version before.
TEST(PresentationParams, AreReadFromAllVersions)
{
    // A set, since many pieces share their limits and a version needs to be read just once.
    std::set<std::uint32_t> versions = {NewestVersion};
    for (const Piece& piece : MakeFile())
        versions.insert(
            {piece.first, std::max(piece.first, 4U) - 1, piece.last, std::min(piece.last + 1, NewestVersion)});
    for (const std::uint32_t version : versions)
    {
        SCOPED_TRACE(version);
        const Params params = ReadVersion(version);
        // Caption and tolerance stand far apart in the file, so a piece read with the wrong length
        // before either of them shows up here.
        EXPECT_EQ(params.GetCaption(), u"caption");
        EXPECT_EQ(params.GetTargetTolerance(), 0.75);
        EXPECT_EQ(params.GetCollisionDetectionParameters().GetMode(), vxRovanCollisionDetectionParameters::Dynamic);
    }
}

// Most cases come in pairs on both sides of a limit. Version 578 has no distance yet and gives 0,
// version 579 has one and gives the 9 of the file. The metrics are a switch in version 270, which
// becomes 2, and a number in version 300, which is taken as it is.
TEST(PresentationParams, HaveSoundValuesWhereAFileLacksThem)
{
    struct Case
    {
        const char* name;
        std::uint32_t version;
        // Flags, enumerations and numbers are all returned as a double so that they fit into one
        // table.
        std::function<double(const Params&)> get;
        double value;
    };
    const Case cases[] = {
        {"flat background", 442, [](auto& params) { return params.GetBgType(); }, 0},
        {"image as background", 443, [](auto& params) { return params.GetBgType(); }, 2},
        {"a cube like the cross", 821, [](auto& params) { return params.IsCoordinateSystemCubeEnabled(); }, 0},
        {"a cube of its own", 822, [](auto& params) { return params.IsCoordinateSystemCubeEnabled(); }, 1},
        {"no distance", 578, [](auto& params) { return params.GetToolPartsSafetyDistances().GetThreshold(); }, 0},
        {"a distance", 579, [](auto& params) { return params.GetToolPartsSafetyDistances().GetThreshold(); }, 9},
        {"metrics as a switch", 270, [](auto& params) { return params.GetSimulationMetrics(); }, 2},
        {"metrics as a number", 300, [](auto& params) { return params.GetSimulationMetrics(); }, 3},
        {"one camera", 1112, [](auto& params) { return params.GetCapturedView(1).GetOrthoRight(); }, 0},
        {"four cameras", 1113, [](auto& params) { return params.GetCapturedView(3).GetOrthoTop(); }, 2},
        {"visible fixtures", 1073, [](auto& params) { return params.IsShowFixture(0); }, 1},
        {"the views' own entry counts", 1096, [](auto& params) { return params.IsFocusTool(3); }, 0},
        {"no progress", 755, [](auto& params) { return params.IsScreenPositionForSimProgressEnabled(); }, 0},
        {"steps that are none",
         2003,
         [](auto& params)
         { return params.GetCollisionDetectionParameters().GetInterpolatedCheckingParameters().GetMaxDistance(); },
         1},
    };
    for (const Case& test : cases)
        EXPECT_EQ(test.get(ReadVersion(test.version)), test.value) << test.name;
}

TEST(PresentationParams, ComeBackAsTheyWereWritten)
{
    Params params = ReadVersion(NewestVersion);
    const std::string bytes = WriteFile(params);
    // Comparing the bytes of a second writing covers each field that is written, without naming
    // them one by one.
    EXPECT_EQ(WriteFile(ReadFile(bytes)), bytes);
    // The name in the file made above was c:\other.ini; it isn't carried over.
    EXPECT_EQ(ReadFile(bytes).GetToolpathGraphicIniFileName(), u"gui_settings.ini");

    auto distances = params.GetToolPartsSafetyDistances();
    // Values that aren't finite must not come back from a file. The usual ones take their place, 5
    // for the distance and 0.1 for the tolerance.
    distances.SetThreshold(std::numeric_limits<double>::quiet_NaN());
    params.SetToolPartsSafetyDistances(distances);
    params.Set(params.List().targetTolerance, std::numeric_limits<double>::infinity());
    EXPECT_EQ(ReadFile(WriteFile(params)).GetToolPartsSafetyDistances().GetThreshold(), 5) << "what is usual";
    EXPECT_EQ(ReadFile(WriteFile(params)).GetTargetTolerance(), 0.1);

    params.SetCollControlEnabled(false); // the tolerances aren't there then
    EXPECT_EQ(ReadFile(WriteFile(params)).GetTargetTolerance(), 0.1);
}

TEST(PresentationParams, StayWhenTheyAreMovedFrom)
{
    Params params = ReadVersion(NewestVersion);
    const Params next = std::move(params);
    // The source of a move still has its values and can be written like the target.
    EXPECT_EQ(WriteFile(params), WriteFile(next));
}

TEST(PresentationParams, HaveHeadersOfThreeKinds)
{
    // Both ends of each range: no flags up to 343, two from 344 to 430, one from 431 to 436 and
    // two again from 437 on. A header read with the wrong length would shift the caption.
    const std::pair<std::uint32_t, std::string> cases[] = {{343, ""},
                                                           {344, ToBytes(true, true)},
                                                           {430, ToBytes(true, true)},
                                                           {431, ToBytes(true)},
                                                           {436, ToBytes(true)},
                                                           {437, ToBytes(true, true)},
                                                           {441, ToBytes(true, true)}};
    for (const auto& [version, format] : cases)
        EXPECT_EQ(ReadFile(ToBytes(Marker, version) + format + Join(MakeFile(), version)).GetCaption(), u"caption")
            << version;
}

TEST(PresentationParams, RefuseWhatIsDamaged)
{
    // The bytes are copied into the returned function, as it runs after the argument is gone.
    const auto raise = [](const std::string& bytes) { return [bytes] { (void)ReadFile(bytes); }; };
    const std::string file = ToBytes(Marker, NewestVersion, true, true) + Join(MakeFile(), NewestVersion);
    // One byte in front is enough to move the marker from its place.
    EXPECT_THAT(raise("\1" + file), tests::Raises(0, u"Invalid file, Rovan presentation parameters marker not found."));
    // Version 2 is too old and 2004 too new; both are refused with the same code, even without any
    // content.
    EXPECT_THAT(raise(ToBytes(Marker, 2)), tests::Raises(2335));
    EXPECT_THAT(raise(ToBytes(Marker, 2004, true, true)), tests::Raises(2335));
    // Cut off at any length, down to an empty file, the file is refused rather than filled up with
    // defaults.
    for (std::size_t size = 0; size < file.size(); ++size)
        EXPECT_THROW(raise(file.substr(0, size))(), misc::vxException) << size;

    std::string wrongColor = file;
    const std::string red = ToBytes(misc::vxColor(1, 0, 0));
    // Replaces the first red in the file by a color whose first component is 1.5 instead of 1.
    // Everything around it stays as it was.
    wrongColor.replace(wrongColor.find(red), red.size(), ToBytes(1.5F, 0.0F, 0.0F));
    EXPECT_THROW(raise(wrongColor)(), misc::vxException);
}
