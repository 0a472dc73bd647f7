/*
 * Drives the collision plugin with small bodies at known places and compares what a listener hears
 * with the expected pairs. Objects are added first, then pairs of their names; Check passes on
 * pending changes, runs the collision check and returns the events as short texts. Further tests
 * replace the checker used for stocks by one that writes down its calls, and follow a tailstock
 * step by step as it approaches, supports and leaves a part. Several tests build on the state left
 * by their previous steps, so the order of the calls matters.
 */
#include <rovan/collision/vxRovanCollisionCheckPlugin.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdWorkPiece.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxSpeedShapeTool.h>

#include <tests/rovan/machine/model/Objects.h>
#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/Meshes.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::mkdFixture;
using rovan::mkdHeldTool;
using rovan::mkdPolygonalGeometry;
using rovan::mkdStockGeometry;
using rovan::mkdTailStock;
using rovan::mkdWorkPiece;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Plugin = vxRovanCollisionCheckPlugin;

mkdHeldTool::Tool NewMill()
{
    // With a diameter of 2 the mill reaches 1 to each side of its axis, the figure on which the
    // distances in the tests rest.
    return misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = 2,
                         .fluteLength = 20,
                         .shoulderLength = 20,
                         .holder = cadcam::vxHolderDefinition(2, 10, measures::vxUnitsFactory::Metric),
                         .arbor = cadcam::vxArborDefinition(2, 10, measures::vxUnitsFactory::Metric),
                         .units = Metric});
}

/// No body can be made of it.
mkdHeldTool::Tool NewFlatTool()
{
    return cadcam::vxSpeedShapeTool(cadcam::vxHolderDefinition(measures::vxUnitsFactory::Metric),
                                    cadcam::vxArborDefinition(measures::vxUnitsFactory::Metric),
                                    {.A = 10, .D = 5, .G = 20},
                                    measures::vxUnitsFactory::Metric)
        .Copy();
}

// Turns events into texts that can be compared: "a*b" is a collision and "a~b" a near miss. The
// names stay in the order in which the event gives them, so the tests also notice swapped
// partners.
class Listener final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        heard.push_back(event.GetFirstObjectId().ToAscii() + "*" + event.GetSecondObjectId().ToAscii());
    }
    void OnProximityEvent(const vxRovProximityEvent& event) override
    {
        heard.push_back(event.GetFirstObjectId().ToAscii() + "~" + event.GetSecondObjectId().ToAscii());
    }

    std::vector<std::string> heard;
};

// Common ground of the plugin tests. The plugin is given plain pointers to the objects, which the
// list here keeps alive; members are destroyed in reverse order, so the plugin goes before the
// objects and the log goes last. The listener is created after the plugin and can therefore be
// registered only in the body of the constructor.
class PluginTests : public testing::Test
{
protected:
    explicit PluginTests(double safetyDistance = 0) : plugin(0, {}, false, false, safetyDistance, {}, true)
    {
        plugin.RegisterNotificationHandler(listener, true);
    }

    /// A cube with sides of 1.
    template <class Kind>
    auto Add(const vxstring& name, float x)
    {
        const auto object = misc::MakeAutoPointer<Kind>(
            name, misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()), vxstring(), Metric);
        object->SetTransform(Matrix::CreateTranslation({x, 0, 0}));
        plugin.AddKinematicObject(object.Get());
        objects.emplace_back(object);
        return object;
    }
    auto AddTool(const vxstring& name, const mkdHeldTool::Tool& tool)
    {
        const auto object =
            misc::MakeAutoPointer<mkdHeldTool>(name, tool, 0.1, vxstring(), mkdHeldTool::Appearances(), Metric, false);
        plugin.AddKinematicObject(object.Get());
        objects.emplace_back(object);
        return object;
    }
    std::vector<std::string> Check()
    {
        listener->heard.clear();
        // Changes made to the objects themselves, such as a new tool or mesh, reach the plugin
        // here, so this has to come before the check.
        plugin.UpdateChangedObjects();
        const bool isFound = plugin.CheckCollision(false);
        // The returned flag and the events must agree, in whichever way the collision was found.
        EXPECT_EQ(isFound, !listener->heard.empty());
        return listener->heard;
    }

    ApplicationLog log;
    std::vector<misc::vxAutoPointer<rovan::mkdKinematicObject>> objects;
    Plugin plugin;
    const misc::vxAutoPointer<Listener> listener = misc::MakeAutoPointer<Listener>();
};

