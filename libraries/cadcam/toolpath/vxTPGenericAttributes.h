#pragma once

#include <misc/core/vxException.h>

#include <cstdint>
#include <map>
#include <type_traits>
#include <variant>

namespace cadcam
{

/// What is said of a section of a toolpath besides its moves: values with the numbers 1 to 37, each of a type of its
/// own. Posting reads number 19; all others are carried along.
class ROVAN_API vxTPGenericAttributes
{
public:
    using Value = std::variant<bool, std::int32_t, std::uint32_t, double>;
    using Values = std::map<int, Value>;

    static constexpr int LastKey = 37;

    template <int Key>
        requires(Key >= 1 && Key <= LastKey)
    using TypeOf = std::conditional_t<Key >= 9 && Key <= 14, std::int32_t,
                                      std::conditional_t<Key == 18 || Key == 19 || Key == 30, std::uint32_t,
                                                         std::conditional_t<Key == 28, double, bool>>>;

    vxTPGenericAttributes() = default;
    explicit vxTPGenericAttributes(Values values) noexcept : m_values(std::move(values)) {}

    template <int Key>
    [[nodiscard]] bool IsSet() const
    {
        return m_values.contains(Key);
    }

    /// @throws misc::vxException "Attribute not set"
    template <int Key>
    [[nodiscard]] TypeOf<Key> Get() const
    {
        const auto found = m_values.find(Key);
        if (found == m_values.end())
            throw misc::vxException(0, u"Attribute not set");
        return std::get<TypeOf<Key>>(found->second);
    }

    template <int Key>
    void Set(TypeOf<Key> value)
    {
        m_values.insert_or_assign(Key, value);
    }

    [[nodiscard]] const Values& GetValues() const noexcept { return m_values; }

private:
    Values m_values;
};

} // namespace cadcam
