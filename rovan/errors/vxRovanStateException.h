#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// 61: the simulation can't do this in its present state.
class ROVAN_API vxRovanStateException final : public misc::vxRaisable<vxRovanStateException, vxRovanException>
{
public:
    vxRovanStateException(const misc::vxstring& stateName, const misc::vxstring& functionName);

    [[nodiscard]] const misc::vxstring& GetStateName() const noexcept { return m_stateName; }
    [[nodiscard]] const misc::vxstring& GetFunctionName() const noexcept { return m_functionName; }

    // The message stays as it is.
    void SetStateName(const misc::vxstring& name) { m_stateName = name; }
    void SetFunctionName(const misc::vxstring& name) { m_functionName = name; }

private:
    misc::vxstring m_stateName;
    misc::vxstring m_functionName;
};

} // namespace exceptions