TEST_F(PluginTests, GoesOnWithoutAToolThatHasNoBody)
{
    Add<mkdFixture>(u"vice", 0);
    Add<mkdFixture>(u"door", 0);
    const auto holder = AddTool(u"tool", NewFlatTool());
    // Taking the lines also empties the log, so the later look at it shows only what was written
    // since.
    EXPECT_THAT(log.TakeLines(), ElementsAre(HasSubstr("The object tool can't take part in collision checking. (\"")));
    plugin.AddCollisionPair(u"tool", u"vice", {});
    plugin.AddCollisionPair(u"door", u"vice", {});
    EXPECT_THAT(Check(), ElementsAre("door*vice"));
    // Another tool without a body and a higher version make the plugin look again, but the message
    // must not be repeated.
    holder->SetTool(NewFlatTool(), 0.1, {}, true);
    holder->IncreaseVersion();
    EXPECT_THAT(Check(), ElementsAre("door*vice"));
    EXPECT_THAT(log.TakeLines(), IsEmpty()) << "told already";

    // A tool that has a body takes part at once, through the pair that was added while it had
    // none. Exclude takes it out again, and the next tool brings it back.
    holder->SetTool(NewMill(), 0.1, {}, false);
    EXPECT_THAT(Check(), ElementsAre("tool*vice", "door*vice"));
    holder->Exclude();
    EXPECT_THAT(Check(), ElementsAre("door*vice"));
    holder->SetTool(NewMill(), 0.1, {}, false);
    EXPECT_THAT(Check(), ElementsAre("tool*vice", "door*vice"));
}

/// Does something once when the log is written.
struct ReactingLog final : misc::vxTxtOutputStream
{
    void Write(const misc::vxWarningMessage& /*line*/) override {}
    void Write(const vxstring& /*text*/) override
    {
        // The reaction is taken out of the member before it runs. It thus happens only once, even
        // if it causes another message, and the function stays alive until it has returned.
        if (react)
            std::exchange(react, {})();
    }

    std::function<void()> react;
};

TEST_F(PluginTests, LetsWhoHearsOfAnObjectTakeItAway)
{
    Add<mkdFixture>(u"vice", 0);
    const auto holder = AddTool(u"tool", NewMill());
    plugin.AddCollisionPair(u"tool", u"vice", {});
    // The tool had a body when it was added, so nothing has been logged about it yet. The message
    // comes during Check, and the reaction removes the object while the plugin is still busy with
    // it.
    holder->SetTool(NewFlatTool(), 0.1, {}, true);
    holder->IncreaseVersion();
    const auto stream = misc::MakeAutoPointer<ReactingLog>();
    stream->react = [&] { plugin.RemoveObject(u"tool"); };
    rovan::SetApplicationLogger(misc::MakeAutoPointer<misc::vxLogger>(stream));
    EXPECT_THAT(Check(), IsEmpty());
    EXPECT_FALSE(stream->react);
    EXPECT_FALSE(plugin.IsObjectRegistered(u"tool"));
}

/// Whatever switches an object off for its own reason leaves the others' alone.
TEST_F(PluginTests, KeepsTheReasonsApartForWhichObjectsAreOff)
{
    const auto part = Add<mkdWorkPiece>(u"part", 0);
    Add<mkdFixture>(u"vice", 0);
    plugin.AddCollisionPair(u"part", u"vice", {});
    EXPECT_THAT(Check(), ElementsAre("part*vice"));

    // The pair is named the other way round than it was added, which makes no difference. While it
    // is left out, neither switching the part off and on nor taking its mesh away and giving it a
    // new one may bring the collision back; only the empty list does.
    plugin.LeaveOutPairs({{u"vice", u"part"}});
    EXPECT_THAT(Check(), IsEmpty());
    plugin.EnableObject(u"part", false);
    plugin.EnableObject(u"part", true);
    EXPECT_THAT(Check(), IsEmpty());
    part->SetMesh({});
    EXPECT_THAT(Check(), IsEmpty());
    part->SetMesh(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()));
    EXPECT_THAT(Check(), IsEmpty());
    plugin.LeaveOutPairs({});
    EXPECT_THAT(Check(), ElementsAre("part*vice"));

    plugin.EnableObject(u"part", false);
    part->SetMesh(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()));
    EXPECT_THAT(Check(), IsEmpty());
    plugin.EnableObject(u"part", true);
    EXPECT_THAT(Check(), ElementsAre("part*vice"));

    plugin.EnableObject(u"vice", false);
    // Now vice is off for two reasons and part for one. Enabling part does not end its being left
    // out; the shorter list frees vice from one reason, but it stays disabled. After vice is
    // enabled, part is still on the list, so only the empty list restores the collision.
    plugin.LeaveOut({u"part", u"vice"});
    plugin.EnableObject(u"part", true);
    plugin.LeaveOut({u"part"});
    EXPECT_THAT(Check(), IsEmpty());
    plugin.EnableObject(u"vice", true);
    EXPECT_THAT(Check(), IsEmpty());
    plugin.LeaveOut({});
    EXPECT_THAT(Check(), ElementsAre("part*vice"));
}

