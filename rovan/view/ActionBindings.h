#pragma once

#include <misc/input/vxActionKeyBinding.h>

namespace rovan
{

/// Keys and mouse buttons by what they do. An action that nobody has set is bound to none.
class ROVAN_API ActionBindings
{
public:
    using Binding = misc::vxActionKeyBinding;

    bool operator==(const ActionBindings& other) const noexcept = default;

    /// Serves the simulation itself.
    [[nodiscard]] const Binding& Get(const misc::vxstring& action) const;
    void Set(const misc::vxstring& action, const Binding& binding);

private:
    misc::BindingMap m_bindings;
};

} // namespace rovan
