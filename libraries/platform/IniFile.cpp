/*
 * Parses ini text into a lookup table, and edits it by splicing so that what isn't changed stays
 * as written. ReadLine cuts off one line at a time for both uses: the constructor fills the table
 * from the lines, ChangeText copies them into a new text. Change encodes that text and parses the
 * bytes again to see that they read back. ReadIniValue asks a cache of parsed files, while
 * IniFileChange takes the lock first, gathers changes in memory with Set, and replaces the file
 * only in Commit.
 */
#include <platform/IniFile.h>

#include <platform/FileCache.h>
#include <platform/FileReplacement.h>
#include <platform/lasting.h>
#include <platform/systemerror.h>
#include <platform/text.h>

#include <algorithm>
#include <set>

namespace platform
{
namespace
{

constexpr std::u16string_view Blanks = u" \t";
constexpr std::u16string_view LineEnds = u"\r\n";

// Text of nothing but blanks gives an empty view: min turns the npos of the first search into the
// whole size.
std::u16string_view Trim(std::u16string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(Blanks), text.size()));
    return text.substr(0, text.find_last_not_of(Blanks) + 1); // npos + 1 is 0
}

/// What a reader gets of the text behind the "=".
std::u16string_view ValueOf(std::u16string_view text)
{
    text = Trim(text);
    // The size check keeps a lone quote from passing for both ends of a pair.
    const bool quoted = text.size() >= 2 && text.front() == text.back() && (text[0] == u'"' || text[0] == u'\'');
    return quoted ? text.substr(1, text.size() - 2) : text;
}

struct Line
{
    enum class Kind
    {
        Blank,
        Section,
        Key,
        Other
    };

    Kind kind = Kind::Other;
    std::u16string_view whole; ///< with its line end
    std::u16string_view name;
    std::u16string_view value; ///< as written
};

/// Cuts the first line off the text, whatever ends it, and tells what it says.
Line ReadLine(std::u16string_view& text)
{
    const std::size_t length = std::min(text.find_first_of(LineEnds), text.size());
    // Only "\r\n" in this order counts as two. A last line without an end gets 1 as well, but
    // substr cuts that down to what is there.
    const std::size_t endLength = text.substr(length).starts_with(LineEnds) ? 2 : 1;
    const std::u16string_view content = Trim(text.substr(0, length));

    Line line;
    line.whole = text.substr(0, length + endLength);
    text.remove_prefix(line.whole.size());

    if (content.empty())
        line.kind = Line::Kind::Blank;
    else if (content.front() == u'[')
    {
        const std::size_t end = content.find(u']');
        // Without a "]" the line stays Other, so it doesn't end the section above it.
        if (end == content.npos)
            return line;
        line.kind = Line::Kind::Section;
        line.name = Trim(content.substr(1, end - 1));
    }
    else if (const std::size_t equals = content.find(u'='); equals != content.npos && content.front() != u';')
    {
        line.kind = Line::Kind::Key;
        line.name = Trim(content.substr(0, equals));
        // Even when empty, this points into the line: for "x=" to just behind the "=". ChangeText
        // needs that place to insert a value.
        line.value = Trim(content.substr(equals + 1));
    }
    return line;
}

/// No name holds a line break, so it can part the two.
std::u16string IndexOf(std::u16string_view section, std::u16string_view key)
{
    return ToLower(Trim(section)) + u'\n' + ToLower(Trim(key));
}

bool EndsLine(std::u16string_view text)
{
    // Empty text counts as ended, so a new file doesn't begin with an empty line.
    return text.empty() || LineEnds.find(text.back()) != LineEnds.npos;
}

/// The line end that the text uses first.
std::u16string_view FindLineEnd(std::u16string_view text)
{
    const std::size_t end = text.find_first_of(LineEnds);
    return end == text.npos || text.substr(end).starts_with(LineEnds) ? LineEnds : text.substr(end, 1);
}

/// Adds a key below the end of its section, or at the end of the text, with its section, when there is none yet.
std::u16string AddValue(std::u16string text, std::optional<std::size_t> endOfSection, std::u16string_view section,
                        std::u16string_view key, std::u16string_view value)
{
    const std::u16string lineEnd(FindLineEnd(text));
    // With "[a]\nx=1\n\n[b]", a new y=2 for section a goes to offset 8, above the blank line that
    // parts the sections.
    const std::size_t place = endOfSection.value_or(text.size());
    std::u16string added;
    if (!endOfSection)
        added.append(u"[").append(section).append(u"]").append(lineEnd);
    added.append(key).append(u"=").append(value);
    if (EndsLine(std::u16string_view(text).substr(0, place)))
        added += lineEnd;
    else
        added.insert(0, lineEnd); // the last line of the file stays without an end
    return text.insert(place, added);
}

std::u16string ChangeText(std::u16string_view old, std::u16string_view section, std::u16string_view key,
                          std::optional<std::u16string_view> value)
{
    std::u16string text;
    std::optional<std::size_t> endOfSection; // behind its last line that isn't blank
    bool isInSection = false;
    bool isWritten = false;
    while (!old.empty())
    {
        const Line line = ReadLine(old);
        // The section's own line sets endOfSection below, so a second section of the same name is
        // not entered. The constructor passes over it too, and both have to agree on which lines
        // count.
        if (line.kind == Line::Kind::Section)
            isInSection = !endOfSection && EqualsIgnoringCase(line.name, section);
        const bool isKey = isInSection && line.kind == Line::Kind::Key && EqualsIgnoringCase(line.name, key);
        if (isKey && !value)
            continue; // each of them, or the second would take the place of the first
        const std::size_t begin = text.size();
        text += line.whole;
        // Later lines with the same key are copied unchanged, since a reader takes the first.
        if (isKey && !isWritten)
        {
            // Both views point into the old text, so their distance is the value's place in the
            // line: 4 for "x = 1". Quotes belong to the value as written and are replaced with it.
            const auto offset = static_cast<std::size_t>(line.value.data() - line.whole.data());
            text.replace(begin + offset, line.value.size(), *value);
            isWritten = true;
        }
        // Measured after the replacement, which may have changed the length. Comments count as
        // part of the section, blank lines below it don't.
        if (isInSection && line.kind != Line::Kind::Blank)
            endOfSection = text.size();
    }
    if (isWritten || !value)
        return text;
    return AddValue(std::move(text), endOfSection, section, key, *value);
}

