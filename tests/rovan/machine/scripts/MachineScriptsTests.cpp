/*
 * Runs small Python scripts through MachineScripts and checks what is refused on loading, how
 * inserting scripts add moves, how changing scripts edit them, and what text an error carries. A
 * test writes a script to its folder, builds a MachineScripts from the record it gets back, and
 * calls InsertMoves, ChangeMove or ChangeMoves. What the script did shows in the moves, which are
 * changed in place, or in the message of the exception. The last tests deal with the interpreter,
 * which belongs to the whole process and is shared between threads and with a host.
 */
#include "ScriptFolder.h"

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

#include <gmock/gmock.h>

#include <thread>

namespace
{

using namespace tests;
using opCollection::AxisNames;
using opCollection::vxRovanCoreMove;
using rovan::MachineScripts;
using rovan::vxPreprocessorRecord;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr auto Inserter = vxPreprocessorRecord::Inserter;
constexpr auto Modifier = vxPreprocessorRecord::Other;
constexpr auto GetNewMoves = "GetNewMoves(self, programme, operation, move, following)";
constexpr auto ProcessMove = "ProcessMove(self, programme, operation, move)";
// The longer form of ProcessMove. Both forms are accepted, and a script that takes a variable
// number of arguments gets the five of this one after self.
constexpr auto ProcessMoves = "ProcessMove(self, programme, operation, move, nextOperation, following)";

// The place of a name in the list is the place of its value in a move.
AxisNames MakeNames(std::initializer_list<const char16_t*> names)
{
    AxisNames::List list;
    for (const char16_t* const name : names)
        list.push_back(misc::MakeAutoPointer<misc::vxstring>(name));
    return AxisNames(list);
}

vxRovanCoreMove MakeMove(std::initializer_list<float> values)
{
    vxRovanCoreMove move;
    move.SetAxisCount(values.size());
    for (std::size_t axis = 0; const float value : values)
        move.SetAxisValue(axis++, value);
    return move;
}

std::vector<float> GetValues(const opCollection::vxRovanComplexMoveData& move)
{
    // Both calls must refer to the same container, since iterators from two separate copies would
    // form no range.
    return {move.GetAxisValues().begin(), move.GetAxisValues().end()};
}

struct MachineScriptsTest : ScriptTest
{
    /// What an error says, and after it on lines of their own where it comes from.
    template <class Action>
    static std::string GetError(const Action& action)
    {
        try
        {
            action();
        }
        catch (const misc::vxException& error)
        {
            return error.GetMessageWithHistory().ToAscii();
        }
        // Empty text stands for an action that threw nothing, which is how RefusesWhatIsNoScript
        // recognizes success at its end.
        return {};
    }

