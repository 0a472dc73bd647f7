#pragma once

#include <cstdint>

namespace mmedia
{

/// Puts the attributes of OpenGL back when it ends, together with what was left pushed meanwhile.
class AttributeScope
{
public:
    /// All attributes, unless a mask for glPushAttrib says which.
    explicit AttributeScope(std::uint32_t mask = 0xFFFFFFFF);
    ~AttributeScope();
    AttributeScope(const AttributeScope&) = delete;
    AttributeScope& operator=(const AttributeScope&) = delete;

private:
    std::int32_t m_depth;
    bool m_isWhole;
};

} // namespace mmedia
