/*
 * Checks the exception classes: their codes and messages, the history they take over from a cause,
 * and how they are copied and raised again. An exception built with a cause takes that cause's
 * code and text, followed by the cause's own history, so the newest exception can tell the whole
 * chain. Copies are held as pointers to the base class, so GetCopy and Throw have to keep the real
 * class for a handler to recognise it.
 */
#include <misc/core/vxException.h>

#include <misc/core/units.h>
#include <misc/core/vxMathException.h>
#include <misc/core/vxRangeException.h>
#include <misc/core/vxmiscException.h>

#include <gmock/gmock.h>

#include <limits>
#include <typeinfo>

namespace
{

using misc::vxException;
using misc::vxstring;
using testing::ElementsAre;
using testing::Pair;

TEST(vxException, TellsItsWholeHistory)
{
    const vxException oldest(6, u"Y");
    const vxException older(5, u"X", &oldest);
    // The history starts with the direct cause and leaves out the exception's own entry. In the
    // full message each step back in time is indented by one more space.
    const vxmiscException newest(2579, &older);
    EXPECT_THAT(newest.GetHistory(), ElementsAre(Pair(5, vxstring(u"X")), Pair(6, vxstring(u"Y"))));
    EXPECT_EQ(newest.GetMessageWithHistory(), u"Conversion from string to value failed:\n X:\n  Y");
    EXPECT_EQ(oldest.GetMessageWithHistory(), u"Y");
}

TEST(vxException, TakesEntriesBeforeItsHistory)
{
    const vxException cause(5, u"X");
    vxException exception(70, u"M", &cause);
    // The added entries keep their order and go in front of what came from the cause: 0, 181, then
    // 5.
    exception.AddToHistory({{0, u" <"}, {181, u"name"}});
    EXPECT_THAT(exception.GetHistory(),
                ElementsAre(Pair(0, vxstring(u" <")), Pair(181, vxstring(u"name")), Pair(5, vxstring(u"X"))));
}

TEST(vxException, IsCopiedAndRaisedAsItsOwnClass)
{
    const misc::vxAutoPointer<vxException> copies[] = {
        vxException(1, u"").GetCopy(),
        vxmiscException(2018).GetCopy(),
        misc::vxMathException(u"", misc::vxMathException::SingularMatrix).GetCopy(),
        misc::vxBaseRangeException(u"", misc::vxBaseRangeException::Neither).GetCopy(),
        misc::vxRangeException<float>(0, 1, 2, 1).GetCopy(),
        misc::vxRangeException<double>(0, 1, 2, 1).GetCopy(),
        misc::vxIdxRangeException<int>(1, 2).GetCopy(),
        misc::vxIdxRangeException<std::uint64_t>(1, 2).GetCopy(),
    };
    // Has to list the classes in the order of the copies above, since both arrays are read with
    // the same index.
    const std::type_info* const classes[] = {
        &typeid(vxException),
        &typeid(vxmiscException),
        &typeid(misc::vxMathException),
        &typeid(misc::vxBaseRangeException),
        &typeid(misc::vxRangeException<float>),
        &typeid(misc::vxRangeException<double>),
        &typeid(misc::vxIdxRangeException<int>),
        &typeid(misc::vxIdxRangeException<std::uint64_t>),
    };
    for (std::size_t index = 0; index < std::size(copies); ++index)
        try
        {
            copies[index]->Throw();
        }
        catch (const vxException& raised)
        {
            // Caught by reference, so typeid gives the class that was really thrown; catching by
            // value would cut it down to vxException.
            EXPECT_EQ(typeid(raised), *classes[index]);
            EXPECT_EQ(raised.GetMessage(), copies[index]->GetMessage());
        }
}

TEST(vxmiscException, KeepsCodesThatHaveNoText)
{
    // An unknown code is kept as given and only the message falls back to a general one.
    for (const std::uint32_t code : {0u, 7102u, 10007u, 4000000000u})
    {
        const vxmiscException exception(code);
        EXPECT_EQ(exception.GetErrorCode(), code);
        EXPECT_EQ(exception.GetMessage(), u"Unknown error.");
    }
    EXPECT_EQ(vxmiscException(2018).GetMessage(), u"Unexpected end of binary log stream!");
    EXPECT_EQ(vxmiscException(10013).GetMessage(), u"Conversion to ascii failed");
}

TEST(vxmeasuresException, IsCopiedWholeOnlyWhenAsked)
{
    const vxmeasuresException exception(2141);
    EXPECT_EQ(exception.GetMessage(), u"Unknown Units");
    // Unlike the classes above, this one gives a plain vxException from GetCopy, with the message
    // kept but the class lost. CopyTo is the way that preserves the class.
    const auto plain = exception.GetCopy();
    EXPECT_EQ(typeid(*plain), typeid(vxException));
    EXPECT_EQ(plain->GetMessage(), u"Unknown Units");

    misc::vxAutoPointer<vxException> whole;
    exception.CopyTo(whole);
    EXPECT_THROW(whole->Throw(), vxmeasuresException);
}

TEST(vxMathException, HasCodeAndPrefixOfItsKind)
{
    const misc::vxMathException singular(u"det", misc::vxMathException::SingularMatrix);
    EXPECT_EQ(singular.GetErrorCode(), 7113u);
    EXPECT_EQ(singular.GetMessage(), u"Determinant is zero, cannot find matrix inverse: det");
    // 99 is none of the kinds, so the general code 7100 and its prefix are used, with the given
    // text still at the end.
    const misc::vxMathException unknown(u"?", static_cast<misc::vxMathException::Kind>(99));
    EXPECT_EQ(unknown.GetErrorCode(), 7100u);
    EXPECT_EQ(unknown.GetMessage(), u"Undefined MATH EXCEPTION TYPE!!! Please review vxMathException: ?");
}

TEST(vxRangeException, SaysWhichLimitWasBroken)
{
    using Exception = misc::vxRangeException<double>;
    // The numbers are minimum, maximum, given value and decimals. With 2 decimals 12 is written
    // "12.00", while 0 decimals mean six, hence "-1.000000". NaN is neither above nor below a
    // limit, so its message names the whole range.
    const struct
    {
        Exception exception;
        Exception::Violation violation;
        std::u16string_view text;
    } cases[] = {
        {{0, 10, 12, 2}, Exception::AboveMaximum, u"Given value (12.00) is greater than allowed max value (10.00)"},
        {{0, 10, -1, 0}, Exception::BelowMinimum, u"Given value (-1.000000) is less than allowed min value (0.000000)"},
        {{0, 10, std::numeric_limits<double>::quiet_NaN(), 1},
         Exception::Neither,
         u"Given value (nan) is out of range (0.0 , 10.0)"},
    };
    for (const auto& [exception, violation, text] : cases)
    {
        EXPECT_EQ(exception.GetViolation(), violation);
        EXPECT_EQ(exception.GetMessage(), text);
        EXPECT_EQ(exception.GetErrorCode(), 0u);
    }
    // The highest accepted index comes first, then the one that was given.
    EXPECT_EQ(misc::vxIdxRangeException<std::uint64_t>(4, 7).GetMessage(),
              u"Index out of bounds. Max index accepted: 4, index given: 7.");
}
} // namespace
