/*
 * Checks the texts of parser exceptions, and that a copied STL exception keeps its type and its
 * history.
 */
#include <cadcam/stl/vxSTLParserException.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using cadcam::vxSTLParserException;
using misc::vxParserException;

TEST(vxSTLParserException, HasTextsOfItsOwnAndIsAParserException)
{
    const vxParserException first(6251, nullptr, u"vertx");
    EXPECT_EQ(first.GetMessage(), u"vertx - Unknown keyword!");
    EXPECT_EQ(vxParserException(6251).GetMessage(), u"Unknown keyword!");
    EXPECT_EQ(vxSTLParserException(6251).GetMessage(), u"Unknown keyword found while parsing .stl file");
    EXPECT_EQ(vxSTLParserException(1).GetMessage(), u"Unknown exception.");

    // The copy is held as the base class, yet Throw must raise the derived type, and do so twice.
    // The history holds the number and the text of the first exception.
    const misc::vxAutoPointer<misc::vxException> copy = vxSTLParserException(3509, &first).GetCopy();
    EXPECT_THAT([&] { copy->Throw(); }, tests::Raises<vxSTLParserException>(3509));
    EXPECT_THAT([&] { copy->Throw(); }, tests::Raises<vxParserException>(3509));
    EXPECT_EQ(copy->GetHistory(), (std::vector<misc::vxException::HistoryEntry>{{6251, first.GetMessage()}}));
}

} // namespace
