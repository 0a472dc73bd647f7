#pragma once

#include <utility>

namespace rovan
{

/// While it lives, the flag is set.
class [[nodiscard]] Flagged
{
public:
    explicit Flagged(bool& flag) noexcept : m_flag(flag), m_before(std::exchange(flag, true)) {}
    Flagged(const Flagged&) = delete;
    Flagged& operator=(const Flagged&) = delete;
    ~Flagged() { m_flag = m_before; }

private:
    bool& m_flag;
    const bool m_before;
};

} // namespace rovan
