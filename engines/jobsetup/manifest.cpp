/*
 * Turns a tree of entries into indented text and back, and draws a short summary from the same
 * tree. FormatManifest prints each entry before those below it, two blanks deeper per level;
 * ParseManifest finds the level again from the blanks and hangs each line below the last entry one
 * level higher. SummarizeManifest walks down from the stations and carries along the place that it
 * has gathered so far. Values pass through ToLine on their way out, so that none can break the
 * lines on which the reader relies.
 */
#include <engines/jobsetup/manifest.h>

#include <engines/jobsetup/keys.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>

#include <algorithm>

namespace vxJobSetup
{
namespace
{

// Print and ParseManifest share this number; with another one, manifests written before would be
// refused or read with other levels.
constexpr std::size_t Indentation = 2;
constexpr char Separator[] = ": ";
constexpr char LineEnd[] = "\r\n";

// Each control character becomes a blank, tabs included, so a value can't start a line of its own.
// The cast matters where char is signed: bytes of UTF-8 from 0x80 on would be negative there, and
// be taken for control characters.
std::string ToLine(const misc::vxstring& value)
{
    std::string line = value.ToAscii();
    std::ranges::replace_if(line, [](char unit) { return static_cast<unsigned char>(unit) < ' '; }, ' ');
    return line;
}

void Print(std::string& text, const std::vector<ManifestEntry>& entries, std::size_t depth)
{
    for (const ManifestEntry& entry : entries)
    {
        // Sets off each group at the top with an empty line, which ParseManifest skips.
        if (depth == 0 && !entry.entries.empty())
            text += LineEnd;
        text.append(depth * Indentation, ' ')
            .append(entry.key)
            .append(Separator)
            .append(ToLine(entry.value))
            .append(LineEnd);
        Print(text, entry.entries, depth + 1);
    }
}

// A tool with the number 5 starts with "T5", one without a number with the value of its entry.
// Whatever else is missing is left out together with its comma.
std::string SummarizeTool(const ManifestEntry& tool)
{
    const misc::vxstring number = tool.GetValue(keys::Number);
    std::string text = number.empty() ? ToLine(tool.value) : "T" + ToLine(number);
    if (const ManifestEntry* const kind = tool.Find(keys::Kind))
        text += ", " + ToLine(kind->value);
    for (const char* const key : {keys::Diameter, keys::Reach, keys::Length})
        if (const ManifestEntry* const length = tool.Find(key))
            text += std::string(", ") + key + " " + ToLine(length->value);
    if (const ManifestEntry* const comment = tool.Find(keys::Comment))
        text += ", " + ToLine(comment->value);
    return text;
}

/// Where that stands which the entry holds.
std::string AppendPlace(std::string place, const ManifestEntry& entry)
{
    // An adapter is named only when it has a shape of its own.
    if (entry.key == keys::ToolAdapter && entry.Find(keys::Shape) != nullptr)
        place += ", " + ToLine(entry.value);
    // Additions follow the order of the entries, so an operation listed before a fixture is also
    // named before it.
    for (const ManifestEntry& each : entry.entries)
        if (each.key == keys::Fixture)
            place += ", " + ToLine(each.value);
        else if (each.key == keys::Operation)
            place += " (from operation " + ToLine(each.value) + " on)";
    return place;
}

std::string SummarizeStock(const ManifestEntry& stock)
{
    const ManifestEntry* const raw = stock.Find(keys::RawPart);
    const misc::vxstring size = raw != nullptr ? raw->GetValue(keys::Size) : misc::vxstring();
    return ToLine(stock.value) + (size.empty() ? "" : ", " + ToLine(size));
}

/// @param place of the entry
void Summarize(std::string& text, const ManifestEntry& entry, const std::string& place)
{
    // The place is handed down by value: what one branch adds doesn't show up in the next.
    const std::string placeBelow = AppendPlace(place, entry);
    for (const ManifestEntry& each : entry.entries)
    {
        if (each.key == keys::Stock)
            text += placeBelow + Separator + SummarizeStock(each) + LineEnd;
        else if (each.key == keys::Tool)
            text += placeBelow + Separator + SummarizeTool(each) + LineEnd;
        Summarize(text, each, placeBelow);
    }
}

/// Takes the next line from the text.
std::string_view TakeLine(std::string_view& text)
{
    // The last line may lack its line end; find then returns npos, and the minimum makes that the
    // end of the text.
    const std::size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = text.substr(0, end);
    // Skips the line end as well. Without the minimum, a last line that has none would take away
    // one character more than there are, which is undefined.
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.ends_with('\r'))
        line.remove_suffix(1);
    return line;
}

/// Where an entry of this depth belongs; null when nothing stands above it.
std::vector<ManifestEntry>* FindParent(std::vector<ManifestEntry>& top, std::size_t depth)
{
    // Goes down along the last entry of each level, as that is the one a new line can belong to.
    // For depth 2 it takes the last entry at the top, then the last one below that, and returns
    // the list of the latter. When a level is empty too early, as for an indented first line,
    // depth stays above 0 and the result is null.
    std::vector<ManifestEntry>* entries = &top;
    for (; depth > 0 && !entries->empty(); --depth)
        entries = &entries->back().entries;
    return depth == 0 ? entries : nullptr;
}

} // namespace

