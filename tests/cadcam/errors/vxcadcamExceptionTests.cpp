/*
 * Checks that an exception gives the text belonging to its code, or else a general text with the
 * number.
 */
#include <cadcam/errors/vxcadcamException.h>

#include <gtest/gtest.h>

namespace
{

TEST(vxcadcamException, TellsItsTextOrItsNumber)
{
    const struct
    {
        std::uint32_t code;
        const char16_t* text;
    } cases[] = {
        {2019, u"DUZA binary marker not found. Cannot process this file."},
        {3507, u"Found word 'end' but not detected any of \n keywords' : 'end solid', 'end loop' ,'end facet' "},
        {9999, u"Memory requirements exceeded available memory."},
        {2104, u"cadcam error 2104."},
        {0xFFFFFFFF, u"cadcam error -1."},
    };
    for (const auto& [code, text] : cases)
        EXPECT_EQ(vxcadcamException(code).GetMessage(), text) << code;
}

} // namespace
