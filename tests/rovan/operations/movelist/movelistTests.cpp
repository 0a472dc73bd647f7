/*
 * Checks the text rows and the coloured sheet that show an operation's moves. The fixture turns
 * short move descriptions into a toolpath, numbers it and appends it to the operation list. The
 * tests then set up columns, build the list and compare the cells. The list must be built before
 * rows are read, since the move numbers in the first cell depend on it. Axis values come from the
 * move, else from the machine, else they get a substitute.
 */
#include <rovan/operations/movelist/MoveListSheet.h>
#include <rovan/operations/moves/vxRovanMoveNumbering.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <misc/core/numbertext.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxstring;
using Texts = std::vector<vxstring>;
using Operation = opCollection::vxRovanCoreOperation;
using Position = opCollection::CoreMoves::Position;

// Stands in for the machine: it knows the axis W alone, so the tests can tell an axis that the
// machine supplies from one that nobody knows, such as Q.
struct Machine final : MoveListSource
{
    bool HasValidTimes() const override { return hasValidTimes; }
    std::optional<double> GetMachineAxisValue(const vxstring& name) const override
    {
        return name == u"W" ? std::optional(7.5) : std::nullopt;
    }

    bool hasValidTimes = true;
};

struct Move
{
    float x = 0;
    const char* comment = "";
    const char* id = "";
    bool isSubMove = false;
};

class MoveList : public testing::Test
{
protected:
    /// Each with the axes X and Y.
    Operation& Add(const std::vector<Move>& moves, const vxstring& commentColumns, const vxstring& axisOrder)
    {
        // Builds one posted move for each description. Y is -0.5 in all of them, so a test has to
        // give just X. The fixture's numbering is shared, so move numbers run on from one added
        // operation to the next.
        cadcam::vxEnrichedPostedTP toolpath;
        for (const Move& move : moves)
        {
            vxEnrichedPostedMove posted(2);
            posted.SetAxisValue(0, move.x);
            posted.SetAxisValue(1, -0.5F);
            posted.SetComment(move.comment);
            posted.SetMoveId(move.id);
            posted.SetSubMove(move.isSubMove);
            posted.SetMoveType(vxEnrichedPostedMoveN::DWELL_MOVE);
            posted.SetFeedRate(600);
            posted.SetTime(2);
            toolpath.push_back(posted);
        }
        Operation& operation = m_list.AppendOperation();
        operation.uniqueNumber = static_cast<std::int32_t>(m_list.size());
        opCollection::AxisNames::List names;
        for (const vxstring name : {u"X", u"Y"})
            names.push_back(misc::MakeAutoPointer<vxstring>(name));
        operation.axisNames = opCollection::AxisNames(names);
        operation.moves = m_numbering.CreateMoves(toolpath, false);
        operation.commentColumns = commentColumns;
        operation.axisOrder = axisOrder;
        return operation;
    }

    tests::ApplicationLog m_log;
    Machine m_machine;
    opCollection::vxRovanMoveNumbering m_numbering;
    opCollection::vxRovanOperationListImpl m_list;
    vxRovanMoveListInformation m_information{m_machine};
};

TEST_F(MoveList, HasColumnsForCommentsAndAxes)
{
    // Names are split at <EOC>, or at spaces where the axis order has no <EOC>: "X Y" gives two
    // columns, but "Spindle 1<EOC>Y" keeps its space. A separator at the end adds no column. In
    // the second case the blank names are replaced by "Comment 1" and "Comment 2".
    const struct
    {
        vxstring commentColumns;
        vxstring axisOrder;
        Texts columns;
        std::size_t commentColumnCount;
    } cases[] = {
        {u"Tool<EOC>Comment<EOC>", u"X<EOC>Y<EOC>", {u"Tool", u"Comment", u"X", u"Y"}, 2},
        {u" <EOC> <EOC>", u"X Y", {u"Comment 1", u"Comment 2", u"X", u"Y"}, 2},
        {u" A <EOC> ", u"Spindle 1<EOC>Y", {u" A ", u" ", u"Spindle 1", u"Y"}, 3},
        {u"", u"", {u"X", u"Y"}, 0},
        {u"", u"Move ID X", {u"Move", u"ID", u"X"}, 1},
    };
    for (const auto& each : cases)
    {
        const Operation& operation = Add({{}}, each.commentColumns, each.axisOrder);
        EXPECT_EQ(m_information.GetColumns(operation), each.columns);
        // The count isn't simply the number of names in commentColumns: in the third case "Spindle
        // 1" comes from the axis order and still brings it to 3.
        EXPECT_EQ(vxRovanMoveListInformation::GetCommentColumnCount(operation, Texts{u"Z", u"X1"}),
                  each.commentColumnCount);
    }
}

