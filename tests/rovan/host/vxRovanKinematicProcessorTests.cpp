/*
 * Checks that a machine described in XML can be loaded, moved along its axes and reset, and that
 * bad input raises an error with the right code and text. The tests load from a temporary machine
 * folder or from a definition already read, apply axis values, then compare the resulting
 * transforms. One shared machine description serves the three tests, so a change to its axes or
 * offsets alters their expected numbers.
 */
#include <rovan/host/vxRovanKinematicProcessor.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <cmath>

namespace
{

using namespace tests;
using misc::vxstring;

/// A round table with a pallet, and a head that slides above it.
constexpr char Mill[] = R"(
<axis id="C" type="rotation" x="0" y="0" z="1" rzx="0" rzy="0" rzz="0" initial_value="90">
  <transform id="pallet" initialvalue="1,0,0,10,0,1,0,0,0,0,1,0,0,0,0,1"/>
</axis>
<axis id="X" type="translation" x="1" y="0" z="0">
  <transform id="head" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1">
    <transform id="spindle" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1"/>
  </transform>
</axis>
<transform id="bed" initialvalue="1,0,0,0,0,1,0,0,0,0,1,0,0,0,0,1"/>)";

/// Where the head stands above the table.
void ExpectHeadAt(const vxRovanKinematicProcessor& machine, float x, float y)
{
    // The position is measured in the pallet's frame, so turning the table changes it even when
    // the head stays still. The tolerance absorbs rounding in the rotation.
    const auto place = machine.GetRelativeObjectTransform(u"head", u"pallet").GetTranslation();
    EXPECT_NEAR(place.x, x, 1e-4);
    EXPECT_NEAR(place.y, y, 1e-4);
}

TEST(vxRovanKinematicProcessor, MovesAMachineFromItsFile)
{
    const MachineFolder folder;
    folder.Write(Mill);
    vxRovanKinematicProcessor machine(folder.GetPath());
    EXPECT_EQ(machine.GetAxisValue(u"C"), 90);
    // X is listed twice and the last value wins. With C at its initial 90, a head at (100, 0) is
    // seen from the turned table at (0, -100); the pallet's own offset of 10 does not show in the
    // result.
    machine.ApplyAxisValues({{u"X", 1}, {u"X", 100}});
    ExpectHeadAt(machine, 0, -100);
    machine.ApplyAxisValues({{u"C", 180}});
    ExpectHeadAt(machine, -100, 0);

    // Held by reference across the next call: the spindle is a child of the head, so the same
    // reference must then show the head's new height.
    const auto& spindle = machine.GetObjectTransform(u"spindle");
    machine.SetCoordinateTransformMatrix(u"head", vxRovanKinematicProcessor::Matrix::CreateTranslation({0, 0, 50}));
    EXPECT_EQ(spindle.GetTranslation().z, 50);
    machine.ResetAxes();
    // X is back at 0, which puts the head on the table's axis, so this holds for any angle of C.
    ExpectHeadAt(machine, 0, 0);
}

TEST(vxRovanKinematicProcessor, LeavesTheDefinitionAsItIs)
{
    const MachineFolder folder;
    folder.Write(Mill);
    const auto definition = folder.Read();
    vxRovanKinematicProcessor machine(definition);
    // Both processors share one definition, so moving the first must change neither the second nor
    // the definition.
    vxRovanKinematicProcessor other(definition);
    machine.ApplyAxisValues({{u"X", 100}});
    EXPECT_EQ(machine.GetObjectTransform(u"head").GetTranslation().x, 100);
    EXPECT_EQ(other.GetObjectTransform(u"head").GetTranslation().x, 0);
    EXPECT_EQ(definition->GetKinematicObject(u"head")->GetTransform().GetTranslation().x, 0);
}

TEST(vxRovanKinematicProcessor, SaysWhatIsWrong)
{
    const struct
    {
        // Null means that no file is written to the folder.
        const char* document;
        std::uint32_t code;
        const char* text; ///< somewhere in the message
    } cases[] = {{nullptr, codes::NoFile, "machine.xml"},
                 {R"(<transform id="twice" initialvalue=""/><transform id="twice" initialvalue=""/>)",
                  codes::NameIsTaken,
                  "twice"},
                 {Mill, codes::AxisNameNotFound, "Could not find axis name.:\n Y"}};
    for (const auto& [document, code, text] : cases)
    {
        const MachineFolder folder;
        if (document != nullptr)
            folder.Write(document);
        try
        {
            vxRovanKinematicProcessor machine(folder.GetPath());
            machine.ApplyAxisValues({{u"Y", 1}});
            // Reached only if neither the constructor nor the axis call threw.
            ADD_FAILURE() << text;
        }
        catch (const misc::vxException& error)
        {
            EXPECT_EQ(error.GetErrorCode(), code) << text;
            EXPECT_THAT(error.GetMessageWithHistory().ToAscii(), testing::HasSubstr(text));
        }
    }
}

} // namespace