const ManifestEntry* ManifestEntry::Find(std::string_view entryKey) const
{
    // Looks only at the entries directly below. The pointer is good until that list changes.
    const auto found = std::ranges::find(entries, entryKey, &ManifestEntry::key);
    return found != entries.end() ? &*found : nullptr;
}

misc::vxstring ManifestEntry::GetValue(std::string_view entryKey) const
{
    const ManifestEntry* const entry = Find(entryKey);
    return entry != nullptr ? entry->value : misc::vxstring();
}

std::string FormatManifest(const std::vector<ManifestEntry>& entries)
{
    std::string text;
    Print(text, entries, 0);
    return text;
}

std::string SummarizeManifest(const std::vector<ManifestEntry>& entries)
{
    std::string text;
    // The sign at the start of each line makes it a comment, which ParseManifest skips when the
    // summary stands before the manifest.
    for (const ManifestEntry& entry : entries)
        if (entry.key == keys::StockStation || entry.key == keys::ToolStation)
            Summarize(text, entry, "#   " + ToLine(entry.value));
    return text;
}

std::vector<ManifestEntry> ParseManifest(std::string_view text)
{
    // Entries are walked by recursion, one call per level; this bounds how deep a text that is
    // read can make them.
    constexpr std::size_t DeepestEntry = 100;
    constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF"; // which some editors add
    if (text.starts_with(ByteOrderMark))
        text.remove_prefix(ByteOrderMark.size());
    std::vector<ManifestEntry> entries;
    // Counts empty lines and comments, too, so that the number in the message is the one an editor
    // shows.
    for (int number = 1; !text.empty(); ++number)
    {
        const std::string_view line = TakeLine(text);
        const std::size_t start = line.find_first_not_of(' ');
        if (start == std::string_view::npos || line[start] == '#')
            continue;
        // The first colon ends the key; further ones belong to the value, as in a path with a
        // drive.
        const std::size_t keyEnd = line.find(':', start);
        const std::size_t depth = start / Indentation;
        // Looked up anew for each line, since adding entries may move the lists in memory.
        std::vector<ManifestEntry>* const parent = depth <= DeepestEntry ? FindParent(entries, depth) : nullptr;
        // Four blanks give depth 2. Three would give depth 1 by the division, and are refused for
        // the remainder.
        if (keyEnd == std::string_view::npos || start % Indentation != 0 || parent == nullptr)
            throw misc::vxException(0, u"The manifest of the job set-up is damaged in line " + misc::ToString(number));
        // The size of the separator counts its closing zero, so 3 - 1 = 2 characters are skipped.
        // In "key:" the colon is at 3 and the value would start at 5, behind the end at 4; the
        // minimum makes it empty.
        const std::string value(line.substr(std::min(keyEnd + std::size(Separator) - 1, line.size())));
        parent->emplace_back(std::string(line.substr(start, keyEnd - start)), misc::vxstring(value));
    }
    return entries;
}

} // namespace vxJobSetup
