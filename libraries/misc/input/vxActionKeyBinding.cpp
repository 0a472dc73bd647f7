#include <misc/input/vxActionKeyBinding.h>

#include <misc/core/vxTokenizer.h>
#include <misc/input/keynames.h>

#include <algorithm>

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
    // The comma is a key, too, so the first character never ends the name.
    const std::size_t nameEnd = std::min(text.find(u",", 1), text.size());
    vxTokenizer modifiers(u",", u"", true);
    modifiers.Tokenize(text.Mid(nameEnd));
    return vxActionKeyBinding(GetVKeyByName(text.Mid(0, nameEnd)),
                              modifiers.GetTokenCount() > 0 ? GetModifierCode(modifiers.GetToken(0)) : 0);
}

} // namespace misc
