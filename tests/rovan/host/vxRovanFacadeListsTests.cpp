/*
 * Checks the texts of the move list and the colour schemes that the facade offers to its host.
 * Titles come from GetMoveListColumns and the texts of one move from GetMoveListTextRow, and both
 * must agree on how comments are split into columns. The tests load small jobs, step to the second
 * move and compare whole rows, joined into one string. The last two look at what a change of
 * precision or colours sets off.
 */
#include <tests/rovan/host/FrameCounter.h>
#include <tests/rovan/host/Host.h>
#include <tests/rovan/multistream/merge/StreamProgramme.h>

#include <gtest/gtest.h>

#include <array>

namespace
{

using tpgraphic::vxToolpathColorScheme;
using Texts = std::vector<misc::vxstring>;

// Ends every text with a bar, so that an empty column still shows: T1, nothing and rough become
// T1||rough|.
std::string Join(const Texts& texts)
{
    std::string joined;
    for (const misc::vxstring& text : texts)
        joined += text.ToAscii() + "|";
    return joined;
}

TEST(vxRovanFacadeLists, MovesAreTexts)
{
    tests::Host host("mill3");
    // Without a job the end is all there is to ask about, and it has no comment columns instead of
    // raising an error.
    EXPECT_EQ(host.facade.GetMoveListCommentColumns(host.facade.GetOperationsEnd()), 0U);
    host.Load(tests::sampleJobs[0]);

    const auto operation = host.facade.GetOperationsBegin();
    Texts texts;
    host.facade.GetMoveListColumns(texts, operation);
    EXPECT_EQ(Join(texts), "X|Y|Z|");
    EXPECT_EQ(host.facade.GetMoveListCommentColumns(operation), 0U);

    auto move = operation->GetComplexMoveListBegin();
    move++;
    host.facade.SetMoveListTextPrecision(2);
    host.facade.GetMoveListTextRow(texts, operation, move, false);
    // The row begins with the number of the move, for which GetMoveListColumns has no title: three
    // titles, but four texts.
    EXPECT_EQ(Join(texts), "2|50.00|0.00|-50.00|");
    host.facade.GetMoveListTextRow(texts, operation, move, true);
    EXPECT_EQ(texts.size(), 11U);

    // A refused call must leave the texts alone, so the eleven from the last good call have to be
    // there still.
    const Texts before = texts;
    EXPECT_THROW(host.facade.GetMoveListTextRow(texts, host.facade.GetOperationsEnd(), move, true), misc::vxException);
    EXPECT_THROW(host.facade.GetMoveListTextRow(texts, operation, operation->GetComplexMoveListEnd(), true),
                 misc::vxException);
    EXPECT_EQ(texts, before);
}

TEST(vxRovanFacadeLists, CommentsHaveColumnsOfTheirOwn)
{
    // Titles of the operation are used if it has some. Otherwise a name in the header that is no
    // axis becomes one, as Note in "Y Note X", and failing that the columns are numbered, as many
    // as the comment has texts. A blank title makes no column, a separator at the end adds none,
    // quotes are taken off, and an empty text in the middle keeps its place.
    const struct
    {
        misc::vxstring titles;
        misc::vxstring header;
        misc::vxstring comment;
        std::string columns;
        std::string row;
    } cases[] = {
        {u"Tool<EOC>Comment<EOC>", {}, u"T1<EOC>first cut", "Tool|Comment|X|Y|Z|", "2|T1|first cut|50.0|0.0|-50.0|"},
        {{}, {}, u"\"G1 X50 Y0\"<EOC>", "Comment 1|X|Y|Z|", "2|G1 X50 Y0|50.0|0.0|-50.0|"},
        {{}, u"Y Note X", u"a b c", "Note|Y|X|", "2|a b c|0.0|50.0|"},
        {u" <EOC>", {}, {}, "X|Y|Z|", "2|50.0|0.0|-50.0|"},
        {u"Tool<EOC>D<EOC>Note", {}, u"T1<EOC><EOC>rough", "Tool|D|Note|X|Y|Z|", "2|T1||rough|50.0|0.0|-50.0|"},
        {{}, {}, u"T1<EOC><EOC>rough", "Comment 1|Comment 2|Comment 3|X|Y|Z|", "2|T1||rough|50.0|0.0|-50.0|"},
    };
    tests::Host host("mill3");
    host.facade.SetMoveListTextPrecision(1);
    for (const auto& each : cases)
    {
        auto operations = tests::MakeOperations(tests::sampleJobs[0]);
        for (vxRovanCADCAMInputOperation& operation : operations)
        {
            operation.SetCommentColumns(each.titles);
            operation.SetHeaderAxisNames(each.header);
            for (vxEnrichedPostedMove& move : *operation.GetEnrichedPostedTP())
                move.SetComment(each.comment);
        }
        host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
        const auto operation = host.facade.GetOperationsBegin();
        auto move = operation->GetComplexMoveListBegin();
        move++;
        Texts texts;
        host.facade.GetMoveListColumns(texts, operation);
        EXPECT_EQ(Join(texts), each.columns);
        // A header also sets the order of the axes and may leave one out: the third case has Y
        // before X, and no Z.
        EXPECT_EQ(operation->GetAxisOrder(), each.header.empty() ? u"X<EOC>Y<EOC>Z<EOC>" : u"Y<EOC>X");
        host.facade.GetMoveListTextRow(texts, operation, move, false);
        EXPECT_EQ(Join(texts), each.row);
    }
}

/// Each column has the texts of both channels, and those of its own title.
TEST(vxRovanFacadeLists, ChannelsShareTheColumnsOfComments)
{
    // Texts of both channels are joined with a plus, and an empty one adds none: nothing and T2
    // give T2. A separator within quotes stays in the text. In the last case the titles decide and
    // not the places: T2 is the second text of its channel, but goes under Tool, which is the
    // first column.
    const struct
    {
        std::array<misc::vxstring, 2> titles;
        std::array<misc::vxstring, 2> comments;
        std::string columns;
        std::string row;
    } cases[] = {
        {{}, {u"a", u"b"}, "Comment 1|X|Z2|", "2|a+b|1.0|-1.0|"},
        {{}, {u"T1<EOC>a", u"T2<EOC>\"b<EOC>\""}, "Comment 1|Comment 2|X|Z2|", "2|T1+T2|a+b<EOC>|1.0|-1.0|"},
        {{}, {u"", u"T2<EOC><EOC>c"}, "Comment 1|Comment 2|Comment 3|X|Z2|", "2|T2||c|1.0|-1.0|"},
        {{u"Tool<EOC>Note", u"Tool<EOC>Note"}, {u"T1<EOC>a", u"T2<EOC>b"}, "Tool|Note|X|Z2|", "2|T1+T2|a+b|1.0|-1.0|"},
        {{u"Tool<EOC>Note", u"Part<EOC>Tool"},
         {u"T1", u"shaft<EOC>T2"},
         "Tool|Note|Part|X|Z2|",
         "2|T1+T2||shaft|1.0|-1.0|"},
    };
    tests::Host host("millturn");
    host.facade.SetMoveListTextPrecision(1);
    for (const auto& each : cases)
    {
        std::vector operations = {tests::MakeStreamOperation(1, {u"X"}, {{0, {0}}, {1, {1}}}),
                                  tests::MakeStreamOperation(2, {u"Z2"}, {{0, {0}}, {1, {-1}}})};
        for (std::size_t channel = 0; channel < operations.size(); ++channel)
        {
            operations[channel].SetCommentColumns(each.titles[channel]);
            for (vxEnrichedPostedMove& move : *operations[channel].GetEnrichedPostedTP())
                move.SetComment(each.comments[channel]);
        }
        host.facade.LoadOperationsProgramme(
            tests::MakeStreamProgramme({operations.begin(), operations.end()}, {{1, {1}}, {2, {2}}}), nullptr);
        const auto operation = host.facade.GetOperationsBegin();
        auto move = operation->GetComplexMoveListBegin();
        move++;
        Texts texts;
        host.facade.GetMoveListColumns(texts, operation);
        EXPECT_EQ(Join(texts), each.columns);
        host.facade.GetMoveListTextRow(texts, operation, move, false);
        EXPECT_EQ(Join(texts), each.row);
        host.facade.GetMoveListTextRow(texts, operation, move, true);
        // The long row has its further columns in front, so the tail is compared. Here substr(1)
        // drops the number of the move and keeps the bar after it.
        EXPECT_TRUE(Join(texts).ends_with(each.row.substr(1))) << Join(texts);
    }
}

TEST(vxRovanFacadeLists, ShowAnotherPrecisionAtOnce)
{
    vxRovanStartUpParams params;
    params.SetEmbeddedMoveListDisplayEnabled(true);
    tests::Host host("mill3", params);
    host.Load(tests::sampleJobs[0]);
    host.facade.GetViewService().SetSceneSize(300, 200);
    // Registered after the load and the new scene size, so that the count holds just the frame
    // that the precision brings.
    const auto frames = misc::MakeAutoPointer<tests::FrameCounter>();
    host.facade.RegisterNotificationHandler(frames);
    host.facade.SetMoveListTextPrecision(1);
    EXPECT_EQ(frames->count, 1);
}

TEST(vxRovanFacadeLists, HandlersHearOfNewColours)
{
    struct Listener final : vxRovanPluginNotificationHandler
    {
        void OnToolColorSchemeChanged() override { heard += "tools "; }
        void OnOperationColorSchemeChanged() override { heard += "operations "; }

        std::string heard;
    };
    tests::Host host("mill3");
    const auto listener = misc::MakeAutoPointer<Listener>();
    host.facade.RegisterNotificationHandler(listener);
    host.facade.UpdateToolPathColorScheme();
    EXPECT_EQ(listener->heard, "") << "there are no operations";

    const auto tools = host.facade.GetToolpathColorScheme(vxToolpathColorScheme::Toolnumber);
    tools->Clear();
    host.facade.SetOperationColorScheme(tools);
    // The exchange empties the record, so that the next check sees only what was heard since this
    // one.
    EXPECT_EQ(std::exchange(listener->heard, {}), "operations ");
    EXPECT_TRUE(host.facade.GetToolpathColorScheme(vxToolpathColorScheme::Toolnumber)->Empty());
    host.facade.SetToolColorScheme(*tools);
    EXPECT_EQ(std::exchange(listener->heard, {}), "tools ");

    host.Load(tests::sampleJobs[0]); // of two operations
    host.facade.UpdateToolPathColorScheme();
    // The update gives the scheme one entry for each operation of the job.
    EXPECT_EQ(host.facade.GetToolpathColorScheme(vxToolpathColorScheme::Operationnumber)->Size(), 2U);
}

} // namespace
