/*
 * Covers the start-up parameters: how ini entries become values, what stands in for missing ones,
 * which values the setters refuse, and where message texts come from. Params are built from ini
 * text by way of Read, from the name of a resource file, or from nothing. Refusals are told apart
 * by the number in the exception, and the values held before must outlast them.
 */
#include <tests/rovan/settings/IniFixture.h>

#include <rovan/errors/vxRovanParameterException.h>
#include <rovan/settings/vxRovanStartUpParams.h>

#include <misc/messages/codes.h>
#include <misc/messages/vxLocaleDefault.h>

#include <tests/support/Exceptions.h>

namespace
{

using Params = vxRovanStartUpParams;

class vxRovanStartUpParamsTest : public tests::IniFixture
{
};

TEST_F(vxRovanStartUpParamsTest, TakesOverWhatTheIniFileSays)
{
    const Params params(Read("[startup]\nmultisample=8\nshowTool[3]=2\ndisplayunitsystem=inch\nstltolerance=0.5\n"
                             "verifierFileName=\\v\ndefkeyfilename=\\d\ncrtkeyfilename=\\c\nSimulationMetrics=2\n"));
    EXPECT_EQ(params.GetMultisample(), 8);
    // The file counts tools from 1 and the getter from 0, so showTool[3] is tool 2 here. A tool
    // without an entry gives -1.
    EXPECT_EQ(params.IsShowTool(2), 2);
    EXPECT_EQ(params.IsShowTool(1), -1);
    EXPECT_EQ(params.GetDisplayUnitSystem(), measures::vxUnitsFactory::Inch);
    EXPECT_EQ(params.GetSTLTolerance(), 0.5);
    EXPECT_EQ(params.GetSimulationMetrics(), Params::TimeBased);
    EXPECT_EQ(params.GetVerifierFileName(), u"\\v");
    EXPECT_EQ(params.GetDefKeyFileName(), u"\\d");
    EXPECT_EQ(params.GetCrtKeyFileName(), u"");
    // Neither this name nor the resource file has an entry in the text: the first falls back to
    // the ini file itself, the second to a library in the directory of the executables.
    EXPECT_EQ(params.GetToolpathGraphicIniFileName(), GetPath());
    EXPECT_EQ(params.GetResourceFileName(), vxRovanIniParams::GetExecutablesDirectory() + u"vxRovan_res.dll");
    EXPECT_EQ(Params(Read("[startup]\nresourcefilename=\\r")).GetResourceFileName(), u"\\r");
}

TEST_F(vxRovanStartUpParamsTest, StaysWhenItIsMovedFrom)
{
    Params params(u"\\texts.dll");
    params.SetMultisample(8);
    Params& same = params;
    // Through the reference the object is moved to itself, which must not empty it.
    params = std::move(same);
    const Params taken = std::move(params);
    // A move has to leave its source as it was, so both objects are expected to hold the same
    // values. The braces copy them, which puts the copy constructor to the test as well.
    for (const Params& each : {taken, params}) // NOLINT(bugprone-use-after-move)
    {
        EXPECT_EQ(each.GetResourceFileName(), u"\\texts.dll");
        EXPECT_EQ(each.GetMultisample(), 8);
    }
}

TEST_F(vxRovanStartUpParamsTest, StartsWithOlderFiles)
{
    // The target tolerance comes from parttolerance: 0.5 differs from the 0.1 that an object has
    // without a file. The entry colldettolerance doesn't reach the STL tolerance, which stays 0.
    const Params params(Read("[startup]\ncolldettolerance=0.1\nparttolerance=0.5\n"));
    EXPECT_EQ(params.GetTargetTolerance(), 0.5);
    EXPECT_EQ(params.GetSTLTolerance(), 0);
}

TEST_F(vxRovanStartUpParamsTest, RefusesValuesThatCantBe)
{
    using exceptions::vxRovanParameterException;
    Params params;
    // A negative value as small as a rounding error is accepted, and kept as it is rather than set
    // to 0, as the check further down shows.
    params.SetSTLTolerance(-1e-13);
    EXPECT_THAT([&] { params.SetTargetTolerance(-0.001); }, tests::Raises<vxRovanParameterException>(134));
    EXPECT_THAT([&] { params.SetSTLTolerance(-0.001); }, tests::Raises<vxRovanParameterException>(135));
    for (const int number : {0, 4})
        EXPECT_THAT([&] { params.SetSimulationMetrics(static_cast<Params::vxSimulationMetrics>(number)); },
                    tests::Raises<vxRovanParameterException>(156));
    // Two colours are refused, since the array needs three, one for each axis of the cross.
    EXPECT_THAT([&] { params.SetCoordinateSystemColor({{}, {}}); },
                tests::Raises(0, u"Invalid coordinate cross color array!"));
    // Without a unit system from a file or a setter, the getter throws instead of choosing one.
    EXPECT_THAT([&] { (void)params.GetDisplayUnitSystem(); }, testing::Throws<misc::vxException>());

    // The refused calls must have changed nothing: these are the values from construction, apart
    // from the tiny STL tolerance that was accepted.
    EXPECT_EQ(params.GetTargetTolerance(), 0.1);
    EXPECT_EQ(params.GetSTLTolerance(), -1e-13);
    EXPECT_EQ(params.GetSimulationMetrics(), Params::MoveBased);
    EXPECT_EQ(params.GetCoordinateSystemColor().size(), 3u);
    // Values from a file meet the same check as those from the setter, so construction itself
    // throws.
    EXPECT_THAT([&] { Params(Read("[startup]\nstltolerance=-0.5\n")); }, tests::Raises<vxRovanParameterException>(135));
}

TEST_F(vxRovanStartUpParamsTest, HasTextsWithoutALibrary)
{
    // A library that can't be found is no error: a handler is still there and has a text for
    // message 134.
    Params params(u"\\no such folder\\texts.dll");
    EXPECT_FALSE(params.HasCustomLocalizer());
    EXPECT_NE(params.GetLocalizationHandler()->GetMsg(u"ErrorMessages", 134), u"");

    const auto locale = misc::MakeAutoPointer<interact::vxLocaleDefault>();
    params.SetLocalizationHandler(locale);
    EXPECT_TRUE(params.HasCustomLocalizer());
    EXPECT_EQ(params.GetLocalizationHandler().Get(), locale.Get());
    // Null takes the custom handler away again.
    params.SetLocalizationHandler(nullptr);
    EXPECT_FALSE(params.HasCustomLocalizer());
}

} // namespace
