/*
 * Checks that settings, machines and logs survive being written and read, and that older layouts
 * are still understood. ToBytes and FromBytes do the round trips in memory, with a version
 * choosing the layout where needed. Binary post definitions are put together by hand from a
 * marker, a version and the fields that belong to it. The log tests work on files: one unpacks a
 * log and takes its records in the order of writing, the other counts the logs that a settings
 * file brings about.
 */
#include <post/records/binarypostdefinition.h>
#include <post/records/postedtoolpathrecords.h>
#include <post/records/postinglog.h>

#include <post/machines/machinekinds.h>
#include <post/vxPostException.h>

#include <cadcam/streams/toolpathrecords.h>
#include <cadcam/streams/toolrecords.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/pack/vxCompressedFile.h>

#include <tests/post/toolpaths/ToolpathJudge.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/Records.h>

namespace
{

using namespace post;
using tests::FromBytes;
using tests::ToBytes;
using Parameters = misc::vxAutoPointer<vxQDLParam>;
using Point = vxMachDef::Point;
using Machine = misc::vxAutoPointer<vxMachDef>;

TEST(settingrecordsTest, GiveParametersAgain)
{
    vxQDLParam parameters(measures::vxUnitsFactory::Inch);
    parameters.poleHandling = vxQDLParam::LinearInterpolation;
    parameters.machineLimits = vxQDLParam::AllLimits;
    parameters.solutionForStartTranslation = vxQDLParam::UseCustom;
    parameters.customStartTranslation = {0, 1, 0};
    parameters.retractAndRewindAngleStep = 7;
    parameters.SetPoleAngleTolDegree(0.5);
    const std::string bytes = ToBytes(parameters);
    // Together 137 bytes. If a field were added or left out on both sides, reading and writing
    // would still agree with each other, but the size would change.
    EXPECT_EQ(bytes.size(), 4 + 15 + 11 * 8 + 6 + 24); // units, flags, numbers, choices, a direction
    EXPECT_EQ(*FromBytes<Parameters>(bytes), parameters);
}

/// In which few fields stood for many.
TEST(settingrecordsTest, UnderstandOldParameters)
{
    // At this place the older layout below has a flag, whose true comes out as AllLimits.
    const char all = 3;
    const std::string first = ToBytes(1, true, false, 120.0, 3.0, 5.0);
    const std::string limits = ToBytes(100.0, 0.02);
    const std::string start = ToBytes(0.001, char{1}, char{1}, 90.0);
    // Version 15 has fewer fields than the later layouts. What it lacks gets a value on reading,
    // such as the tolerance 0.57.
    const Parameters oldest =
        FromBytes<Parameters>(ToBytes(true, true, false, 120.0, 3.0, 5.0, true, 100.0), {.version = 15});
    EXPECT_EQ(oldest->GetPoleAngleTolDegree(), 0.57);
    EXPECT_EQ(oldest->machineLimits, vxQDLParam::NoLimits);
    EXPECT_EQ(oldest->poleHandling, vxQDLParam::FreezeAngleAroundPole);
    EXPECT_FALSE(oldest->interpolationRapidRateDistEnable);

    const Parameters smoothed = FromBytes<Parameters>(
        first + ToBytes(true) + limits + ToBytes(true) + start + ToBytes(true, false, true), {.version = 163});
    EXPECT_EQ(smoothed->machineLimits, vxQDLParam::AllLimits);
    EXPECT_EQ(smoothed->poleHandling, vxQDLParam::LinearInterpolation);
    EXPECT_EQ(smoothed->interpolationRapidRateDist, 5);
    EXPECT_EQ(smoothed->retractAndRewindAngleStep, 3);

    const std::string newer =
        first + ToBytes(false) + limits + ToBytes(all) + start +
        ToBytes(true, char{3}, false, char{1}, true, 1e-9, true, false, true, false, 4.0, 6.0, true);
    // The same bytes are read under both versions: 397 leaves the rapid distance disabled and 398
    // enables it, so the change of meaning lies exactly between them.
    const Parameters fixed = FromBytes<Parameters>(newer, {.version = 397});
    EXPECT_FALSE(fixed->interpolationRapidRateDistEnable);
    EXPECT_TRUE(FromBytes<Parameters>(newer, {.version = 398})->interpolationRapidRateDistEnable);
}

/// A machine is the same when it takes the same axis values for the same places.
TEST(settingrecordsTest, GiveMachinesAgain)
{
    tests::RandomPoses poses;
    for (const auto& [name, machine] : tests::MakeMachines())
    {
        if (machine->GetLinearAxes().AreCarried())
            continue; // the file doesn't tell
        const std::string bytes = ToBytes(*machine);
        const Machine again = FromBytes<Machine>(bytes);
        // Writing the machine again has to give the same bytes; the pose below then shows that
        // they also mean the same movement.
        EXPECT_EQ(ToBytes(*again), bytes) << name;
        EXPECT_EQ(again->GetMachineType(), machine->GetMachineType()) << name;
        const auto angles = poses.PickAngles(*machine);
        const auto values = poses.PickPoint();
        const auto tip = tests::PlaceTool(*machine, 100, values, angles).tip;
        EXPECT_LT(GetLength(tests::PlaceTool(*again, 100, values, angles).tip - tip), 1e-9) << name;
    }
    EXPECT_THAT([] { return FromBytes<Machine>(ToBytes(1, 5)); },
                tests::Raises<vxPostException>(codes::UnknownMachineType));
    // The 500 zero bytes keep the input from running out, so that the error comes from the number
    // 4 and not from a missing field.
    EXPECT_THAT([] { return FromBytes<Machine>(ToBytes(1, 2, 4) + std::string(500, '\0')); },
                tests::Raises<vxPostException>(codes::UnknownMachineType));
}

/// An early five-axis machine: rotation type, spindle, the directions, points and limits of its axes.
std::string MakeOldMachine(const Point& spindle, const Point& first, const Point& second)
{
    // The limits come as both minimums, then both maximums, so the second axis runs from -20 to
    // 20.
    return ToBytes(2, spindle, first, second, Point(), Point(), -10.0, -20.0, 10.0, 20.0);
}

TEST(binarypostdefinitionTest, IsReadInItsVersion)
{
    using cadcam::LostData;
    const auto read = [](const std::string& bytes)
    {
        std::istringstream source(bytes);
        misc::vxStdInputStream stream(&source);
        return ReadBinaryPostDefinition(stream);
    };
    const Point x{1, 0, 0};
    const Point z{0, 0, 1};
    const std::string marker = "KVR ";
    // Six names, each with its length before it. The five-axis machine keeps the first five, and W
    // is dropped.
    const std::string names = ToBytes(6) + ToBytes(1) + "X" + ToBytes(1) + "Y" + ToBytes(1) + "Z" + ToBytes(1) + "C" +
                              ToBytes(1) + "B" + ToBytes(1) + "W";

    const auto oldest = read(marker + ToBytes(3) + MakeOldMachine(z, z, x) + names);
    EXPECT_EQ(oldest.axisNames, (std::vector<misc::vxstring>{u"X", u"Y", u"Z", u"C", u"B"}));
    EXPECT_EQ(oldest.machine->GetRotaryAxes()[1].maximum, 20);
    EXPECT_EQ(oldest.dynamics, vxMachDynamics());
    EXPECT_TRUE(oldest.lostData.empty());

    // The second axis, z, lies along the spindle here. Exchanging the two is enough to make the
    // machine valid, and the change is listed in lostData.
    const auto exchanged = read(marker + ToBytes(3) + MakeOldMachine(z, x, z) + names);
    EXPECT_EQ(exchanged.lostData, std::vector{LostData::RotaryAxesExchanged});
    EXPECT_EQ(exchanged.machine->GetRotaryAxes()[1].direction, x);
    // With both axes along z an exchange wouldn't help; the second is turned until it's at right
    // angles to z.
    const auto turned = read(marker + ToBytes(3) + MakeOldMachine(z, z, z) + names);
    EXPECT_EQ(turned.lostData, std::vector{LostData::SecondRotaryAxisTurned});
    EXPECT_EQ(Dot(turned.machine->GetRotaryAxes()[1].direction, z), 0);

    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = x});
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z", u"A"};
    const vxMachDynamics dynamics(measures::vxUnitsFactory::Inch);
    // In this version two flags come before the machine, and the number 1 after the names is the
    // detection mode.
    const auto newest = read(marker + ToBytes(2003, true, true, machine, axes, 1, dynamics));
    EXPECT_EQ(ToBytes(*newest.machine), ToBytes(machine));
    EXPECT_EQ(newest.axisNames, axes);
    EXPECT_EQ(newest.detectionMode, vxGenericPostDef::DetectionMode::AutodetectSemiautomatic);
    EXPECT_EQ(newest.dynamics, dynamics);

    EXPECT_THAT([&] { return read("BZIP"); }, tests::Raises(5302));
    // These are the neighbours of 3 and 2003, which are read above, so both ends of the accepted
    // versions are checked.
    for (const int version : {2, 2004})
        EXPECT_THAT([&] { return read(marker + ToBytes(version, true, true)); }, tests::Raises<vxcadcamException>(2335))
            << version;
}

