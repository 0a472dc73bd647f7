/*
 * Turns the findings about a stock into a table of two columns, a label with its limit and the
 * value that was found. SetInfo builds all rows anew, and small helpers put verdicts, shares and
 * times into words.
 */
#include <rovan/verification/precision/vxRovanVerificationPrecisionSheetFeeder.h>

#include <misc/core/numbertext.h>

namespace rovan
{
namespace
{

using Verdict = VerifierUtil::vxvPrecisionAutoAdjuster::Verdict;

// There is no default branch, so compilers can warn when a new verdict has no text. None ends as
// an empty text.
misc::vxstring Describe(Verdict verdict)
{
    switch (verdict)
    {
    case Verdict::Suitable:
        return u"Yes!";
    case Verdict::Disabled:
        return u"No (automatic adjustment disabled)";
    case Verdict::UnsupportedTools:
        return u" No (unsupported tools)";
    case Verdict::UnsuitableMesh:
        return u"No (stock mesh not suitable)";
    case Verdict::MostlySides:
        return u"No (majority of nails not in top view)";
    case Verdict::TooManyMoves:
        return u"No (tool path size not suitable)";
    case Verdict::NotFlat:
        return u"No (stock top view not flat)";
    case Verdict::NoTools:
        return u"No (there is no tool to cut the stock)";
    case Verdict::None:
        break;
    }
    return {};
}

// Shares are fractions of 1, so 0.25 is printed as 25.
misc::vxstring PrintPercent(float share, unsigned short decimals)
{
    return misc::ToStringTrimmed(share * 100, decimals);
}

const misc::vxstring NotAnalyzed = u"not analyzed.";

// A share of 0 counts as one that was never computed, as does a count of 0 triangles in SetInfo.
misc::vxstring PrintShare(float share)
{
    return share > 0 ? PrintPercent(share, 1) : NotAnalyzed;
}

misc::vxstring PrintSeconds(std::int64_t milliseconds)
{
    if (milliseconds <= 0)
        return u"0.000.";
    // 2045 ms leave 45, which becomes 1045 and without its first digit 045, so the text is 2.045.
    const misc::vxstring rest = misc::ToString(milliseconds % 1000 + 1000); // keeps the zeros in front
    return misc::ToString(milliseconds / 1000) + u"." + misc::vxstring(rest.View().substr(1));
}

} // namespace

// May be called again at any time, since nothing of the former rows is kept. The settings need at
// least one step, because the limit of the coverage is taken from the last.
void vxRovanVerificationPrecisionSheetFeeder::SetInfo(const Settings& settings, const Info& info)
{
    const auto makeRow = [](const misc::vxstring& label, const misc::vxstring& value)
    {
        return mmedia::SheetTable::Row{{.text = label, .image = {}, .color = {}},
                                       {.text = value, .image = {}, .color = {}}};
    };

    // Has to match the number of cells that makeRow puts into a row.
    m_sheet.columnCount = 2;
    m_sheet.rows = {
        makeRow(u"Did increase precision: ", Describe(info.verdict)),
        makeRow(u"Stock triangles # (< " + misc::ToStringTrimmed(settings.maxTriangles, 16) + u" ): ",
                info.triangles > 0 ? misc::ToString(info.triangles) : NotAnalyzed),
        makeRow(u"Nails in the top view (>" + PrintPercent(settings.minNailsFromAbove, 2) + u"%): ",
                PrintShare(info.nailsFromAbove)),
        makeRow(u"Stock flat areas (>" + PrintPercent(settings.minFlatShare, 2) + u"%): ", PrintShare(info.flatShare)),
        makeRow(u"Toolpath coverage (<" + PrintPercent(settings.steps.back().area, 2) + u"%): ",
                PrintShare(info.coverage)),
        makeRow(u"Adjustment factor: ", misc::ToStringTrimmed(info.factor, 3)),
        makeRow(u"Calculation time s: ", PrintSeconds(info.milliseconds)),
    };
}

} // namespace rovan
