/*
 * Checks that a generic machine definition accepts only a complete set of axes, and that a change
 * of units reaches its axes, dynamics and parameters. Linear and Rotary build axes that differ in
 * name and order only, so each case shows one reason for refusal.
 */
#include <post/vxGenericPostDef.h>
#include <post/vxPostException.h>

#include <tests/support/Exceptions.h>

namespace
{

using post::GenericAxis;
using enum GenericAxis::Order;
using Units = measures::vxUnitsFactory;

GenericAxis Linear(const char16_t* name, GenericAxis::Order order)
{
    // The limits differ in size, so that a mix-up of minimum and maximum would show after a
    // conversion.
    return {.name = name, .type = GenericAxis::Type::Translation, .order = order, .minimum = -10, .maximum = 20};
}

GenericAxis Rotary(const char16_t* name, GenericAxis::Order order)
{
    return {.name = name,
            .type = GenericAxis::Type::Rotation,
            .order = order,
            .point = {1, 2, 3},
            .minimum = -120,
            .maximum = 120};
}

TEST(vxGenericPostDefTest, ChecksItsAxes)
{
    const GenericAxis x = Linear(u"X", First);
    const GenericAxis y = Linear(u"Y", Second);
    const GenericAxis z = Linear(u"Z", Third);
    // Has only a name, and the case with six axes shows that it is accepted next to the ordered
    // ones.
    const GenericAxis w{.name = u"W"};
    // Three and six axes pass, two and seven don't. Seven axes called X report the count and not
    // the name, so the count is checked first. Names are compared across types, orders within one:
    // a rotation that is third doesn't replace the missing third translation. The sequence in the
    // list doesn't matter, as z, y, x passes.
    const struct
    {
        const char* name;
        std::vector<GenericAxis> axes;
        std::uint32_t error;
    } cases[] = {
        {"two", {x, y}, post::codes::InvalidAxisCount},
        {"seven, of one name", {x, x, x, x, x, x, x}, post::codes::InvalidAxisCount},
        {"one name for two types", {x, y, z, Rotary(u"X", First)}, post::codes::DuplicateAxisName},
        {"two first ones", {x, Linear(u"Y", First), z}, post::codes::DuplicateAxis},
        {"no third one", {x, y, Rotary(u"A", Third)}, post::codes::MissingTranslationAxis},
        {"no first rotation", {x, y, z, Rotary(u"A", Second)}, post::codes::MissingRotationAxis},
        {"no second rotation", {x, y, z, Rotary(u"A", Third), Rotary(u"C", First)}, post::codes::MissingRotationAxis},
        {"three axes", {z, y, x}, 0},
        {"six axes", {x, y, z, Rotary(u"A", Second), Rotary(u"C", First), w}, 0},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        vxGenericPostDef definition;
        definition.axes = each.axes;
        // An error of 0 stands for a definition that has to pass.
        if (each.error == 0)
            EXPECT_NO_THROW(definition.ValidateAxes());
        else
            EXPECT_THAT([&] { definition.ValidateAxes(); }, tests::Raises<post::vxPostException>(each.error));
    }
}

TEST(vxGenericPostDefTest, ConvertsItsLengths)
{
    vxGenericPostDef inInches(Units::Inch);
    inInches.axes = {Linear(u"X", First), Rotary(u"A", First)};
    inInches.machineDynamics.emplace(Units::Inch).feedRate = 100;
    inInches.parameters.emplace(Units::Inch);

    // Each conversion works on its own copy, so the second one starts from inches again.
    vxGenericPostDef converted = inInches;
    converted.SetUnits(Units::Metric);
    // -10 and 20 inches become -254 and 508 mm. The limits of the rotary axis are degrees and stay
    // as they are, while its point is a length and is converted.
    EXPECT_EQ(converted.axes[0].minimum, -254);
    EXPECT_EQ(converted.axes[0].maximum, 508);
    EXPECT_EQ(converted.axes[1].minimum, -120);
    EXPECT_EQ(converted.axes[1].point.z, 3 * 25.4);
    EXPECT_EQ(converted.machineDynamics->feedRate, 2540);
    EXPECT_EQ(converted.parameters->retractDistForLargeAngleChange, 4 * 25.4);

    // A change of the meaning alone spares the parts' numbers as well, but not those of parts in other units.
    vxGenericPostDef renamed = inInches;
    // This call already turns the feed rate of 100 into 2540. The definition's own change below
    // must not touch it again, although the limits and the parameters keep their numbers and only
    // get the new unit.
    renamed.machineDynamics->SetUnits(Units::Metric);
    renamed.SetUnits(Units::Metric, true);
    EXPECT_EQ(renamed.axes[0].maximum, 20);
    EXPECT_EQ(renamed.parameters->retractDistForLargeAngleChange, 4);
    EXPECT_EQ(renamed.parameters->GetUnits(), Units::Metric);
    EXPECT_EQ(renamed.machineDynamics->feedRate, 2540);
}

} // namespace
