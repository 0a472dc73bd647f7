#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

/// Another name for what follows.
class ROVAN_API vxCLIFAliasCommand final : public rovan::CLIFCommandOf<vxCLIFAliasCommand, vxCLIFCommandKind::Alias>
{
public:
    explicit vxCLIFAliasCommand(const misc::vxstring& alias) : m_alias(alias) {}

    [[nodiscard]] const misc::vxstring& GetAlias() const noexcept { return m_alias; }

    bool operator==(const vxCLIFAliasCommand& other) const noexcept { return m_alias == other.m_alias; }

private:
    misc::Kept<misc::vxstring> m_alias;
};
