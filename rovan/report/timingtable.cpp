/*
 * Builds a simulation report from one row of a comma-separated table of timings. The file is read
 * whole, FindRow takes the first line that has fields as the header and finds the row by the last
 * part of its path, and Columns then leads from words in the header to setters of the report. An
 * unreadable file, a missing row and a row of the wrong length all end alike, with a running time
 * of -1.
 */
#include <rovan/report/reportforms.h>
#include <rovan/report/vxRovanSimulationReportXMLReader.h>

#include <misc/core/vxTokenizer.h>
#include <misc/files/filesystem.h>

#include <platform/file.h>

#include <algorithm>
#include <system_error>

namespace rovan
{

namespace
{

using Fields = std::vector<misc::vxstring>;

Fields Split(const misc::vxstring& text, const misc::vxstring& separator)
{
    misc::vxTokenizer tokenizer(separator, u"\"", false);
    tokenizer.Tokenize(text);
    return tokenizer.GetTokens();
}

/// As names are compared: capitals and blanks don't count.
misc::vxstring Simplify(const misc::vxstring& name)
{
    std::u16string text = misc::ToLowerCopy(name).ToStdWString();
    std::erase_if(text, [](char16_t unit) { return unit == u' ' || unit == u'\t'; });
    return text;
}

/// An empty text when the file can't be read.
misc::vxstring ReadText(const misc::vxstring& path)
{
    try
    {
        platform::File file(path, platform::File::Access::Read);
        return misc::vxstring(platform::ReadRest(file, file.GetSize()));
    }
    catch (const std::system_error&)
    {
        return {};
    }
}

struct Row
{
    Fields header;
    Fields values; ///< as many as there are columns, or none
};

// The name must have gone through Simplify already, as only the table's side is simplified here: a
// first field of Jobs\Big Part matches bigpart.
Row FindRow(const misc::vxstring& table, const misc::vxstring& name)
{
    Row row;
    for (std::size_t start = 0; start < table.size();)
    {
        // The last line may lack a newline: find then gives npos, which is cut to the size, and
        // the next start lies past the end of the loop.
        const std::size_t end = std::min(table.find(u"\n", start), table.size());
        const Fields fields = Split(table.Mid(start, end - start), u",");
        start = end + 1;
        if (fields.empty())
            continue;
        if (row.header.empty())
            row.header = fields;
        const Fields path = Split(fields.front(), u"\\");
        if (!path.empty() && Simplify(path.back()) == name)
        {
            // The first match ends the search even when its length differs from the header's. The
            // values then stay empty, so whoever gets values can use one index for both lists.
            if (fields.size() == row.header.size())
                row.values = fields;
            break;
        }
    }
    return row;
}

/// The word in the header of the column, and what its values are.
struct Column
{
    std::u16string_view key;
    void (*read)(const misc::vxstring& text, vxRovanSimulationReport& report);
};

template <auto Set>
void ReadNumber(const misc::vxstring& text, vxRovanSimulationReport& report)
{
    (report.*Set)(misc::FromString<float>(text));
}

// The table holds seconds, but the setters get milliseconds: 1.5 is passed on as 1500. An empty
// field gives 0.
template <auto Set>
void ReadSeconds(const misc::vxstring& text, vxRovanSimulationReport& report)
{
    report::Milliseconds time;
    report::FromReportText(text, time);
    (report.*Set)(time.value);
}

using Report = vxRovanSimulationReport;
// A key may stand anywhere in a header, but with exactly these capitals. If a header contains
// several keys, the earliest entry here wins.
constexpr Column Columns[] = {{u"Run_time", &ReadNumber<&Report::SetRunningTime>},
                              {u"Peak_Mem", &ReadNumber<&Report::SetPeakWorkingSetSize>},
                              {u"UiStartUp", &ReadSeconds<&Report::SetGUIStartUpTime>},
                              {u"MachDefLoad", &ReadSeconds<&Report::SetXMLLoadTime>},
                              {u"SimFileLoad", &ReadSeconds<&Report::SetSimLoadTime>},
                              {u"Verif_Load", &ReadSeconds<&Report::SetVerifierStartupTime>},
                              {u"CutTime", &ReadSeconds<&Report::SetCuttingTime>},
                              {u"CC_Time", &ReadSeconds<&Report::SetCollCheckTime>},
                              {u"OpChg_Time", &ReadSeconds<&Report::SetOpChangeTime>}};

} // namespace

vxRovanSimulationReportXMLReader::Report
vxRovanSimulationReportXMLReader::BuildTimingReportFromCSV(const misc::vxstring& path, const misc::vxstring& row) const
{
    constexpr float NotFound = -1;
    auto report = misc::MakeAutoPointer<vxRovanSimulationReport>();
    // Without a row name the file isn't even opened.
    const auto [header, values] = row.empty() ? Row() : FindRow(ReadText(path), Simplify(row));
    if (values.empty())
        report->SetRunningTime(NotFound);
    for (std::size_t index = 0; index < values.size(); ++index)
    {
        const auto* const column = std::ranges::find_if(
            Columns, [&](const Column& each) { return header[index].find(each.key) != misc::vxstring::npos; });
        // Columns without an entry are skipped, so a table may have more of them. An exception
        // from reading a value isn't caught here and reaches the caller.
        if (column != std::end(Columns))
            column->read(values[index], *report);
    }
    return report;
}

} // namespace rovan