TEST_F(MoveList, WritesARowForEachMove)
{
    // The last comment column takes the remaining pieces, so "first cut" and "extra" share a cell,
    // and a column without a piece stays empty. In the second case Y comes from the move, W from
    // the machine as 7.5, and Q, which neither has, becomes 0. Without comment columns, the move's
    // ID and its comment share the cell in front of the axes.
    const struct
    {
        Move move;
        vxstring commentColumns;
        vxstring axisOrder;
        Texts row;
    } cases[] = {
        {{12.75F, "T1<EOC>first cut<EOC>extra"},
         u"Tool<EOC>Comment",
         u"X Y",
         {u"T1", u"first cut extra", u"12.7500", u"-0.5000"}},
        {{1, "T1"}, u"Tool<EOC>Comment", u"Y W Q", {u"T1", u"", u"-0.5000", u"7.5000", u"0.0000"}},
        {{1, "", "N10"}, u"", u"X", {u"N10", u"1.0000"}},
        {{1, "one<EOC>two", "N10"}, u"", u"X", {u"N10 one two", u"1.0000"}},
        // Without any columns, the comment's own pieces make the cells.
        {{1, "G1<EOC>12.5 mm<EOC>infinite"}, u"Tool", u" ", {u"12.5000", u"infinite", u""}},
    };
    std::vector<const Operation*> operations;
    for (const auto& each : cases)
        operations.push_back(&Add({each.move}, each.commentColumns, each.axisOrder));
    // Building gives the moves the numbers that the rows start with.
    m_list.Build();
    for (std::size_t index = 0; index < std::size(cases); ++index)
    {
        Texts expected = cases[index].row;
        // Each operation has a single move and the numbers run on, so the move of the case at
        // index 0 has number 1.
        expected.insert(expected.begin(), misc::ToString(index + 1));
        EXPECT_EQ(m_information.GetTextRow(*operations[index], operations[index]->moves.begin(), false), expected);
    }

    // The list is there for users who look for a fault, so values that are missing don't stop it.
    Operation& uneven = *m_list.GetOperationAt(1);
    // The new move comes after the build, so its number is 0. It has one value while the operation
    // names two axes, so Y has none and shows 0, and W still comes from the machine.
    uneven.moves = {};
    uneven.moves.push_back(opCollection::vxRovanCoreMove(vxEnrichedPostedMove(1)));
    EXPECT_EQ(m_information.GetTextRow(uneven, uneven.moves.begin(), false),
              (Texts{u"0", u"", u"", u"0.0000", u"7.5000", u"0.0000"}));

    m_information.SetPrecision(0);
    // Digits are cut off, not rounded: 12.75 gives 12, and -0.5 gives 0 without a sign.
    EXPECT_EQ(m_information.GetTextRow(*operations[0], operations[0]->moves.begin(), false),
              (Texts{u"1", u"T1", u"first cut extra", u"12", u"0"}));
}

