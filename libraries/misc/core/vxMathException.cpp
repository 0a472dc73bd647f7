#include <misc/core/vxMathException.h>

#include <algorithm>
#include <array>

namespace misc
{
namespace
{

struct KindText
{
    std::u16string_view prefix;
    std::uint32_t code;
};

/// One row a kind; the last one is for whatever is none of them.
constexpr std::array<KindText, 10> Kinds = {{
    {u"Division by zero: ", 7101},
    {u"Matrix not square: ", 7110},
    {u"Incompatible vectors: ", 7103},
    {u"Incompatible matrices: ", 7104},
    {u"Matrix and vector are incompatible: ", 7105},
    {u"Matrix creation parameters are invalid: ", 7111},
    {u"Vector creation parameters are invalid: ", 7112},
    {u"Determinant is zero, cannot find matrix inverse: ", 7113},
    {u"Incompatible pair of matrices for this operation: ", 7109},
    {u"Undefined MATH EXCEPTION TYPE!!! Please review vxMathException: ", 7100},
}};

const KindText& Describe(vxMathException::Kind kind) noexcept
{
    return Kinds[std::min<std::size_t>(kind, Kinds.size() - 1)];
}

} // namespace

vxMathException::vxMathException(const vxstring& text, Kind kind)
    : vxRaisable(Describe(kind).code, vxstring(Describe(kind).prefix) + text), m_kind(kind)
{
}

} // namespace misc