    /// Two operations, of which the second one has other axes.
    static std::vector<MachineScripts::Posted> MakeProgramme()
    {
        std::vector<MachineScripts::Posted> programme(2);
        programme[0].operation.axisNames = MakeNames({u"X", u"Z"});
        programme[1].operation.axisNames = MakeNames({u"Z", u"X"});
        programme[0].toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        programme[1].toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        programme[0].toolpath->push_back(MakeMove({1, 0}));
        programme[0].toolpath->push_back(MakeMove({2, 0}));
        // The second operation names Z before X, so this is Z = 0 and X = 3.
        programme[1].toolpath->push_back(MakeMove({0, 3}));
        return programme;
    }
};

TEST_F(MachineScriptsTest, RefusesWhatIsNoScript)
{
    const std::string good = MakeScript("['X']", ProcessMove, "pass");
    // Replaces the first occurrence in a copy, so good stays whole for the other cases. The text
    // has to occur in it: with npos, replace would throw std::out_of_range.
    const auto without = [&](const std::string& text, const std::string& other)
    { return std::string(good).replace(good.find(text), text.size(), other); };
    const struct
    {
        const char* what;
        std::string source;
        const char* error;
        const char* place;
    } cases[] = {
        {"no object", "other = 1", "Could not retrieve Python script instance object", "bad.py"},
        {"another version", without("VERSION = 1", "VERSION = 2"), "Unsupported preprocessor version", "bad.py"},
        {"no version", without("VERSION", "V"), "has no attribute 'VERSION'", "bad.py"},
        {"another kind", without("'move'", "'moves'"), "Unsupported preprocessor type", "bad.py"},
        {"axes without names", without("['X']", "[1]"), "Python exception: ", "bad.py"},
        {"no function", without("ProcessMove", "Process"), "has no attribute 'ProcessMove'", "bad.py"},
        {"nothing", "", "Preprocessor source code file is empty", "bad.py"},
        {"no Python", "a = 1\nb = = 2", "Python exception: invalid syntax (bad.py, line 2)", "SyntaxError"},
        {"an error",
         "a = 1\nraise ValueError('no such luck')",
         "Python exception: no such luck",
         "ValueError in line 2 of bad.py"},
        {"an error without words",
         "class E(Exception):\n  def __str__(self): return 1 / 0\nraise E()",
         "Exception in Python code",
         "E in line 3 of bad.py"},
    };
    // Each round overwrites the same bad.py and loads it in the constructor, so a module kept by
    // its name would show up as the error of an earlier case.
    for (const auto& test : cases)
        EXPECT_THAT(GetError([&] { MachineScripts({Write("bad.py", test.source, Modifier)}); }),
                    testing::AllOf(HasSubstr(test.error), HasSubstr(test.place)))
            << test.what;
    EXPECT_THAT(
        GetError([&] { MachineScripts({{misc::vxstring((folder.Path() / "none.py").string()), u"a", Modifier}}); }),
        HasSubstr("Failed to read preprocessor source code"));

    // and the next one works, with the line ends of another system
    std::string source = good;
    // Puts a return before each newline. With a newline at 4, the return goes to 4, the newline
    // moves to 5 and the search goes on at 6; a step of 1 would find the same newline again
    // without end.
    for (std::size_t end = 0; (end = source.find('\n', end)) != std::string::npos; end += 2)
        source.insert(end, 1, '\r');
    EXPECT_EQ(GetError([&] { MachineScripts({Write("bad.py", source, Modifier)}); }), "");
}

TEST_F(MachineScriptsTest, InsertsMoves)
{
    using Values = std::vector<std::vector<float>>;
    // None and an empty list leave the toolpath alone. A new move keeps the X of the move beside
    // it if the script gives only Z, so {1, 0} yields {1, 5}. It goes behind that move by default
    // and in front of it with the number 0; of the texts, 01x means behind and 2 in front.
    const struct
    {
        const char* answer;
        Values moves; ///< of the first operation
    } cases[] = {
        {"return None", {{1, 0}, {2, 0}}},
        {"return {'newMovesList': []}", {{1, 0}, {2, 0}}},
        {"return {'newMovesList': [{'axisValue': {'Z': 5}}, {'axisValue': {'Z': 6}}]}",
         {{1, 0}, {1, 5}, {1, 6}, {2, 0}, {2, 5}, {2, 6}}},
        {"return {'newMovesList': [{'axisValue': {'Z': 5}}], 'forwardInsertion': 0}", {{1, 5}, {1, 0}, {2, 5}, {2, 0}}},
        {"return {'newMovesList': [{'axisValue': {'Z': 5}}], 'forwardInsertion': '01x'}",
         {{1, 0}, {1, 5}, {2, 0}, {2, 5}}},
        {"return {'newMovesList': [{'axisValue': {'Z': 5}}], 'forwardInsertion': '2'}",
         {{1, 5}, {1, 0}, {2, 5}, {2, 0}}},
        {"if move['relativeIndex'] == 1: return {'newMovesList': [{'axisValue': following['axisValue']}]}",
         {{1, 0}, {2, 0}, {2, 0}}},
    };
    for (const auto& test : cases)
    {
        MachineScripts scripts({Write("insert.py", MakeScript("('Z',)", GetNewMoves, test.answer), Inserter)});
        std::vector<MachineScripts::Posted> programme = MakeProgramme();
        scripts.InsertMoves(programme);
        Values moves;
        for (const vxEnrichedPostedMove& move : *programme[0].toolpath)
            moves.push_back(GetValues(move));
        EXPECT_EQ(moves, test.moves) << test.answer;
    }

    // These scripts load without complaint and fail only when InsertMoves uses their answer. An
    // axis named in AXIS needs a finite number in a new move, and forwardInsertion can't be a
    // float.
    const std::pair<const char*, const char*> failures[] = {
        {"return {'newMovesList': [{'axisValue': {'Z': 5}}], 'forwardInsertion': 1.0}", "Python exception: "},
        {"return {'newMovesList': [{'axisValue': {}}]}", "Python exception: 'There is no value for Z'"},
        {"return {'newMovesList': [{'axisValue': {'Z': 'up'}}]}", "Python exception: "},
        {"return {'newMovesList': [5]}", "no \"axisValue\""},
        {"return {'newMovesList': 5}", "Python exception: "},
        {"return {'newMovesList': [{'axisValue': {'Z': float('inf')}}]}", "not a finite number"},
    };
    for (const auto& [answer, error] : failures)
    {
        MachineScripts scripts({Write("insert.py", MakeScript("['Z']", GetNewMoves, answer), Inserter)});
        std::vector<MachineScripts::Posted> programme = MakeProgramme();
        EXPECT_THAT(GetError([&] { scripts.InsertMoves(programme); }), HasSubstr(error)) << answer;
    }
}

// Both scripts have an answer for a move with Z = 0, but the first one that returns moves ends the
// search, so the 8 of second.py must not appear.
TEST_F(MachineScriptsTest, AskInsertersUntilOneHasMoves)
{
    const auto write = [&](const char* name, const char* value)
    {
        return Write(name,
                     MakeScript("['Z']",
                                GetNewMoves,
                                std::string("return {'newMovesList': [{'axisValue': {'Z': ") + value +
                                    "}}]} if move['axisValue']['Z'] == 0 else None"),
                     Inserter);
    };
    MachineScripts scripts({write("first.py", "7"), write("second.py", "8")});
    std::vector<MachineScripts::Posted> programme = MakeProgramme();
    const auto groups = scripts.InsertMoves(programme);
    EXPECT_EQ(programme[0].toolpath->size(), 4);
    EXPECT_THAT(GetValues(*std::next(programme[0].toolpath->begin())), ElementsAre(1, 7));
    // The second operation has a single move, with Z = 0, which forms a group of 2 with the one
    // inserted for it.
    EXPECT_EQ(groups[1].front().size, 2);
}

TEST_F(MachineScriptsTest, ChangesMoves)
{
    // The script lists Z before X and the move holds X before Z, so values have to be matched by
    // name. With the short form, what is written into move counts. With the long form, following
    // is read back: 5 in move leaves Z at 0, while 6 in following arrives. The last row swaps the
    // whole dictionary, which has no effect: a script has to edit the one it was given.
    const struct
    {
        const char* function;
        const char* body;
        std::vector<float> values;
    } cases[] = {
        {ProcessMove, "move['axisValue']['Z'] = 2 * move['axisValue']['X']", {0.1F, 0.2F}},
        {ProcessMoves, "move['axisValue']['Z'] = 5", {0.1F, 0}},
        {ProcessMoves, "move['axisValue']['Z'] = 5; following['axisValue']['Z'] = 6", {0.1F, 6}},
        {"ProcessMove(self, *all)", "all[4]['axisValue']['Z'] = len(all)", {0.1F, 5}},
        {ProcessMove, "move['axisValue'] = {'X': 1, 'Z': 1}", {0.1F, 0}},
    };
    for (const auto& test : cases)
    {
        MachineScripts scripts({Write("a.py", MakeScript("['Z', 'X']", test.function, test.body), Modifier)});
        vxRovanCoreMove move = MakeMove({0.1F, 0});
        scripts.ChangeMove(MakeNames({u"X", u"Z"}), move);
        EXPECT_EQ(GetValues(move), test.values) << test.body;
    }

    // The missing W is noticed in ChangeMove and not on loading, as the names of the operation's
    // axes are known only there.
    MachineScripts scripts({Write("a.py", MakeScript("['X', 'W']", ProcessMove, "pass"), Modifier)});
    vxRovanCoreMove move = MakeMove({0, 0});
    EXPECT_THAT(GetError([&] { scripts.ChangeMove(MakeNames({u"X", u"Z"}), move); }),
                HasSubstr("Axis required by preprocessor not found (W)"));
}

/// The script tells what it has been told.
TEST_F(MachineScriptsTest, HearsOfTheProgramme)
{
    opCollection::vxRovanOperationListImpl programme;
    for (const char16_t* const comment : {u"Fläche", u"Tasche"})
    {
        opCollection::vxRovanCoreOperation& operation = programme.AppendOperation();
        operation.axisNames = MakeNames({u"X"});
        operation.comment = comment;
        operation.number = 10;
        operation.moves.push_back(MakeMove({1.5F}));
        operation.moves.push_back(vxRovanCoreMove()); // leaves the machine where it is
    }
    vxRovanToolData tool;
    tool.name = u"mill";
    tool.number = 3;
    tool.comments = {u"sharp", u"long"};
    // The tool belongs to the first operation and the transform to the second, so the script finds
    // one in operation and the other in nextOperation.
    programme.GetOperationAt(0)->tools = {tool};
    programme.GetOperationAt(1)->transforms[u"zero"] = cadcam::vxMatrix<float, 4, 4>::CreateTranslation({7, 8, 9});
    programme.Build();

    // The script hands its arguments to the test in the text of an exception. Items are sorted
    // because a dictionary of Python 2.7 has no order to rely on. The slice [3::4] takes values 3,
    // 7, 11 and 15 of the 16 in the matrix, where the translation 7, 8, 9 and the closing 1 stand.
    MachineScripts scripts({Write("tell.py",
                                  MakeScript("['X']",
                                             ProcessMoves,
                                             "raise ValueError(repr((sorted(programme.items()), "
                                             "sorted(operation.items()), sorted(move.items()), "
                                             "nextOperation['comment'], nextOperation['transform']['zero'][3::4], "
                                             "following['simulationIndex'])))"),
                                  Modifier)});
    scripts.SetUnits(measures::vxUnitsFactory::Inch);
    // Text reaches the script as UTF-8, so the umlaut shows as the two bytes c3 and a4.
    EXPECT_THAT(GetError([&] { scripts.ChangeMoves(programme); }),
                HasSubstr("([('globalMoveCount', 4), ('units', 'inch')], "
                          "[('comment', 'Fl\\xc3\\xa4che'), ('number', 10), ('size', 2), "
                          "('tool', {'comment': ('sharp', 'long'), 'number': 3, 'name': 'mill'}), ('transform', {})], "
                          "[('axisValue', {'X': 1.5}), ('globalIndex', 1), ('simulationIndex', 1)], "
                          "'Tasche', (7.0, 8.0, 9.0, 1.0), 3)"));
}

/// Each simulation may have its own thread, and none keeps the interpreter for itself.
TEST_F(MachineScriptsTest, WorksOnSeveralThreads)
{
    const auto record = Write("count.py", MakeScript("['X']", ProcessMove, "move['axisValue']['X'] += 1"), Modifier);
    const auto work = [&record]
    {
        MachineScripts scripts({record});
        vxRovanCoreMove move = MakeMove({0});
        // Whole numbers up to 1000 are exact in a float, so a single lost call would show in the
        // sum.
        for (int count = 0; count < 1000; ++count)
            scripts.ChangeMove(MakeNames({u"X"}), move);
        EXPECT_EQ(move.GetAxisValue(0), 1000);
    };
    // Runs on this thread first. If it kept Python's lock afterwards, the two threads below would
    // wait without end.
    work();
    // A jthread joins on destruction. Both are declared after record, which work holds by
    // reference, so they end before it goes.
    std::jthread first(work);
    std::jthread second(work);
}

/// It has its own interpreter, and goes on with it.
TEST_F(MachineScriptsTest, LeavesTheInterpreterToAHostThatRunsIt)
{
    // The host has to start Python before MachineScripts does, which is too late once another test
    // in this process has started it.
    if (rovan::python::IsRunning())
        GTEST_SKIP() << "needs a process for itself, as CTest gives it";
    const auto runHost = []
    {
        const platform::SystemLibrary library("libpython2.7.so.1.0", platform::SystemLibrary::Reach::AllLibraries);
        const rovan::python::Functions python(library);
        python.InitializeEx(0);
        return python;
    };
    const rovan::python::Functions host = runHost();
    const auto record = Write("a.py", MakeScript("[]", ProcessMove, "pass"), Modifier);
    {
        // The scope destroys the scripts before the host goes on, so the checks below cover their
        // end as well.
        MachineScripts scripts({record});
        vxRovanCoreMove move = MakeMove({0});
        scripts.ChangeMove(MakeNames({u"X"}), move);
    }
    EXPECT_EQ(host.Int_AsLong(host.Int_FromLong(5)), 5); // without a lock of its own, as before
    EXPECT_EQ(*host.OptimizeFlag, 0);
}

} // namespace
