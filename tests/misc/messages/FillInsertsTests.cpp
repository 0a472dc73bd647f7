/*
 * Checks with a table of texts how two inserts are put into places written in printf style or with
 * a number, which may also reorder or repeat them.
 */
#include <misc/messages/FillInserts.h>

#include <gtest/gtest.h>

namespace
{

TEST(FillInserts, TakesEveryWayToWriteAPlace)
{
    struct Case
    {
        const char16_t* text;
        const char16_t* filled; ///< with the inserts A and B%s
    };
    // Inserts without a place are added at the end after a space, and places without an insert
    // stay as written. The %s inside the second insert must come out unchanged.
    const Case cases[] = {
        {u"%s touches %s.", u"A touches B%s."},
        {u"%1!s! touches %2!s!.", u"A touches B%s."},
        {u"%2 is touched by %1", u"B%s is touched by A"},
        {u"%d of %ld", u"A of B%s"},
        {u"%.1f%% and %.12lf%%", u"A% and B%s%"},
        {u"%1!.3f! %2!ld!", u"A B%s"},
        {u"Stop %1! Do not touch %2!", u"Stop A! Do not touch B%s!"},
        {u"%1%2%1", u"AB%sA"},
        // An insert is never lost, and nothing is read that isn't there.
        {u"Only %s", u"Only A B%s"},
        {u"", u" A B%s"},
        {u"%s %s %s %n %3!s! %99999999999", u"A B%s %s %n %3!s! %99999999999"},
        {u"100 % of %s, %", u"100 % of A, % B%s"},
        {u"%s %s %1!", u"A B%s A!"},
        {u"%0 %. %.5 %l %1!", u"%0 %. %.5 %l A! B%s"},
    };
    for (const Case& each : cases)
        EXPECT_EQ(misc::FillInserts(each.text, {u"A", u"B%s"}), each.filled);
}

} // namespace