/// The log begins with a word of its own; the rest is as any compressed file.
std::string Unpack(const std::string& path)
{
    const std::string packed = tests::ReadBytes(path);
    EXPECT_EQ(packed.substr(0, 5), "BZIP2");
    // The file is written back without its first five bytes, since vxCompressedFile reads from a
    // path. The log at that path is no longer complete afterwards.
    tests::WriteBytes(path, packed.substr(5));
    pack::vxCompressedFile file(path, pack::vxCompressedFile::Mode::Read);
    std::string bytes(file.GetLength(), '\0');
    std::uint64_t count = bytes.size();
    file.Read(bytes.data(), count);
    EXPECT_EQ(count, bytes.size());
    return bytes;
}

TEST(postinglogTest, HoldsWhatWasPosted)
{
    std::mt19937 random{3};
    const std::string path = testing::TempDir() + "postinglogTest.qdl";
    for (const auto& [name, machine] : tests::MakeMachines())
    {
        if (machine->GetLinearAxes().AreCarried())
            continue;
        const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        const auto solver = MakePoseSolver(*machine, setup);
        const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 20, 2, random);
        const PostedSteps steps = PostToolpath(toolpath, *solver, {});
        // Each machine writes to the same path, over the file that Unpack left there.
        WritePostingLog(path, toolpath, *solver, {}, steps);

        std::istringstream source(Unpack(path));
        misc::vxStdInputStream stream(&source);
        cadcam::RecordReader reader(stream);
        // Each Take moves the reader on, so these calls have to follow the order of the log;
        // leaving one out would shift what comes after.
        EXPECT_EQ(reader.Take<std::uint32_t>(), 0x204C4451) << name;
        EXPECT_EQ(reader.Take<std::uint32_t>(), 2003);
        EXPECT_TRUE(reader.Take<bool>() && reader.Take<bool>());
        EXPECT_EQ(ToBytes(*reader.Take<Machine>()), ToBytes(solver->GetMachine()));
        for (int mode = 0; mode < 3; ++mode)
            EXPECT_EQ(reader.Take<std::int32_t>(), 0);
        EXPECT_EQ(reader.Take<cadcam::vxTPoint3d<double>>(), setup.offset);
        EXPECT_EQ(reader.Take<double>(), 80);
        EXPECT_EQ(*reader.Take<Parameters>(), setup.parameters);
        EXPECT_EQ(reader.Take<vxMachDynamics>(), setup.dynamics);
        EXPECT_TRUE(reader.Take<Transform>().IsNull());
        EXPECT_FALSE(reader.Take<bool>());
        EXPECT_EQ(reader.Take<misc::vxAutoPointer<cadcam::vxTool>>()->GetUnits(), machine->GetUnits());
        EXPECT_EQ(reader.Take<cadcam::vxToolPath>().GetMoveCount(), toolpath.GetMoveCount());
        const auto posted = reader.Take<PostedToolpathRecord>();
        ASSERT_EQ(posted.steps.size(), steps.size());
        for (std::size_t index = 0; index < steps.size(); ++index)
            ASSERT_EQ(posted.steps[index], steps[index]) << name << " " << index;
    }
    std::filesystem::remove(path);
}