/// Whether a reader gets that value, or none.
bool Holds(const IniFile& file, std::u16string_view section, std::u16string_view key,
           std::optional<std::u16string_view> value)
{
    const std::optional<std::u16string_view> found = file.Find(section, key);
    // ValueOf takes off the blanks and quotes that a reader wouldn't get either, so a value
    // written as "a" with its quotes matches a found a.
    return value ? found == ValueOf(*value) : !found;
}

FileCache<IniFile>& GetFiles()
{
    return GetLasting<FileCache<IniFile>>();
}

} // namespace

// m_format must stay declared before m_text, whose initialiser decodes with it.
IniFile::IniFile(std::string_view bytes) : m_format(TextFormat::Find(bytes)), m_text(m_format.Decode(bytes))
{
    std::set<std::u16string> sections;
    std::optional<std::u16string_view> section;
    for (std::u16string_view rest = m_text; !rest.empty();)
    {
        const Line line = ReadLine(rest);
        if (line.kind == Line::Kind::Section)
        {
            // In a repeated section there is no current section, so its keys are passed over, like
            // those above the first section.
            const bool isFirst = sections.insert(ToLower(line.name)).second;
            section = isFirst ? std::optional(line.name) : std::nullopt;
        }
        else if (line.kind == Line::Kind::Key && section)
            m_values.try_emplace(IndexOf(*section, line.name), ValueOf(line.value));
    }
}

std::optional<std::u16string_view> IniFile::Find(std::u16string_view section, std::u16string_view key) const
{
    const auto found = m_values.find(IndexOf(section, key));
    return found == m_values.end() ? std::nullopt : std::optional<std::u16string_view>(found->second);
}

IniFile::Changed IniFile::Change(std::u16string_view section, std::u16string_view key,
                                 std::optional<std::u16string_view> value) const
{
    // Names in the lines are compared trimmed, so these must be, too. The value is written just as
    // given.
    const std::u16string text = ChangeText(m_text, Trim(section), Trim(key), value);
    std::string bytes = m_format.Encode(text);
    IniFile changed(bytes);
    // Besides characters that the encoding lacks, this finds bytes that would now pass for another encoding.
    if (changed.m_text != text)
    {
        bytes = MarkedUtf16.Encode(text);
        changed = IniFile(bytes);
    }
    // The index contains section and key, so this looks through all three for a zero character.
    // Holds refuses what reads back differently: key "a=b" with value 1 gives the line "a=b=1",
    // whose key is "a".
    const bool holdsZero = (IndexOf(section, key) + std::u16string(value.value_or(u""))).find(u'\0') != section.npos;
    if (holdsZero || !Holds(changed, section, key, value))
        ThrowError(EINVAL, "ini file");
    return {std::move(bytes), std::make_shared<const IniFile>(std::move(changed))};
}

std::optional<std::u16string> ReadIniValue(std::u16string_view path, std::u16string_view section,
                                           std::u16string_view key)
{
    try
    {
        const std::shared_ptr<const IniFile> file = GetFiles().Get(path);
        const auto value = file ? file->Find(section, key) : std::nullopt;
        // The view points into the file, which may go with the shared pointer at the end of this
        // block, so the value is copied.
        return value ? std::optional<std::u16string>(*value) : std::nullopt;
    }
    catch (const std::system_error&)
    {
        return std::nullopt;
    }
}

// The order of the members matters: the lock is taken before the file is read, or another writer's
// change in between would be lost at Commit.
IniFileChange::IniFileChange(std::u16string_view path) : m_path(path), m_lock(path), m_file(GetFiles().GetLatest(path))
{
}

// The view points into m_file, which Set replaces, so don't keep it beyond the next change.
std::optional<std::u16string_view> IniFileChange::Find(std::u16string_view section, std::u16string_view key) const
{
    return m_file ? m_file->Find(section, key) : std::nullopt;
}

void IniFileChange::Set(std::u16string_view section, std::u16string_view key, std::optional<std::u16string_view> value)
{
    // Without a difference m_newBytes stays as it is, so Commit doesn't write a file for which
    // nothing changed.
    if (m_file && Holds(*m_file, section, key, value))
        return;
    const IniFile newFile(MarkedUtf16.mark);
    // Change may throw, so the members are assigned only after it. The value may also be a view
    // from Find, into the file that is replaced below.
    IniFile::Changed changed = (m_file ? *m_file : newFile).Change(section, key, value);
    m_newBytes = std::move(changed.bytes);
    m_file = std::move(changed.file);
}

void IniFileChange::Commit() const
{
    if (!m_newBytes)
        return;
    FileReplacement file(m_path);
    file.Write(m_newBytes->data(), m_newBytes->size());
    file.Commit(FileReplacement::Durability::Process);
}

void WriteIniValue(std::u16string_view path, std::u16string_view section, std::u16string_view key,
                   std::optional<std::u16string_view> value)
{
    // Holds the lock until the function ends, after the commit.
    IniFileChange change(path);
    change.Set(section, key, value);
    change.Commit();
}

} // namespace platform