TEST_F(MoveList, WritesFullRows)
{
    // Three moves, of which the second is a sub-move and isn't counted, so the row of the third
    // starts with 2.
    Operation& operation = Add({{}, {0, "", "", true}, {3, "A", "N3"}}, u"Tool", u"X Q Y");
    m_list.Build();
    vxRovanOperationDefines::SpindleInformation spindle;
    spindle.SetMode(vxRovanOperationDefines::TurningSpindleMode::NotTurning);
    operation.stockSpindles = {spindle};
    const Position last = operation.moves.GetPosition(2);
    // The first move takes no time and the other two take 2 each, hence 4.0000. After the fixed
    // columns come the comment column and the axes. Unlike in the short row, the unknown axis Q is
    // left empty here instead of 0.
    const Texts row = {u"2",
                       u"N3",
                       u"Dwell",
                       u"600.000000",
                       u"4.0000",
                       u"40.0000",
                       u" ",
                       u"Not turning",
                       u"A",
                       u"3.0000",
                       u"",
                       u"-0.5000"};
    EXPECT_EQ(m_information.GetTextRow(operation, last, true), row);

    last->AddAttribute(misc::MakeAutoPointer<vxArcAttribute>());
    m_machine.hasValidTimes = false;
    // An arc attribute is added to the name of the move type.
    EXPECT_EQ(m_information.GetTextRow(operation, last, true).at(2), u"Dwell (arc)");
    EXPECT_EQ(m_information.GetTextRow(operation, last, true).at(4), u"4.0000");
    // Without valid times, the first move, whose time is 0, reads "unknown", while the 4.0000 of
    // the last one is still shown.
    EXPECT_EQ(m_information.GetTextRow(operation, operation.moves.begin(), true).at(4), u"unknown");
}

TEST_F(MoveList, ShowsTheMovesAroundTheCurrentOne)
{
    // X tells the moves apart in the sheet. The one with X=3 is a sub-move, so no row may show it.
    Operation& operation = Add({{1}, {2}, {3, "", "", true}, {4}, {5}, {6}, {7}}, u"", u"X");
    Operation& shortOperation = Add({{1}, {2}, {3}}, u"", u"X");
    m_list.Build();
    operation.moves[3].SetAdditionalInfo(0x80);
    operation.moves[4].SetAdditionalInfo(0x88);

    struct Case
    {
        const Operation& operation;
        std::size_t current;
        Texts axes;
        std::size_t highlighted;
    };
    // Five moves are shown, with at most two before the current one. At index 5, where X is 6, the
    // rows are 4, 5, 6, 7 and an empty one, and the current move is in row 3. Near the start fewer
    // moves precede it, so the highlight moves up to row 1 or 2.
    const Case cases[] = {
        {operation, 0, {u"1", u"2", u"4", u"5", u"6"}, 1},
        {operation, 1, {u"1", u"2", u"4", u"5", u"6"}, 2},
        {operation, 5, {u"4", u"5", u"6", u"7", u""}, 3},
        {shortOperation, 2, {u"1", u"2", u"3", u"", u""}, 3},
    };
    m_information.SetPrecision(0);
    for (const Case& each : cases)
    {
        const auto sheet =
            MoveListSheet::Build(m_information, each.operation, each.operation.moves.GetPosition(each.current));
        // A row of headings and five rows for moves, filled up with empty ones when the operation
        // has too few.
        ASSERT_EQ(sheet.rows.size(), 6);
        EXPECT_EQ(sheet.rows[0][1].text, u"Block");
        EXPECT_EQ(sheet.rows[0][2].text, u"X");
        Texts axes;
        for (std::size_t row = 1; row < sheet.rows.size(); ++row)
            axes.push_back(sheet.rows[row].at(2).text);
        EXPECT_EQ(axes, each.axes);
        // The block cell of the current move has the colour of its heading, which is how the
        // highlight is recognised.
        EXPECT_EQ(sheet.rows[each.highlighted][1].color, sheet.rows[0][1].color);
    }

    // From a sub-move on, its move is the current one.
    const auto sheet = MoveListSheet::Build(m_information, operation, operation.moves.GetPosition(2));
    // Rows 3 and 4 hold the moves with X=4 and X=5, which were given 0x80 and 0x88 above.
    EXPECT_EQ(sheet.rows[3][0].text, u" S");
    EXPECT_EQ(sheet.rows[3][1].color, misc::vxColor(1, 0, 1));
    // 0x88 contains 0x80 as well, but the cell shows X and not S, so the additional 0x08 goes
    // first.
    EXPECT_EQ(sheet.rows[4][0].text, u" X");
    EXPECT_EQ(sheet.rows[4][2].color, misc::vxColor(1, 0, 0));
}

} // namespace