/// They may be larger than the dimensions say.
TEST_F(PluginTests, LooksAtTheMeshesThatAHostGivesATool)
{
    Add<mkdFixture>(u"vice", 30);
    const auto holder = AddTool(u"tool", NewMill());
    plugin.AddCollisionPair(u"tool", u"vice", {});
    EXPECT_THAT(Check(), IsEmpty());
    constexpr std::int32_t HolderPart = 3;
    // The mill itself stays far from the vice at 30, so the collision can come only from the mesh,
    // 40 long, given for this part. Once a tool comes without meshes, its dimensions count again,
    // though the switch for meshes stays on.
    holder->SetTool(NewMill(), 0.1, {{HolderPart, Block({40, 1, 1})}}, false);
    holder->SetUsePartMeshes(true);
    EXPECT_THAT(Check(), ElementsAre("tool*vice"));
    holder->SetTool(NewMill(), 0.1, {}, false);
    EXPECT_THAT(Check(), IsEmpty());
}

TEST_F(PluginTests, FollowsNames)
{
    const auto vice = Add<mkdFixture>(u"vice", 0);
    Add<mkdFixture>(u"door", 0);
    Add<mkdFixture>(u"wall", 0);
    plugin.AddCollisionPair(u"vice", u"door", {});
    plugin.AddCollisionPair(u"wall", u"vice", {});
    // The object and the plugin are told of the new name separately. The pairs must follow it
    // whether the name stands first or second, and removing the object by the new name ends both.
    vice->SetName(u"jaw");
    plugin.RenameObject(u"vice", u"jaw");
    EXPECT_THAT(Check(), ElementsAre("jaw*door", "wall*jaw"));
    plugin.RemoveObject(u"jaw");
    EXPECT_THAT(Check(), IsEmpty());
}

struct NearMissTests : PluginTests
{
    NearMissTests() : PluginTests(2) {}
};

TEST_F(NearMissTests, MatterForToolsButNotWithThePartAndItsClamps)
{
    AddTool(u"tool", NewMill()); // reaches to x = 1
    // Column, part and vice stand at the same place, within 2 of the tool, yet only the column is
    // reported; the wall is 1.5 further out and beyond that distance. Wall and vice are just 0.5
    // apart, but neither is a tool. A distance given for the pair itself, here 1.5, makes the vice
    // count too.
    Add<mkdPolygonalGeometry>(u"column", 2);
    Add<mkdPolygonalGeometry>(u"wall", 3.5F);
    Add<mkdWorkPiece>(u"part", 2);
    Add<mkdFixture>(u"vice", 2);
    for (const char16_t* const other : {u"column", u"wall", u"part", u"vice"})
        plugin.AddCollisionPair(other, u"tool", {});
    plugin.AddCollisionPair(u"wall", u"vice", {});
    EXPECT_THAT(Check(), ElementsAre("column~tool"));
    plugin.AddCollisionPair(u"vice", u"tool", {1.5});
    EXPECT_THAT(Check(), ElementsAre("column~tool", "vice~tool")) << "somebody asks for it";
}

/// Writes down what changes, and finds a collision.
struct FakeStockChecker final : StockCollisionChecker
{
    // The story is held by reference and written to even by the destructor, so it has to outlive
    // the checker.
    explicit FakeStockChecker(std::string& story) : m_story(story) {}
    ~FakeStockChecker() override { m_story += " gone"; }

