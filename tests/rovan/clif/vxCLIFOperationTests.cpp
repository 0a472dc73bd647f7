/*
 * Settles which properties of an operation, and of the programme that holds operations, take part
 * in equality. Both are tested alike: a filled object is copied, one setter is applied to the
 * copy, and the table says whether the copy must now differ. Beside that, the tests cover the
 * splitting of header names into words, the names and matrices taken out of transformation
 * containers, and what remains after a move or a move onto itself.
 */
#include <rovan/clif/programme/vxCLIFOperationsProgramme.h>
#include <rovan/clif/vxCLIFStopCommand.h>

#include <gtest/gtest.h>

#include <functional>
#include <limits>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using Defines = vxRovanOperationDefines;
using Operation = vxCLIFOperation;
using Programme = vxCLIFOperationsProgramme;
using Synchronization = vxCLIFOperationsSynchronizationData;

Operation MakeOperation(const vxstring& header = u"X Y \"Tool axis\"")
{
    Operation operation;
    operation.SetHeaderAxisNames(header);
    operation.SetOperationComment(u"Drill the holes");
    // The empty entry makes comparisons pass over a null command as well as a real one.
    operation.SetCommands({MakeAutoPointer<vxCLIFStopCommand>(), nullptr});
    // The single entry is needed by the spindle cases below, which change element 0. It starts
    // with true, so setting it to false is a real change.
    operation.SetSpindleInformation({Operation::SpindleInformation(true)});
    return operation;
}

TEST(vxCLIFOperation, ComparesItsHeaderWordByWord)
{
    // Blanks separate words and their number does not matter, but quotes hold words together:
    // without them Tool and axis are two words, which makes four instead of three. Order and case
    // count.
    const struct
    {
        const char16_t* header;
        bool isEqual;
    } cases[] = {
        {u"  X   Y \"Tool axis\" ", true},
        {u"X Y Tool axis", false},
        {u"X Y \"Tool axis", true}, // an open quote reaches to the end
        {u"Y X \"Tool axis\"", false},
        {u"x Y \"Tool axis\"", false},
    };
    for (const auto& [header, isEqual] : cases)
        EXPECT_EQ(MakeOperation(header) == MakeOperation(), isEqual) << vxstring(header).ToAscii();
}

TEST(vxCLIFOperation, ComparesWhatMakesTheJob)
{
    // Two of the changes below capture this by reference, so it has to live as long as the table
    // does.
    const vxTransformationContainer transform(u"Table", {}, true, false);
    // A row with counts set to true must make the operations unequal. For commands, the list is
    // compared entry by entry: a new stop command equals the old one, while an empty entry in its
    // place does not, even though the number of entries is the same. Of the spindle, whether it is
    // maintained counts and its turning mode does not.
    const struct
    {
        const char* name;
        std::function<void(Operation&)> change;
        bool counts;
    } cases[] = {
        {"comment columns", [](Operation& other) { other.SetCommentColumns(u"c"); }, false},
        {"number", [](Operation& other) { other.SetOperationNumber(1); }, true},
        {"comment", [](Operation& other) { other.SetOperationComment(u""); }, true},
        {"unique id", [](Operation& other) { other.SetOperationUniqueId(1); }, true},
        {"parent", [](Operation& other) { other.SetOperationParent(1); }, true},
        {"tools", [](Operation& other) { other.SetTools({cadcam::vxEnrichedTool()}); }, true},
        {"tool lengths", [](Operation& other) { other.SetCustomToolLengthCompensationValues({{u"T", 1}}); }, true},
        {"mountings", [](Operation& other) { other.SetMountings({Defines::Mounting()}); }, true},
        {"tool jobs", [](Operation& other) { other.SetToolJobs({Defines::ToolJob()}); }, true},
        {"spindle kept",
         [](Operation& other) { other.GetSpindleInformation()[0].SetMaintainAcrossOperations(false); },
         true},
        {"clockwise spindle",
         [](Operation& other)
         { other.GetSpindleInformation()[0].SetMode(Defines::TurningSpindleMode::TurningClockwise); },
         false},
        {"transforms", [&](Operation& other) { other.SetTransforms({transform}); }, true},
        {"relative transforms", [&](Operation& other) { other.SetRelativeTransforms({transform}); }, true},
        {"threshold", [](Operation& other) { other.SetMachineAxisInterpolationThresholdAngle(1); }, true},
        {"previous axes", [](Operation& other) { other.UsePreviousOperationAxesAsReference(); }, true},
        {"fewer commands", [](Operation& other) { other.SetCommands({nullptr}); }, true},
        {"empty commands", [](Operation& other) { other.SetCommands({nullptr, nullptr}); }, true},
        {"equal commands",
         [](Operation& other) { other.SetCommands({MakeAutoPointer<vxCLIFStopCommand>(), nullptr}); },
         false},
        {"warnings", [](Operation& other) { other.SetWarningMessages({u"w"}); }, false},
        {"posting", [](Operation& other) { other.SetPostConfig({u"p", u"", u""}); }, true},
        {"old posting", [](Operation& other) { other.SetCustomPostingConfiguration(u"p"); }, false},
        {"initialisation", [](Operation& other) { other.AddToInitializationBlock(nullptr); }, false},
        {"meshes", [](Operation& other) { other.SetMeshReplacements({{{u"Table", nullptr}, true}}); }, false},
        {"columns", [](Operation& other) { other.SetMovePresentationFormat({{u"MOVE", {}}}); }, true},
        {"zero points", [](Operation& other) { other.SetWorkCoordinatePoint(Defines::WorkCoordinatePoint()); }, false},
    };
    const Operation operation = MakeOperation();
    for (const auto& [name, change, counts] : cases)
    {
        // Each case starts from a new copy. Moving it onto itself first must lose nothing, or the
        // changes after it would be judged against a damaged operation. A change to the copy must
        // also not reach the original, or the rows that count would still compare equal.
        Operation other = operation;
        Operation& same = other;
        other = std::move(same);
        EXPECT_EQ(other, operation) << "moved onto itself";
        change(other);
        EXPECT_EQ(other == operation, !counts) << name;
    }
}

