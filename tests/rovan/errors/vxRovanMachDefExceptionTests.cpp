/*
 * Checks the exceptions raised for machine definitions: which text a number gets, what goes into
 * the message and what into the history, and whether copies keep their class. The locale that
 * translates the texts belongs to a thread and is set through SetMachDefLocale; when it has no
 * usable answer, a built-in English text takes its place. The fixture resets the locale after each
 * test, as the tests share a thread.
 */
#include <rovan/errors/machdeflocale.h>
#include <rovan/errors/vxRovanMachDefSemanticException.h>

#include <gmock/gmock.h>

#include <stdexcept>
#include <thread>

namespace
{

using interact::vxLocaleIntf;
using misc::vxAutoPointer;
using misc::vxException;
using misc::vxstring;
using rovan::vxRovanMachDefException;
using rovan::vxRovanMachDefSemanticException;
using testing::ElementsAre;
using testing::Pair;

/// A host's locale that has translated one text and fails in two ways for others.
struct HostLocale final : vxLocaleIntf
{
    // Returning the section for 177 lets a test see under which section the text was looked up.
    // The remaining numbers cover the ways to fail: the library's own exception, a standard one,
    // and an empty answer.
    vxstring GetMsg(const vxstring& section, unsigned int number) override
    {
        if (number == 177)
            return section + u" 177";
        if (number == 62)
            throw vxException(0, u"No such message.");
        if (number == 63)
            throw std::runtime_error("No such message.");
        return {};
    }
    int MsgBox(const vxstring&, const vxstring&, unsigned int) override { return 0; }
};

struct vxRovanMachDefExceptionTest : testing::Test
{
    ~vxRovanMachDefExceptionTest() override { rovan::SetMachDefLocale(nullptr); }
};

TEST_F(vxRovanMachDefExceptionTest, TellsWhatIsMissing)
{
    const vxRovanMachDefException error(10, u"Z2");
    EXPECT_EQ(error.GetErrorCode(), 10u);
    EXPECT_EQ(error.GetMessage(), u"No element with specified name defined in machine kinematics. ");
    // The name is added as three entries with code 0, brackets included. With an empty name the
    // history stays empty, so no bare pair of brackets is shown.
    EXPECT_THAT(error.GetHistory(), ElementsAre(Pair(0, u" ("), Pair(0, u"Z2"), Pair(0, u")")));

    EXPECT_THAT(vxRovanMachDefException(10, vxstring()).GetHistory(), testing::IsEmpty());
    EXPECT_EQ(vxRovanMachDefException(0, vxstring()).GetMessage(), u"Unknown error.");
}

TEST_F(vxRovanMachDefExceptionTest, KeepsItsTextWhateverTheLocaleDoes)
{
    rovan::SetMachDefLocale(misc::MakeAutoPointer<HostLocale>());
    const vxException disk(7, u"The disk is full.");
    // The lookup of 62 throws the library's exception, that of 63 a standard one, and 65 comes
    // back empty. None of this may escape while an error is being built, so each part uses its
    // English text. The first number, 62, becomes the code.
    const vxRovanMachDefException error({{62, u""}, {0, u"mill.xml"}, {63, u""}, {65, u""}}, &disk);
    EXPECT_EQ(error.GetErrorCode(), 62u);
    EXPECT_EQ(error.GetMessage(), u"Couldn't access file mill.xml in WRITE mode");
    EXPECT_THAT(error.GetHistory(), ElementsAre(Pair(7, u"The disk is full.")));

    EXPECT_EQ(vxRovanMachDefException(177).GetMessage(), u"ErrorMessages 177");
}

TEST_F(vxRovanMachDefExceptionTest, NamesTheWrongElement)
{
    const vxException inner(181, u"Unknown objtype: ");
    // The history takes five entries that name the element, then this error's own number and text,
    // then those of the inner exception: seven in all. Without a number and text of its own, as
    // further below, 5 + 1 = 6 remain.
    const vxRovanMachDefSemanticException error(u"axis", u"X", 181, u"Unknown objtype: cone", &inner);
    EXPECT_EQ(error.GetErrorCode(), 70u);
    EXPECT_EQ(error.GetMessage(), u"Semantic error occurred while parsing machine definition under node ");
    EXPECT_THAT(error.GetHistory(),
                ElementsAre(Pair(0, u" <"),
                            Pair(0, u"axis"),
                            Pair(0, u">, ID - \" "),
                            Pair(0, u"X"),
                            Pair(0, u" \" : "),
                            Pair(181, u"Unknown objtype: cone"),
                            Pair(181, u"Unknown objtype: ")));
    EXPECT_EQ(vxRovanMachDefSemanticException(u"axis", u"X", &inner).GetHistory().size(), 6u);

    const vxRovanMachDefSemanticException missing(175, u"mill.xml");
    EXPECT_EQ(missing.GetMessage(), u"File does not exist: ");
    EXPECT_THAT(missing.GetHistory(), ElementsAre(Pair(0, u"mill.xml")));
    EXPECT_THROW(missing.GetCopy()->Throw(), vxRovanMachDefSemanticException);
}

TEST_F(vxRovanMachDefExceptionTest, EachThreadHasItsOwnLocale)
{
    const auto host = misc::MakeAutoPointer<HostLocale>();
    rovan::SetMachDefLocale(host);
    std::thread(
        [&]
        {
            // A thread that has set no locale gets one of its own, and asking again must give the
            // same object and not a fresh one.
            const vxAutoPointer<vxLocaleIntf> mine = rovan::GetMachDefLocale();
            EXPECT_NE(mine.Get(), host.Get());
            EXPECT_EQ(mine, rovan::GetMachDefLocale());
        })
        .join();
    // The other thread has ended by now, since it was joined at once, and must have left this
    // thread's locale as it was.
    EXPECT_EQ(rovan::GetMachDefLocale().Get(), host.Get());
}

} // namespace
