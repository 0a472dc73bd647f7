#pragma once

#include <type_traits>
#include <utility>

namespace misc
{

/// Gives a variable another value, and at its end the former one again.
template <class Value>
class [[nodiscard]] ValueScope
{
public:
    ValueScope(Value& variable, std::type_identity_t<Value> value)
        : m_variable(variable), m_former(std::exchange(variable, std::move(value)))
    {
    }
    ~ValueScope() { m_variable = std::move(m_former); }
    ValueScope(const ValueScope&) = delete;
    ValueScope& operator=(const ValueScope&) = delete;

private:
    Value& m_variable;
    Value m_former;
};

} // namespace misc
