/*
 * Sets and removes one key in arbitrary INI text and parses the changed bytes again. The new value
 * must be found, two neighbouring keys must keep theirs, and the same change made again must alter
 * nothing more.
 */
#include <platform/IniFile.h>

#include <cstdlib>

namespace
{

void Require(bool condition)
{
    if (!condition)
        std::abort();
}

void Change(const platform::IniFile& file, std::optional<std::u16string_view> value)
{
    const std::string bytes = file.Change(u"a", u"k", value).bytes;
    const platform::IniFile changed(bytes);
    // Written in lower case and looked up in upper case, so names must match in either. An empty
    // value must not come back as a missing key: an optional with an empty text does not equal
    // nullopt.
    Require(changed.Find(u"A", u"K") == value);
    Require(changed.Find(u"a", u"other") == file.Find(u"a", u"other"));
    Require(changed.Find(u"b", u"k") == file.Find(u"b", u"k"));
    Require(changed.Change(u"a", u"k", value).bytes == bytes);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const platform::IniFile file({reinterpret_cast<const char*>(data), size});
    for (const std::u16string_view value : {u"", u"1", u"\u00E4", u"\u4E2D"})
        Change(file, value);
    Change(file, std::nullopt);
    return 0;
}