/// Hosts don't ask for it: a file beside their program does.
TEST(postinglogTest, IsWrittenWhereSettingsSay)
{
    namespace fs = std::filesystem;
    // The link leads to the running test program, so the settings belong in its folder. It exists
    // on Linux.
    const fs::path settings = fs::read_symlink("/proc/self/exe").parent_path() / "QuadrelEngine.ini";
    const fs::path folder = fs::path(testing::TempDir()) / "postinglogTest";
    // Logs left by an earlier run would be counted too.
    fs::remove_all(folder);
    fs::create_directories(folder);
    const vx3axMachDef machine;
    const auto solver = MakePoseSolver(machine, {.parameters = vxQDLParam(machine.GetUnits())});
    // Asks for a log, then counts what is in the folder, so the result depends on the settings in
    // place at that moment.
    const auto countLogs = [&]
    {
        WriteEngineDebugLog({}, *solver, {}, {});
        return std::distance(fs::directory_iterator(folder), fs::directory_iterator());
    };
    // Nothing is written without a settings file, nor with one that has the section but no
    // LogFilesLocation.
    EXPECT_EQ(countLogs(), 0);
    tests::WriteBytes(settings, "[DebugEngine]\r\nOther=1\r\n");
    EXPECT_EQ(countLogs(), 0);
    tests::WriteBytes(settings, "[DebugEngine]\r\nLogFilesLocation=" + folder.string() + "\r\n");
    EXPECT_EQ(countLogs(), 1);
    // Left in place, the file would still be there for the next run, whose first count expects no
    // settings.
    fs::remove(settings);
    fs::remove_all(folder);
}

} // namespace
