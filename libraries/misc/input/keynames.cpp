/*
 * Translates between codes and the names of keys or modifier combinations. Both directions for
 * keys search one table from the front, and the first match wins. The table of modifiers holds no
 * codes, as the position of a name is its mask. Whatever isn't found gives an empty result or 0,
 * not an exception.
 */
#include <misc/input/keynames.h>

#include <platform/text.h>

#include <algorithm>
#include <iterator>

namespace misc
{
namespace
{

constexpr bool Extended = true;

// A row of the table; the flag is part of the key, and rows that don't give it get false.
struct NamedKey
{
    constexpr NamedKey(std::u16string_view keyName, std::uint32_t code, bool extended = false)
        : name(keyName), key(code, extended)
    {
    }

    std::u16string_view name;
    vxVKey key;
};

// The order matters where two rows hold the same key: 187 is found as "=" because "+" stands at
// the end. Rows that share a code but differ in the flag are different keys, such as 45 for
// "Insert" and "NumIns".
constexpr NamedKey Keys[] = {
    {u"0", 48},
    {u"1", 49},
    {u"2", 50},
    {u"3", 51},
    {u"4", 52},
    {u"5", 53},
    {u"6", 54},
    {u"7", 55},
    {u"8", 56},
    {u"9", 57},
    {u"=", 187},
    {u"-", 189},
    {u"A", 65},
    {u"B", 66},
    {u"C", 67},
    {u"D", 68},
    {u"E", 69},
    {u"F", 70},
    {u"G", 71},
    {u"H", 72},
    {u"I", 73},
    {u"J", 74},
    {u"K", 75},
    {u"L", 76},
    {u"M", 77},
    {u"N", 78},
    {u"O", 79},
    {u"P", 80},
    {u"Q", 81},
    {u"R", 82},
    {u"S", 83},
    {u"T", 84},
    {u"U", 85},
    {u"V", 86},
    {u"W", 87},
    {u"X", 88},
    {u"Y", 89},
    {u"Z", 90},
    {u"`", 192},
    {u"]", 221},
    {u"[", 219},
    {u"\\", 220},
    {u"Left\\", 226},
    {u"'", 222},
    {u";", 186},
    {u"/", 191},
    {u".", 190},
    {u",", 188},
    {u"NumLock", 144, Extended},
    {u"Num0", 96},
    {u"Num1", 97},
    {u"Num2", 98},
    {u"Num3", 99},
    {u"Num4", 100},
    {u"Num5", 101},
    {u"Num6", 102},
    {u"Num7", 103},
    {u"Num8", 104},
    {u"Num9", 105},
    {u"Num*", 106},
    {u"Num+", 107},
    {u"Num.", 110},
    {u"Num-", 109},
    {u"Num/", 111, Extended},
    {u"F1", 112},
    {u"F2", 113},
    {u"F3", 114},
    {u"F4", 115},
    {u"F5", 116},
    {u"F6", 117},
    {u"F7", 118},
    {u"F8", 119},
    {u"F9", 120},
    {u"F10", 121},
    {u"F11", 122},
    {u"F12", 123},
    {u"Back", 8},
    {u"Caps", 20},
    {u"Scroll", 145},
    {u"Insert", 45, Extended},
    {u"NumIns", 45},
    {u"Clear", 12, Extended},
    {u"NumClear", 12},
    {u"Tab", 9},
    {u"Enter", 13},
    {u"NumEnter", 13, Extended},
    {u"Delete", 46, Extended},
    {u"NumDel", 46},
    {u"Space", 32},
    {u"PgUp", 33, Extended},
    {u"NumPgUp", 33},
    {u"PgDn", 34, Extended},
    {u"NumPgDn", 34},
    {u"Home", 36, Extended},
    {u"NumHome", 36},
    {u"End", 35, Extended},
    {u"NumEnd", 35},
    {u"UpArrw", 38, Extended},
    {u"NumUpArrw", 38},
    {u"DnArrw", 40, Extended},
    {u"NumDnArrw", 40},
    {u"LftArrw", 37, Extended},
    {u"NumLftArrw", 37},
    {u"RtArrw", 39, Extended},
    {u"NumRtArrw", 39},
    // Buttons that are held, the wheel, and double clicks.
    {u"lMouse", 256},
    {u"rMouse", 512},
    {u"lrMouse", 768},
    {u"mMouse", 1024},
    {u"wMouse", 2048},
    {u"dlMouse", 4096},
    {u"drMouse", 6144},
    {u"dmMouse", 8192},
    // The 3D mouse.
    {u"SbMove", 12288},
    {u"SbZero", 16384},
    {u"SbButtDwn", 20480},
    {u"SbButtUp", 24576},
    {u"+", 187}, // only read: the key's name is "="
};

/// By their masks.
constexpr std::u16string_view Modifiers[] = {u"NONE", u"S", u"C", u"SC", u"A", u"SA", u"CA", u"SCA"};

} // namespace

vxVKey GetVKeyByName(const vxstring& name)
{
    const auto isNamed = [&name](const NamedKey& key) { return platform::EqualsIgnoringCase(key.name, name); };
    const auto found = std::ranges::find_if(Keys, isNamed);
    // No row has the code 0, so IsValid tells an unknown name from a known one.
    return found == std::end(Keys) ? vxVKey() : found->key;
}

vxstring GetVKeyName(const vxVKey& key)
{
    // Code and flag must both match: 13 is "Enter", with the flag it is "NumEnter", and 65 with
    // the flag has no name. Codes are compared whole, so 768 is "lrMouse" and not 256 or 512.
    const auto found = std::ranges::find(Keys, key, &NamedKey::key);
    return found == std::end(Keys) ? std::u16string_view() : found->name;
}

std::uint16_t GetModifierCode(const vxstring& name)
{
    // Letters must come in the table's order: "CA" stands at position 6, which is 2 for Control
    // and 4 for Alt, while "AC" gives 0.
    const auto found = std::ranges::find(Modifiers, name.View());
    return found == std::end(Modifiers) ? 0 : static_cast<std::uint16_t>(found - std::begin(Modifiers));
}

vxstring GetModifierName(std::uint16_t mask)
{
    // The bound keeps the index inside the table: 7 gives "SCA", 8 an empty name.
    return mask < std::size(Modifiers) ? Modifiers[mask] : std::u16string_view();
}

} // namespace misc
