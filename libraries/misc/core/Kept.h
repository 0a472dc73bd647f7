#pragma once

#include <utility>

namespace misc
{

/// A member that stays with its object when the object is moved from: moving it copies it. Records that hosts fill
/// promise that for their texts and shared objects, and give away only their lists.
template <class T>
class Kept
{
public:
    Kept() = default;
    Kept(T value) : m_value(std::move(value)) {}
    Kept(const Kept&) = default; // and no move
    Kept& operator=(const Kept&) = default;

    operator const T&() const noexcept { return m_value; }
    [[nodiscard]] const T& Get() const noexcept { return m_value; }

    bool operator==(const Kept&) const = default;

private:
    T m_value{};
};

} // namespace misc
