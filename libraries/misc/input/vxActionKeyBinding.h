#pragma once

#include <misc/core/vxstring.h>
#include <misc/input/vxVKey.h>

#include <map>
#include <optional>

namespace misc
{

/// What triggers an action: a key together with the modifier keys that are held, see GetModifierCode. Without a key the
/// action is unbound.
class ROVAN_API vxActionKeyBinding
{
public:
    vxActionKeyBinding() noexcept = default;
    explicit vxActionKeyBinding(const vxVKey& key, std::uint16_t modifiers = 0) noexcept
        : m_key(key), m_modifiers(modifiers)
    {
    }

    [[nodiscard]] const vxVKey& GetKey() const noexcept { return m_key; }
    [[nodiscard]] std::uint16_t GetModifiers() const noexcept { return m_modifiers; }
    void SetKey(const vxVKey& key) noexcept { m_key = key; }
    void SetModifiers(std::uint16_t modifiers) noexcept { m_modifiers = modifiers; }

    bool operator==(const vxActionKeyBinding&) const noexcept = default;

    /// As files and settings keep it: "UpArrw,C" for the arrow with Control. Empty without a key.
    [[nodiscard]] vxstring ToString() const;

    /// What has no such name is left out: the key, or the modifiers. Double quotes keep a name with a comma together.
    /// Nothing when the text has no name at all but at most commas.
    [[nodiscard]] static std::optional<vxActionKeyBinding> FromString(const vxstring& text);

private:
    vxVKey m_key;
    std::uint16_t m_modifiers = 0;
};

/// The bindings of actions such as "Action_Zoom_In".
using BindingMap = std::map<vxstring, vxActionKeyBinding>;

} // namespace misc
