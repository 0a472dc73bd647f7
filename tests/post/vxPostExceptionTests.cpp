/*
 * Checks the texts that belong to error codes, and that a copied exception keeps its history and
 * its report on limits when it is thrown again.
 */
#include <post/vxPostException.h>
#include <post/vxQuadrelException.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxstring;
using post::vxPostException;

TEST(vxPostExceptionTest, KnowsItsTexts)
{
    // The codes include both sides of the known range and a gap within it: 5004 has no text,
    // though 5001 and 5065 do.
    const std::pair<std::uint32_t, const char16_t*> cases[] = {
        {0, u"Unknown exception."},
        {4999, u"Unknown exception."},
        {5001, u"Null vector passed."},
        {5004, u"Unknown exception."},
        {5065, u"vxGenericPostDef object: Invalid number of axis"},
        {5303, u"Use of a member function of an abstract class."},
        {5304, u"Unknown exception."},
    };
    for (const auto& [code, text] : cases)
        EXPECT_EQ(vxPostException(code).GetMessage(), text) << code;
    // The other exception class has texts of its own, so the same code reads differently there.
    EXPECT_EQ(vxQuadrelException(5303).GetMessage(), u"Unknown error.");
}

TEST(vxPostExceptionTest, CopiesTellWhichLimitsAreExceeded)
{
    post::vxAxisLimitsRecord report;
    report.axes[2].lowestBelowMinimum = -12.5;
    const vxQuadrelException previous(5302);
    // The original is a temporary that is gone after this line, so the copy has to hold the
    // history and the report itself.
    const auto copy = vxPostException(5008, &previous, report).GetCopy();
    EXPECT_THAT(copy->GetHistory(), testing::ElementsAre(testing::Pair(5302, previous.GetMessage())));
    try
    {
        // The handler below matches only if the copy is thrown as its own type and not as a base
        // class.
        copy->Throw();
    }
    catch (const vxPostException& thrown)
    {
        EXPECT_EQ(thrown.GetLimitsReport(), report);
    }
}

} // namespace