    void SetTolerance(double tolerance) override
    {
        m_story += " deeper than " + std::to_string(static_cast<int>(tolerance * 100)) + "%";
    }
    void AddObject(const rovan::mkdKinematicObject& object) override { m_story += " +" + object.GetName().ToAscii(); }
    void RemoveObject(const vxstring& name) override { m_story += " -" + name.ToAscii(); }
    void EnableCollisionPartner(const vxstring& name, bool isEnabled) override
    {
        // Writes only the first setting for a name and real changes after it, so repeated calls
        // with the same value leave no trace in the story.
        if (const auto [entry, isNew] = m_switches.try_emplace(name, isEnabled); isNew || entry->second != isEnabled)
            m_story += (isEnabled ? " on:" : " off:") + name.ToAscii();
        m_switches[name] = isEnabled;
    }
    void ObjectChanged(const vxstring& name, const Matrix& /*place*/) override { m_story += " @" + name.ToAscii(); }
    void ObjectChanged(const vxstring& name, const Matrix& /*from*/, const Matrix& /*to*/) override
    {
        m_story += " >" + name.ToAscii();
    }
    void BeginNextPiece() override {}
    [[nodiscard]] bool AwaitsCuts() override { return true; }
    [[nodiscard]] Events CheckCollision(misc::Attempts& /*attempts*/) override
    {
        // Found whatever the objects do, and with vice named first, so a test can tell this event
        // from the plugin's own "stock*vice".
        return {misc::MakeAutoPointer<vxRovCollisionEvent>(u"vice", u"stock", 0, 0)};
    }

private:
    std::string& m_story;
    std::map<vxstring, bool> m_switches;
};

TEST_F(PluginTests, LeavesStocksToThoseWhoCutThem)
{
    std::string story;
    const auto take = [&] { return std::exchange(story, {}); };
    Add<mkdStockGeometry>(u"stock", 0);
    Add<mkdFixture>(u"vice", 0);
    Add<mkdWorkPiece>(u"part", 0);
    AddTool(u"tool", NewMill());
    plugin.AddCollisionPair(u"stock", u"vice", {});
    plugin.AddCollisionPair(u"stock", u"tool", {});
    EXPECT_THAT(Check(), ElementsAre("stock*vice")) << "nobody cuts it";
    // The names are swapped on purpose; a pair has no direction when it is removed.
    plugin.RemoveCollisionPair(u"vice", u"stock");

    plugin.SetStockCheckers(
        [&](const mkdStockGeometry& stock, bool /*isDynamic*/, double /*safetyDistance*/)
        {
            story += " for " + stock.GetName().ToAscii();
            return std::make_unique<FakeStockChecker>(story);
        });
    // Only vice and part are handed to the checker. The tool and the stock itself are paired with
    // the stock as well but do not appear in the story.
    for (const char16_t* const other : {u"vice", u"part", u"tool", u"stock"})
        plugin.AddCollisionPair(other, u"stock", {});
    EXPECT_EQ(take(), " for stock deeper than 0% +vice on:vice +part on:part");
    EXPECT_THAT(Check(), ElementsAre("vice*stock"));
    plugin.LeaveOutPairs({{u"part", u"stock"}});
    EXPECT_EQ(take(), " off:part");
    // The stock is switched off while the list changes. After it is back, only vice has been newly
    // switched off; part was off before and is not mentioned again.
    plugin.EnableObject(u"stock", false);
    plugin.LeaveOutPairs({{u"stock", u"vice"}, {u"part", u"stock"}});
    plugin.EnableObject(u"stock", true);
    EXPECT_EQ(take(), " off:vice");
    plugin.UpdateObjectGeometry(u"vice");
    plugin.SetCollisionDetectionTolerance(0.5, {});
    plugin.ObjectChanged(u"vice", Matrix());
    plugin.ObjectChanged(u"vice", Matrix(), Matrix());
    plugin.RemoveObject(u"vice");
    // Removing the stock destroys its checker while story still exists; the plugin belongs to the
    // fixture and lives longer than this local variable.
    plugin.RemoveObject(u"stock");
    EXPECT_EQ(take(), " +vice deeper than 50% @vice >vice -vice gone");
}