TEST(vxTransformationContainer, GivesNamesAndMatrices)
{
    cadcam::vxMatrix<double, 4, 4> matrix;
    matrix[3] = 7;
    const vxTransformationContainer container(u"Table", matrix, true, false);
    // The same container given twice yields two entries, so duplicates are kept; only name and
    // matrix are passed on, not the two flags.
    EXPECT_EQ(vxTransformationContainer::ExtractTransformsVector({container, container}),
              (vxRovanCADCAMInputOperation::Transforms{{u"Table", matrix}, {u"Table", matrix}}));

    // With NaN inside, a container still equals itself because it is the same object, while its
    // copy is compared by elements and differs.
    matrix[0] = std::numeric_limits<double>::quiet_NaN();
    const vxTransformationContainer broken(u"Table", matrix, true, false);
    EXPECT_TRUE(broken == broken);
    EXPECT_FALSE(broken == vxTransformationContainer(broken));
}

TEST(vxCLIFOperationsProgramme, ComparesWhatMakesTheJob)
{
    // Makes a new object at each call, so two calls with the same text can be equal only by
    // content. The text of the move is the one thing that varies.
    const auto synchronize = [](const char16_t* move)
    {
        return MakeAutoPointer<Synchronization>(Synchronization::Streams{{2, {5}}, {1, {6}}},
                                                Synchronization::StreamsSyncMarkers{{{2, {5, {1, move}}}}});
    };
    Programme programme({MakeOperation()});
    EXPECT_EQ(programme.GetCurrentCLVersion(), 1);
    EXPECT_TRUE(programme.GetUnits().IsNull());
    // Set before the table is run: without streams here, removing them would change nothing and
    // that row would fail.
    programme.SetSynchronizationData(synchronize(u"a"));
    // Taking the streams away and replacing them with an empty set are tested separately, since a
    // null pointer and an object without entries take different ways through a comparison.
    const struct
    {
        const char* name;
        std::function<void(Programme&)> change;
        bool counts;
    } cases[] = {
        {"operations", [](Programme& other) { other.SetOperations({}); }, true},
        {"units",
         [](Programme& other)
         { other.SetUnits(MakeAutoPointer<measures::vxUnitsFactory::Units>(measures::vxUnitsFactory::Inch)); },
         true},
        {"equal streams", [&](Programme& other) { other.SetSynchronizationData(synchronize(u"a")); }, false},
        {"text of a move", [&](Programme& other) { other.SetSynchronizationData(synchronize(u"b")); }, true},
        {"no streams", [](Programme& other) { other.SetSynchronizationData(nullptr); }, true},
        {"empty streams",
         [](Programme& other)
         {
             other.SetSynchronizationData(
                 MakeAutoPointer<Synchronization>(Synchronization::Streams(), Synchronization::StreamsSyncMarkers()));
         },
         true},
        {"version", [](Programme& other) { other.SetCurrentCLVersion(2); }, false},
        {"warnings", [](Programme& other) { other.SetWarningMessages({u"w"}); }, false},
        {"initialisation", [](Programme& other) { other.AddToInitializationBlock(nullptr); }, false},
    };
    for (const auto& [name, change, counts] : cases)
    {
        Programme other = programme;
        change(other);
        EXPECT_EQ(other == programme, !counts) << name;
    }

    const Programme copy = programme;
    Programme& same = programme;
    programme = std::move(same);
    EXPECT_EQ(programme, copy) << "moved onto itself";

    // The operations go over to the new programme and leave an empty list behind, whereas the
    // synchronization data can be reached from both afterwards.
    const Programme taken = std::move(programme);
    EXPECT_TRUE(programme.GetOperations().empty());
    EXPECT_EQ(programme.GetSynchronizationData(), taken.GetSynchronizationData());
}

} // namespace
