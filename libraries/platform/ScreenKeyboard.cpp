#include <platform/ScreenKeyboard.h>

#include <X11/keysym.h>
#include <algorithm>
#include <iterator>

namespace platform
{
namespace
{

constexpr bool Extended = true;

struct NamedKey
{
    std::uint32_t symbol;
    ScreenKeyboard::Key key;
};

constexpr NamedKey Keys[] = {
    {XK_BackSpace, {8}},
    {XK_Tab, {9}},
    {XK_ISO_Left_Tab, {9}},
    {XK_Clear, {12, Extended}},
    {XK_Return, {13}},
    {XK_Shift_L, {16}},
    {XK_Shift_R, {16}},
    {XK_Control_L, {17}},
    {XK_Control_R, {17, Extended}},
    {XK_Alt_L, {18}},
    {XK_Alt_R, {18, Extended}},
    {XK_ISO_Level3_Shift, {18, Extended}},
    {XK_Pause, {19}},
    {XK_Caps_Lock, {20}},
    {XK_Escape, {27}},
    {XK_space, {32}},
    {XK_Page_Up, {33, Extended}},
    {XK_Page_Down, {34, Extended}},
    {XK_End, {35, Extended}},
    {XK_Home, {36, Extended}},
    {XK_Left, {37, Extended}},
    {XK_Up, {38, Extended}},
    {XK_Right, {39, Extended}},
    {XK_Down, {40, Extended}},
    {XK_Print, {44, Extended}},
    {XK_Insert, {45, Extended}},
    {XK_Delete, {46, Extended}},
    {XK_Num_Lock, {144, Extended}},
    {XK_Scroll_Lock, {145}},
    {XK_semicolon, {186}},
    {XK_equal, {187}},
    {XK_plus, {187}},
    {XK_comma, {188}},
    {XK_minus, {189}},
    {XK_period, {190}},
    {XK_slash, {191}},
    {XK_grave, {192}},
    {XK_bracketleft, {219}},
    {XK_backslash, {220}},
    {XK_bracketright, {221}},
    {XK_apostrophe, {222}},
    {XK_less, {226}},
    // The number pad.
    {XK_KP_Enter, {13, Extended}},
    {XK_KP_Begin, {12}},
    {XK_KP_Page_Up, {33}},
    {XK_KP_Page_Down, {34}},
    {XK_KP_End, {35}},
    {XK_KP_Home, {36}},
    {XK_KP_Left, {37}},
    {XK_KP_Up, {38}},
    {XK_KP_Right, {39}},
    {XK_KP_Down, {40}},
    {XK_KP_Insert, {45}},
    {XK_KP_Delete, {46}},
    {XK_KP_Multiply, {106}},
    {XK_KP_Add, {107}},
    {XK_KP_Separator, {110}},
    {XK_KP_Subtract, {109}},
    {XK_KP_Decimal, {110}},
    {XK_KP_Divide, {111, Extended}},
};

/// The code of a symbol that follows others of its kind, 0 for any other.
std::uint32_t FindInRow(std::uint32_t symbol, std::uint32_t first, std::uint32_t last, std::uint32_t firstCode)
{
    return symbol >= first && symbol <= last ? firstCode + symbol - first : 0;
}

std::uint32_t FindLetterOrDigit(std::uint32_t symbol)
{
    return FindInRow(symbol, XK_0, XK_9, '0') + FindInRow(symbol, XK_a, XK_z, 'A') + FindInRow(symbol, XK_A, XK_Z, 'A');
}

ScreenKeyboard::Key FindOther(std::uint32_t symbol)
{
    if (const std::uint32_t code = FindInRow(symbol, XK_KP_0, XK_KP_9, 96) + FindInRow(symbol, XK_F1, XK_F24, 112))
        return {code};
    const auto* const found = std::ranges::find(Keys, symbol, &NamedKey::symbol);
    return found == std::end(Keys) ? ScreenKeyboard::Key{} : found->key;
}

bool IsOfNumberPad(std::uint32_t symbol)
{
    return symbol >= XK_KP_Space && symbol <= XK_KP_9;
}

} // namespace

void ScreenKeyboard::Reload()
{
    const xcb_setup_t* const setup = xcb_get_setup(m_connection.Get());
    const auto count = static_cast<std::uint8_t>(setup->max_keycode - setup->min_keycode + 1);
    const auto request = xcb_get_keyboard_mapping(m_connection.Get(), setup->min_keycode, count);
    const Owned<xcb_get_keyboard_mapping_reply_t> keys(
        xcb_get_keyboard_mapping_reply(m_connection.Get(), request, nullptr));
    if (!keys)
        return;
    m_first = setup->min_keycode;
    m_levels = keys->keysyms_per_keycode;
    const xcb_keysym_t* const symbols = xcb_get_keyboard_mapping_keysyms(keys.get());
    m_symbols.assign(symbols, symbols + xcb_get_keyboard_mapping_keysyms_length(keys.get()));
}

std::uint32_t ScreenKeyboard::GetSymbol(std::uint8_t number, int level) const
{
    const auto place = static_cast<std::size_t>((number - m_first) * m_levels + level);
    return number >= m_first && level < m_levels && place < m_symbols.size() ? m_symbols[place] : XK_VoidSymbol;
}

ScreenKeyboard::Key ScreenKeyboard::Find(std::uint8_t number, std::uint16_t modifiers) const
{
    constexpr std::uint16_t NumLock = XCB_MOD_MASK_2; // as every usual server has it
    if (IsOfNumberPad(GetSymbol(number, 1)))
    {
        const bool isNumber = ((modifiers & NumLock) != 0) != ((modifiers & XCB_MOD_MASK_SHIFT) != 0);
        return FindOther(GetSymbol(number, isNumber ? 1 : 0));
    }
    // A digit counts wherever it stands on its key, as above on French ones; and so does a letter, which comes second
    // on keys with those of another script.
    constexpr int LevelsOfTwoScripts = 4;
    for (int level = 0; level < LevelsOfTwoScripts; ++level)
        if (const std::uint32_t code = FindLetterOrDigit(GetSymbol(number, level)))
            return {code};
    return FindOther(GetSymbol(number, 0));
}

bool ScreenKeyboard::IsDown(std::uint32_t code) const
{
    const auto request = xcb_query_keymap(m_connection.Get());
    const Owned<xcb_query_keymap_reply_t> held(xcb_query_keymap_reply(m_connection.Get(), request, nullptr));
    if (!held)
        return false;
    for (unsigned number = 0; number < 256; ++number)
    {
        const bool isHeld = (held->keys[number / 8] >> (number % 8) & 1) != 0;
        if (isHeld && Find(static_cast<std::uint8_t>(number), 0).code == code)
            return true;
    }
    return false;
}

} // namespace platform