/// Stocks are looked at before they are cut, and then not again.
TEST_F(PluginTests, TellsStocksInTimeThatATailstockComes)
{
    std::string story;
    plugin.SetStockCheckers([&](const mkdStockGeometry& /*stock*/, bool /*isDynamic*/, double /*safetyDistance*/)
                            { return std::make_unique<FakeStockChecker>(story); });
    Add<mkdStockGeometry>(u"stock", 0);
    const auto centre = Add<mkdTailStock>(u"centre", 5);
    plugin.AddCollisionPair(u"centre", u"stock", {});
    plugin.SetCollisionDetectionTolerance(0.01, {});
    // The checker first heard of the tailstock when the pair was added, so the first step writes
    // nothing. Standing still at 5 switches it off in the second, and the move to 0.5 switches it
    // on. AwaitsCuts must already do this, and the check after it must add nothing.
    for (const auto& [place, switched] : {std::pair(5.0F, ""), {5.0F, " off:centre"}, {0.5F, " on:centre"}})
    {
        centre->SetTransform(Matrix::CreateTranslation({place, 0, 0}));
        story.clear();
        EXPECT_TRUE(plugin.AwaitsCuts());
        EXPECT_EQ(story, switched);
        plugin.CheckCollision(false);
        EXPECT_EQ(story, switched);
    }

    // The tailstock has not moved since the last step and is switched off here. Its move to 5
    // comes after that look, so CheckCollision has to notice it and switch it on again.
    EXPECT_TRUE(plugin.AwaitsCuts());
    story.clear();
    centre->SetTransform(Matrix::CreateTranslation({5, 0, 0})); // by a handler that hears of a cut
    plugin.ObjectChanged(u"centre", centre->GetTransform());
    plugin.CheckCollision(false);
    EXPECT_EQ(story, " @centre on:centre");
    plugin.RemoveObject(u"stock"); // the checker has the story
}

TEST(TailstockWatch, LeavesOutATailstockThatSupportsItsPart)
{
    rovan::vxRovanMachDef machine(Metric, true);
    // The axis runs along x through the middle of the part, which hangs on the spindle, while the
    // tailstock hangs on nothing that turns.
    const auto spindle = NewRotaryAxis(u"C", {1, 0, 0}, {0, 0.5F, 0.5F});
    machine.AddObjectToMainTree(spindle, {});
    const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>());
    const auto part = misc::MakeAutoPointer<mkdWorkPiece>(u"part", mesh, vxstring(), Metric);
    machine.AddObjectToMainTree(part, spindle);
    const auto tailstock = misc::MakeAutoPointer<mkdTailStock>(u"tailstock", mesh, vxstring(), Metric);
    machine.AddObjectToMainTree(tailstock, {});

    // The steps build on each other, as the watch remembers earlier places. Standing still needs
    // no check, nor does giving way from 0.8 to 0.9. Creeping back is measured from there: 0.892
    // is 0.008 deeper and within the tolerance of 0.01, but 0.884 makes it 0.016, although each
    // step alone is small. Off the axis, contact is checked again.
    const struct
    {
        const char* name;
        Point place;
        bool isChecked;
    } steps[] = {{"far away", {5, 0, 0}, true},
                 {"it stands", {5, 0, 0}, false},
                 {"it comes", {3, 0, 0}, true},
                 {"it touches", {0.95F, 0, 0}, true},
                 {"it stays there", {0.95F, 0, 0}, false},
                 {"it is pressed in", {0.8F, 0, 0}, true},
                 {"it gives way", {0.9F, 0, 0}, false},
                 {"it creeps back", {0.892F, 0, 0}, false},
                 {"and further", {0.884F, 0, 0}, true},
                 {"it leaves the axis", {0.9F, 0.3F, 0}, true},
                 {"and goes away from it", {0.9F, 0.5F, 0}, true},
                 {"it is gone", {2, 0, 0}, false},
                 {"in the middle of the part, which is on the axis", {0, 0, 0}, true}};
    TailstockWatch watch;
    for (const auto& [name, place, isChecked] : steps)
    {
        tailstock->SetTransform(Matrix::CreateTranslation(place));
        EXPECT_EQ(watch.MustBeChecked(*tailstock, *part, &machine, 0.01F), isChecked) << name;
    }
    // The part has to be the one that an axis turns, so the order of the two names matters.
    EXPECT_TRUE(TailstockWatch::IsAligned(machine, u"tailstock", u"part"));
    EXPECT_FALSE(TailstockWatch::IsAligned(machine, u"part", u"tailstock")) << "nothing turns it";
}

} // namespace
