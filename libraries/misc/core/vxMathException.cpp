/*
 * Turns a kind into an error code and the first words of the message by a table lookup, then adds
 * the caller's text.
 */
#include <misc/core/vxMathException.h>

#include <algorithm>
#include <array>

namespace misc
{
namespace
{

using namespace misc::codes;

struct KindText
{
    std::u16string_view prefix;
    // From misc::codes; the enumerators of vxMathException::Kind share these names but serve as
    // row numbers.
    std::uint32_t code;
};

/// One row a kind; the last one is for whatever is none of them.
constexpr std::array<KindText, 10> Kinds = {{
    {u"Division by zero: ", DivisionByZero},
    {u"Matrix not square: ", MatrixNotSquare},
    {u"Incompatible vectors: ", IncompatibleVectors},
    {u"Incompatible matrices: ", IncompatibleMatrices},
    {u"Matrix and vector are incompatible: ", IncompatibleMatrixAndVector},
    {u"Matrix creation parameters are invalid: ", InvalidMatrixParameters},
    {u"Vector creation parameters are invalid: ", InvalidVectorParameters},
    {u"Determinant is zero, cannot find matrix inverse: ", SingularMatrix},
    {u"Incompatible pair of matrices for this operation: ", IncompatibleOperands},
    {u"Undefined MATH EXCEPTION TYPE!!! Please review vxMathException: ", UnknownMathError},
}};

// The kind is the row number, so the rows must keep the order of the enum: SingularMatrix is 7 and
// finds row 7. A kind of 9 or more gets row 9.
const KindText& Describe(vxMathException::Kind kind) noexcept
{
    return Kinds[std::min<std::size_t>(kind, Kinds.size() - 1)];
}

} // namespace

// m_kind keeps even an unknown kind as given.
vxMathException::vxMathException(const vxstring& text, Kind kind)
    : vxRaisable(Describe(kind).code, vxstring(Describe(kind).prefix) + text), m_kind(kind)
{
}

} // namespace misc
