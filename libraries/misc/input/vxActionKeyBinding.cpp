#include <misc/input/vxActionKeyBinding.h>

#include <misc/core/vxTokenizer.h>
#include <misc/input/keynames.h>

namespace misc
{

vxstring vxActionKeyBinding::ToString() const
{
    return m_key.IsValid() ? GetVKeyName(m_key) + u"," + GetModifierName(m_modifiers) : vxstring();
}

std::optional<vxActionKeyBinding> vxActionKeyBinding::FromString(const vxstring& text)
{
    if (text.View().find_first_not_of(u',') == vxstring::npos)
        return std::nullopt;
    // The comma is a key, too: in front it belongs to the name, and quotes keep it there.
    const bool startsWithComma = text[0] == u',';
    vxTokenizer names(u",", u"\"", true);
    names.Tokenize(startsWithComma ? u"\",\"" + text.Mid(1) : text);
    if (names.GetTokenCount() == 0)
        return std::nullopt;
    return vxActionKeyBinding(GetVKeyByName(names.GetToken(0)),
                              names.GetTokenCount() > 1 ? GetModifierCode(names.GetToken(1)) : 0);
}

} // namespace misc
