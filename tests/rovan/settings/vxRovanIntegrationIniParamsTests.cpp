/*
 * Round trips of the integration settings through an ini file. One test sets values, writes them
 * and reads them back with a second object; the other puts text of its own in the file and reads
 * it into an object that already holds values. Together they fix what is stored as text, what is
 * left alone and what is refused.
 */
#include <tests/rovan/settings/IniFixture.h>

#include <rovan/settings/vxRovanIntegrationIniParams.h>

#include <misc/core/vxmiscException.h>

#include <tests/support/Exceptions.h>

namespace
{

using Params = vxRovanIntegrationIniParams;

class vxRovanIntegrationIniParamsTest : public tests::IniFixture
{
};

TEST_F(vxRovanIntegrationIniParamsTest, KeepsEveryKey)
{
    Params params(GetPath());
    EXPECT_EQ(params.GetMachineLimits(), post::vxQDLParam::AllLimits);
    params.SetMachineLimits(post::vxQDLParam::RotationalLimits);
    params.SetWndstyle(true);
    params.SetReportfile(u"r");
    params.SetJobSetupFile(u"j");
    params.SetSaveStockFile(u"s");
    // 0.25 is exact in binary, so the six decimals in the file give back the same float and
    // EXPECT_EQ needs no margin.
    params.SetSaveStockTolerance(0.25f);
    params.SetGenerateStockMode(Params::GenerateStockMode(2));
    params.SetReportFileNotOnTop(true);
    params.Write();
    EXPECT_EQ(Find(u"SaveStockTolerance"), u"0.250000");
    EXPECT_EQ(Find(u"MachineLimits", u"postSettings"), u"2");

    const Params read(GetPath());
    EXPECT_EQ(read.GetMachineLimits(), post::vxQDLParam::RotationalLimits);
    EXPECT_TRUE(read.GetWndstyle());
    EXPECT_EQ(read.GetReportfile(), u"r");
    EXPECT_EQ(read.GetJobSetupFile(), u"j");
    EXPECT_EQ(read.GetSaveStockFile(), u"s");
    EXPECT_EQ(read.GetSaveStockTolerance(), 0.25f);
    EXPECT_EQ(read.GetGenerateStockMode(), 2);
    EXPECT_TRUE(read.IsReportFileNotOnTop());
}

TEST_F(vxRovanIntegrationIniParamsTest, KeepsWhatAFileDoesNotSay)
{
    // WndStyle=2 has to count as true.
    Hold("[defaults]\nWndStyle=2\nReportFile=r\n[startup]\nGenerateStockMode=1\n");
    Params params(GetPath());
    EXPECT_TRUE(params.GetWndstyle());
    EXPECT_EQ(params.GetReportfile(), u""); // files have no defaults

    params.SetJobSetupFile(u"j");
    // 5 is no mode that Read() accepts: the 1 from the first text stays, without an exception. The
    // window style and the job setup file aren't named here and stay too.
    Hold("[startup]\nGenerateStockMode=5\n");
    params.Read();
    EXPECT_TRUE(params.GetWndstyle());
    EXPECT_EQ(params.GetJobSetupFile(), u"j");
    EXPECT_EQ(params.GetGenerateStockMode(), 1);

    // Unlike a mode out of range, text that isn't a number makes Read() throw.
    Hold("[startup]\nSaveStockTolerance=x\n");
    EXPECT_THAT([&] { params.Read(); }, tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
}

} // namespace
