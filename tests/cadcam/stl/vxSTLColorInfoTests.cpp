/*
 * Checks that colours and materials are found in an STL header only where they fit completely into
 * its 80 bytes, and that a header can be made again from what was found.
 */
#include <cadcam/stl/vxSTLColorInfo.h>

#include <gtest/gtest.h>

namespace
{

TEST(ParseSTLHeader, FindsColoursWhereTheyFit)
{
    // 10 characters of colour and 22 of material: behind 48 blanks they end exactly at 80, behind
    // 49 only the colour still fits. The colour alone fits behind up to 70.
    const std::string colors = "COLOR=rgba,MATERIAL=123456789012";
    const struct
    {
        std::string header;
        bool hasColor;
        bool hasMaterial;
    } cases[] = {
        {colors, true, true},
        {std::string(48, ' ') + colors, true, true},
        {std::string(49, ' ') + colors, true, false}, // the material would end behind the header
        {std::string(70, ' ') + colors, true, false},
        {std::string(71, ' ') + colors, false, false},
        {"COLOR=rgba, MATERIAL=123456789012", true, false},
        {"COLOR=rgb COLOR=rgba,MATERIAL=123456789012", true, false}, // only the first one counts
        {",MATERIAL=123456789012", false, false},
    };
    for (const auto& [header, hasColor, hasMaterial] : cases)
    {
        const cadcam::vxSTLColorInfo found = cadcam::ParseSTLHeader(std::string_view(header).substr(0, 80));
        EXPECT_EQ(found.hasColor, hasColor) << header;
        EXPECT_EQ(found.hasMaterial, hasMaterial) << header;
    }
    const cadcam::vxSTLColorInfo found = cadcam::ParseSTLHeader(colors);
    EXPECT_EQ(found.color, (std::array<std::uint8_t, 4>{'r', 'g', 'b', 'a'}));
    // The made header is not filled up to 80 characters.
    EXPECT_EQ(cadcam::MakeSTLHeader(found), colors);
}

} // namespace
