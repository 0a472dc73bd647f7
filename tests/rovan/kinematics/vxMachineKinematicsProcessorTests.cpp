/*
 * Pins down what vxMachineKinematicsProcessor does and what it tells its plug-ins, in which order.
 * Most tests use a small machine whose objects move along x, so that a place is one number and
 * adding up the axis values gives the expected one. A Listener writes each call down as a line of
 * text and can answer a chosen line once, by throwing or by editing the machine in the middle of
 * an update. Tests empty its log between steps, so each expectation covers just what happened
 * since.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::vxAxisLimitViolation;
using rovan::vxMachineKinematicsProcessor;
using testing::ElementsAre;
using testing::IsEmpty;
using Log = std::vector<std::string>;

Matrix Shift(float x)
{
    return Matrix::CreateTranslation({x, 0, 0});
}

// Narrows character by character, which is right for the plain ASCII names used here.
std::string ToText(const vxstring& text)
{
    return {text.begin(), text.end()};
}

std::string NameOf(const rovan::mkdKinematicObject* object)
{
    // An object at the top of the tree has no parent, which reads as "rack on nothing".
    return object != nullptr ? ToText(object->GetName()) : "nothing";
}

/// Writes down what it hears, with the x coordinates of places.
class Listener final : public rovan::vxMachineKinematicsProcessorPlugin
{
public:
    Log log;
    std::map<std::string, std::function<void()>> answers; ///< what it does, once, when it hears that

private:
    void Hear(const std::string& text)
    {
        // Written down before the answer runs, so the line is there even if the answer throws or
        // causes further lines.
        log.push_back(text);
        // Taking the entry out first makes the answer run once, even if it leads to the same line
        // again. The extracted node also keeps the function alive while it runs.
        if (const auto answer = answers.extract(text))
            answer.mapped()();
    }

    void OnBeforeApply() override { Hear("before"); }
    void OnTransformChanged(rovan::mkdKinematicObject* object, const Matrix& before, const Matrix& now) override
    {
        // Rounded to whole numbers, so the texts don't depend on float noise.
        const auto toNumber = [](const Matrix& matrix)
        { return std::to_string(std::lround(matrix.GetTranslation().x)); };
        Hear(NameOf(object) + " from " + toNumber(before) + " to " + toNumber(now));
    }
    void OnAfterApply() override { Hear("after"); }
    void OnAxisLimitViolation(vxAxisLimitViolation kind, const vxstring& axis, double value) override
    {
        // Any kind other than AboveMaximum reads as "wrong".
        Hear(ToText(axis) + (kind == vxAxisLimitViolation::AboveMaximum ? " too far: " : " wrong: ") +
             std::to_string(std::lround(value)));
    }
    void OnObjectAdded(rovan::mkdKinematicObject* object, rovan::mkdKinematicObject* parent) override
    {
        Hear(NameOf(object) + " on " + NameOf(parent));
    }
    void OnObjectRemoved(rovan::mkdKinematicObject* object) override { Hear(NameOf(object) + " goes"); }
    void OnClear() override { Hear("clear"); }
};

misc::vxAutoPointer<rovan::vxRovanMachDef> Define(const std::string& description)
{
    const auto definition = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, true);
    AddObjects(*definition, description);
    return definition;
}

// X carries U, which carries P; T carries Q beside them. P therefore stands at X + U, and Q moves
// with T alone.
class Processor : public testing::Test
{
protected:
    // The listener joins when the processor is already built, so the log starts empty.
    Processor() { processor.AddPlugin(listener); }

    // Hands over the lines so far and leaves the log empty for the next step.
    Log TakeLog() { return std::exchange(listener->log, {}); }
    float GetX(const vxstring& name) { return processor.GetObjectTransform(name).GetTranslation().x; }
    // The values match AxisNames by position. A silent move leaves out the reports about limits,
    // but not those about places.
    void Move(float x, float u, bool isSilent = false)
    {
        processor.UpdateAxesValues(AxisNames, std::array{x, u}, isSilent);
    }

    const std::vector<vxstring> AxisNames = {u"X", u"U"};
    misc::vxAutoPointer<rovan::vxRovanMachDef> definition =
        Define("slide:X ( slide:U ( part:P ) ) transform:T ( part:Q )");
    misc::vxAutoPointer<Listener> listener = misc::MakeAutoPointer<Listener>();
    // Declared last because members are initialized in order and this one is made from the
    // definition above.
    vxMachineKinematicsProcessor processor{definition, nullptr};
};

TEST_F(Processor, TellsOnceOfEachObjectThatMoved)
{
    // An axis's own value isn't part of its own place: U stands at 3, where X puts it, and P at 3
    // + 4 = 7. X itself stays where it is and isn't mentioned.
    Move(3, 4);
    EXPECT_THAT(TakeLog(), ElementsAre("before", "U from 0 to 3", "P from 0 to 7", "after"));
    // U is told of again although it stays at 3, so a plug-in has to expect reports with equal
    // places.
    Move(3, 5);
    EXPECT_THAT(TakeLog(), ElementsAre("before", "U from 3 to 3", "P from 7 to 8", "after"));
}

TEST_F(Processor, TakesValuesBeyondLimitsAndReportsThem)
{
    // The limit is reported after "before" and ahead of the places, and the value is used as it
    // is: P goes to 2000 + 1.
    Move(2000, 1);
    EXPECT_THAT(TakeLog(), ElementsAre("before", "X too far: 2000", "U from 0 to 2000", "P from 0 to 2001", "after"));
    EXPECT_EQ(processor.GetAxisValue(u"X"), 2000);
    Move(3000, 1, true);
    EXPECT_THAT(TakeLog(), ElementsAre("before", "U from 2000 to 3000", "P from 2001 to 3001", "after"));

    // Of two values for the same axis the later one wins, though both are reported. Outside
    // BeginUpdate and EndUpdate the places are right at once, but plug-ins don't hear of them.
    processor.ApplyAxisValues({{u"X", 4000}, {u"X", 5000}, {u"U", 0}});
    EXPECT_THAT(TakeLog(), ElementsAre("X too far: 4000", "X too far: 5000"));
    EXPECT_EQ(GetX(u"P"), 5000);
    processor.SetAxisValue(u"X", 6000, false);
    EXPECT_THAT(TakeLog(), ElementsAre("X too far: 6000"));
    EXPECT_EQ(GetX(u"P"), 6000);
    processor.ResetAxes();
    EXPECT_EQ(GetX(u"P"), 0);
}

TEST_F(Processor, TellsTheWholeMoveWhenSomebodyFails)
{
    // An exception from a plug-in is held back until the move is complete: the report about U,
    // both places and "after" still come, and then the caller gets the exception. A plug-in that
    // pairs "before" with "after" can rely on that.
    listener->answers["X too far: 2000"] = [] { throw misc::vxException(7, u"no"); };
    EXPECT_THAT([&] { Move(2000, 3000); }, Raises(7, u"no"));
    EXPECT_THAT(
        TakeLog(),
        ElementsAre("before", "X too far: 2000", "U too far: 3000", "U from 0 to 2000", "P from 0 to 5000", "after"));
}

TEST_F(Processor, MovesNothingWhenAxesOrValuesAreMissing)
{
    const float value = 5;
    // Two names but a single value: this is refused before X is moved.
    EXPECT_THAT([&] { processor.UpdateAxesValues(AxisNames, {&value, 1}, false); },
                Raises(0, u"There are fewer axis values than axes"));
    for (const float noPlace : {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()})
        EXPECT_THAT([&] { Move(1, noPlace); }, Raises(0, u"An axis value is not a finite number"));
    // Finite as a double, but far above the largest float, about 3.4e38, so it counts as not
    // finite.
    EXPECT_THAT([&] { processor.SetAxisValue(u"X", 1e300, true); }, Raises(0, u"An axis value is not a finite number"));
    EXPECT_THAT([&] { Move(1, -1e10F); }, Raises(0, u"An axis value is too large"));
    // X is known and comes first, yet it doesn't move either: the names are looked up before any
    // value is set.
    const std::vector<vxstring> unknownNames = {u"X", u"other"};
    EXPECT_THAT([&] { processor.UpdateAxesValues(unknownNames, std::array{1.0F, 2.0F}, false); }, Raises(114));
    // None of the refused calls above has moved anything.
    EXPECT_EQ(GetX(u"P"), 0);

    // ApplyAxisValues works through its list one by one instead. X is set, T fails because it
    // isn't an axis, and U is never reached, so P ends at 2000 + 0.
    EXPECT_THAT([&] { processor.ApplyAxisValues({{u"X", 2000}, {u"T", 1}, {u"U", 1}}); }, Raises(0, u"NMI"));
    EXPECT_EQ(GetX(u"P"), 2000); // what came before stays
    EXPECT_EQ(listener->log.back(), "X too far: 2000");
}

TEST_F(Processor, LooksForTheAxesAgainAfterAnEdit)
{
    // Lets the processor find both axes once, so that the edits below would show if it went on
    // using what it found then.
    Move(1, 2);
    processor.RemoveObject(u"U");
    EXPECT_THAT([&] { Move(1, 2); }, Raises(114));
    // The parent given is the definition's X, while the new axis lands on the processor's own X: U
    // follows it to 3 below.
    processor.AddObject(NewLinearAxis(u"U"), definition->GetKinematicObject(u"X"));
    Move(3, 4);
    EXPECT_EQ(GetX(u"U"), 3);
    EXPECT_EQ(processor.GetAxisValue(u"U"), 4);
}

TEST_F(Processor, WorksOnCopies)
{
    Move(3, 4);
    // Still the identity: moving the processor leaves the definition's objects where they were.
    EXPECT_EQ(definition->GetKinematicObject(u"P")->GetTransform(), Matrix());
    // The processor has to go on working after the definition is let go here.
    definition = nullptr;
    Move(4, 4);
    EXPECT_EQ(GetX(u"P"), 8);
}

TEST_F(Processor, MakesTransformsJump)
{
    processor.BeginUpdate();
    // Drops the "before" that BeginUpdate has caused.
    TakeLog();
    // Setting several matrices at once counts as a jump: the report gives the new place as the old
    // one too, so nobody sees a motion from 0 to 10. The unknown name is passed over without an
    // error.
    processor.SetCoordinateTransformMatrices({{u"T", Shift(10)}, {u"other", Shift(20)}});
    processor.NotifyTransformChanges();
    EXPECT_THAT(TakeLog(), ElementsAre("Q from 10 to 10"));

    processor.BeginUpdate();
    // A single matrix is an ordinary move, told with the place Q came from.
    processor.SetCoordinateTransformMatrix(u"T", Shift(20));
    processor.EndUpdate();
    EXPECT_THAT(TakeLog(), ElementsAre("before", "Q from 10 to 20", "after"));

    // Q is a part and not a transform, so the call fails.
    EXPECT_THAT([&] { processor.SetCoordinateTransformMatrices({{u"Q", {}}}); }, Raises(0, u"NMI"));
    processor.BeginUpdate();
    TakeLog();
    processor.SetCoordinateTransformMatrix(u"T", Shift(30));
    processor.NotifyTransformChanges();
    EXPECT_THAT(TakeLog(), ElementsAre("Q from 20 to 30")); // a failure doesn't leave it jumping

    // Puts the transforms back to the matrices they started with, which for T means 0.
    processor.RefreshCoordinateTransforms();
    EXPECT_EQ(GetX(u"Q"), 0);
}

TEST_F(Processor, TellsOfEdits)
{
    // Has to outlive the reference to its node below.
    const auto rack = Define("transform:rack ( part:a ( part:b ) )");
    const auto& top = *rack->GetObjectNode(u"rack");
    // Parents are told of before their children, so a plug-in already knows the parent when a
    // child arrives.
    processor.AddSubtree(top, definition->GetKinematicObject(u"X"));
    EXPECT_THAT(TakeLog(), ElementsAre("rack on X", "a on rack", "b on a"));
    // The name rack is taken already. The next two fail because an object with the given name
    // isn't in the machine.
    EXPECT_THAT([&] { processor.AddObject(top.GetValue(), nullptr); }, Raises(48));
    EXPECT_THAT([&] { processor.AddObject(NewTransform(u"c"), NewTransform(u"other")); }, Raises(10));
    EXPECT_THAT([&] { processor.RemoveObject(u"other"); }, Raises(10));
    // Refused edits aren't told to plug-ins.
    EXPECT_THAT(TakeLog(), IsEmpty());

    // Removal goes the other way round, children before their parents, and rack itself stays.
    processor.RemoveChildren(u"rack");
    EXPECT_THAT(TakeLog(), ElementsAre("b goes", "a goes"));
    processor.RemoveObject(u"X");
    EXPECT_THAT(TakeLog(), ElementsAre("P goes", "U goes", "rack goes", "X goes"));
    // The listener hears nothing of this; the log below starts with the line for Clear.
    processor.RenameObject(u"T", u"V");
    EXPECT_THAT(processor.GetObjectNames(), ElementsAre(u"Q", u"V"));
    // Told as one event and not object by object, so a plug-in that keeps its own list has to
    // empty it on "clear".
    processor.Clear();
    EXPECT_THAT(TakeLog(), ElementsAre("clear"));
    EXPECT_THAT(processor.GetObjectNames(), IsEmpty());
}

TEST_F(Processor, LetsPluginsComeAndGoWhileTheyAreTold)
{
    const auto second = misc::MakeAutoPointer<Listener>();
    const auto third = misc::MakeAutoPointer<Listener>();
    processor.AddPlugin(second);
    // The listener hears "before" first, so the second plug-in is gone before its turn and hears
    // nothing. The third joins too late for "before" but hears the rest, and since P is removed
    // there is no line about its move.
    listener->answers["before"] = [&]
    {
        processor.RemovePlugin(second);
        processor.AddPlugin(third);
        processor.RemoveObject(u"P");
    };
    Move(1, 1);
    EXPECT_THAT(second->log, IsEmpty());
    EXPECT_THAT(third->log, ElementsAre("P goes", "U from 0 to 1", "after"));

    // AddPlugin returns the index that RemovePluginAt takes, so this pair leaves the listener and
    // the third plug-in.
    processor.RemovePluginAt(processor.AddPlugin(second));
    EXPECT_EQ(processor.GetPlugins().size(), 2);
    processor.RemoveAllPlugins();
    TakeLog();
    Move(2, 2);
    EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(Processor, TellsAllWhenPluginsChangeTheMachineMeanwhile)
{
    // The inner update runs to its end within the outer one. X already counts as 2000 by then, and
    // U goes from the outer value 1 to 5, so P is told at 2005. The outer update then reports its
    // own changes from where it began, with the places as they are now.
    listener->answers["X too far: 2000"] = [&]
    { processor.UpdateAxesValues(std::array{vxstring(u"U")}, std::array{5.0F}, true); };
    Move(2000, 1);
    EXPECT_THAT(TakeLog(),
                ElementsAre("before",
                            "X too far: 2000",
                            "before",
                            "U from 0 to 2000",
                            "P from 0 to 2005",
                            "after",
                            "U from 0 to 2000",
                            "P from 0 to 2005",
                            "after"));

    // P is still due to be told when it is removed; "P goes" takes the place of its move.
    listener->answers["U from 2000 to 3"] = [&] { processor.RemoveObject(u"P"); };
    Move(3, 4);
    EXPECT_THAT(TakeLog(), ElementsAre("before", "U from 2000 to 3", "P goes", "after"));
}

TEST_F(Processor, RemovesObjectsThatWereRenamedElsewhere)
{
    const auto magazine = Define("transform:rack ( part:a ( part:b ) )");
    processor.AddSubtree(*magazine->GetObjectNode(u"rack"), definition->GetKinematicObject(u"X"));
    // The subtree's objects are shared with the magazine, so the processor's object changes its
    // name too while the processor still lists it as a.
    magazine->GetKinematicObject(u"a")->SetName(u"T"); // which is the name of another object
    TakeLog();
    // Removal has to go by the object and not by its present name, or the machine's own T would be
    // taken out in place of the renamed part.
    processor.RemoveObject(u"rack");
    EXPECT_THAT(TakeLog(), ElementsAre("b goes", "T goes", "rack goes"));
    EXPECT_THAT(processor.GetObjectNames(), ElementsAre(u"P", u"Q", u"T", u"U", u"X"));
}

/// What plug-ins do while they hear that the processor removes X, and all objects that are left.
TEST_F(Processor, RemovesObjectsWhilePluginsEditTheMachine)
{
    // Looks the object up when an answer runs, since the machine is rebuilt for each case. A name
    // that is gone makes at() throw.
    const auto getObject = [&](const vxstring& name) { return processor.GetObjectMap().at(name).position->GetValue(); };
    const struct
    {
        // The line that sets the answer off. The answers take out an object that is just going,
        // remove X within its own removal, or put objects back on a branch that is being removed.
        const char* heard;
        std::function<void()> answer;
    } cases[] = {
        {"P goes", [&] { processor.RemoveObject(u"P"); }},
        {"P goes", [&] { processor.RemoveObject(u"X"); }},
        {"P goes",
         [&]
         {
             // Holds on to U, which the next line takes out of the machine, so that it can be
             // added again.
             const auto parent = getObject(u"U");
             processor.RemoveObject(u"U");
             processor.AddObject(parent, getObject(u"X"));
         }},
        {"U goes", [&] { processor.AddObject(NewTransform(u"new"), getObject(u"U")); }},
        {"X goes", [&] { processor.AddSubtree(*definition->GetObjectNode(u"U"), getObject(u"X")); }},
    };
    for (const auto& [heard, answer] : cases)
    {
        // The case before has removed X and what was on it, so each case starts from a full copy
        // of the definition.
        processor.Clear();
        processor.AddSubtrees(definition->GetTree().GetRoot(), nullptr);
        listener->answers[heard] = answer;
        processor.RemoveObject(u"X");
        // An answer is dropped when it has run, so an empty map shows that the line was heard.
        EXPECT_TRUE(listener->answers.empty()) << heard;
        // Whatever was added meanwhile goes with X; T and Q stand beside it and stay.
        EXPECT_THAT(processor.GetObjectNames(), ElementsAre(u"Q", u"T")) << heard;
    }
}

TEST_F(Processor, AddsObjectsWhilePluginsEditWhereTheyComeFrom)
{
    const auto magazine = Define("transform:rack ( part:a ( part:b ) )");
    // Empties the source as soon as its first object has arrived. Objects a and b have to come all
    // the same, so the processor mustn't depend on the source's tree while it adds.
    listener->answers["rack on nothing"] = [&] { magazine->RemoveDescendants(u"rack"); };
    processor.AddSubtrees(magazine->GetTree().GetRoot(), nullptr);
    EXPECT_EQ(processor.GetParentObject(u"b")->GetName(), u"a");

    Log names;
    processor.EnumerateObjects(
        [&](const vxstring& name, const rovan::vxMapValue& entry)
        {
            // Read before the removal below, because P, whose entry this is, goes along with X.
            names.push_back(ToText(entry.position->GetValue()->GetName()));
            if (name == u"P")
                processor.RemoveObject(u"X");
        });
    // U and X come after P in the order of names, but they are gone by then and aren't visited.
    // Capital letters sort before small ones.
    EXPECT_THAT(names, ElementsAre("P", "Q", "T", "a", "b", "rack"));
}

TEST_F(Processor, PlacesOnlyTheTargetsOfLines)
{
    // With lines in use, the processor places just the objects named here and leaves the others on
    // the way alone.
    processor.AddKinematicLine(u"P");
    processor.AddKinematicLine(u"Q");
    // These two are set in the ordinary way before lines are switched on, and the lines have to
    // take them over: 10 for Q and 7 for U.
    processor.SetCoordinateTransformMatrix(u"T", Shift(10));
    processor.SetAxisValue(u"U", 7, false);
    processor.SetUseKinematicLines(true);
    TakeLog();
    const vxstring onlyX[] = {u"X"};
    processor.UpdateAxesValues(onlyX, std::array{100.0F}, false);
    // Neither changes of place nor "after" are told in this mode.
    EXPECT_THAT(TakeLog(), ElementsAre("before"));
    // 100 for X from this call and 7 for U from before.
    EXPECT_EQ(GetX(u"P"), 107); // U keeps its value
    EXPECT_EQ(GetX(u"Q"), 10);
    // U isn't a target, so its place isn't brought up to date, and the value given for X isn't
    // kept either. Code that reads these while lines are in use gets the older state.
    EXPECT_EQ(GetX(u"U"), 0);
    EXPECT_EQ(processor.GetAxisValue(u"X"), 0);
    Move(100, 9);
    EXPECT_EQ(GetX(u"P"), 109);
    EXPECT_THAT([&] { processor.AddKinematicLine(u"other"); }, Raises(10));

    processor.SetUseKinematicLines(false);
    // Back in the ordinary mode the values are kept and each object is placed again, so P stands
    // at 1 + 2.
    Move(1, 2);
    EXPECT_EQ(GetX(u"P"), 3);
}

TEST_F(Processor, AnswersQuestions)
{
    Move(3, 4);
    // P at 7 seen from U at 3.
    EXPECT_EQ(processor.GetRelativeObjectTransform(u"P", u"U"), Shift(4));
    // Runs from the object's parent up to the top, without the object itself.
    EXPECT_EQ(Join(processor.GetKinematicChain(u"P")), u"U X");
    EXPECT_EQ(processor.GetParentObject(u"P")->GetName(), u"U");
    EXPECT_TRUE(processor.GetParentObject(u"X").IsNull());
    EXPECT_EQ(processor.GetChildCount(u"X"), 1);
    std::vector<vxstring> objects;
    // A parent comes before its children, and T comes before X although the definition names X
    // first. At the top there is no parent, so the prefix is left out.
    for (const auto& [object, parent] : processor.GetObjectsTopDown())
        objects.push_back((parent ? parent->GetName() + u"/" : vxstring()) + object->GetName());
    EXPECT_THAT(objects, ElementsAre(u"T", u"T/Q", u"X", u"X/U", u"U/P"));
    std::vector<vxstring> axes;
    // With a kind given, the callback gets just the objects of that kind, in the order of their
    // names.
    processor.EnumerateObjects([&](const vxstring& name, const rovan::vxMapValue&) { axes.push_back(name); },
                               rovan::mkdObjectType::TranslationalAxis);
    EXPECT_THAT(axes, ElementsAre(u"U", u"X"));
}

TEST(ProcessorOfADefinition, StartsWhereTheDefinitionSays)
{
    const auto definition = Define("slide:X ( adapter:M ( part:old ) )");
    // A second tree in the same definition, which belongs to the magazine and isn't part of the
    // machine itself.
    AddObjects(*definition, "transform:head ( part:tool )", u"magazine");
    dynamic_cast<rovan::mkdAxis&>(*definition->GetKinematicObject(u"X")).SetValue(5);
    for (const char16_t* const name : {u"M", u"head"})
        dynamic_cast<rovan::mkdCoordinateTransform&>(
            *definition->GetKinematicObject(name, definition->FindOwnerName(name)))
            .SetInitialMatrix(Shift(10));
    using Mountings = vxMachineKinematicsProcessor::Mountings;
    // Puts the magazine on the adapter M. The entry for an adapter that doesn't exist does no
    // harm.
    const auto mountings = misc::MakeAutoPointer<Mountings>(Mountings{{u"M", u"magazine"}, {u"other", u"magazine"}});

    const vxMachineKinematicsProcessor processor(definition, mountings);
    // 5 from X, 10 from M and 10 from the head. The processor starts with the value and matrices
    // in the definition, without any update.
    EXPECT_EQ(processor.GetObjectTransform(u"tool"), Shift(25));
    // What was on M gives way to the magazine's tree, so the part named old isn't among the names.
    EXPECT_THAT(processor.GetObjectNames(), ElementsAre(u"M", u"X", u"head", u"tool"));
    // The exchange takes place in the processor's copy, and the definition keeps its old part.
    EXPECT_TRUE(definition->ContainsObjectInTree(u"old", {}));
    // A processor can't do without a definition, so null is refused in the constructor.
    EXPECT_THAT([] { vxMachineKinematicsProcessor(nullptr, nullptr); }, Raises(0, u"Accessing VX_NULL pointer"));
}

} // namespace
