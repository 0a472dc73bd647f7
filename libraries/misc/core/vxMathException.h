#pragma once

#include <misc/core/codes.h>
#include <misc/core/vxException.h>

namespace misc
{

/// A calculation that has no result. The kind gives code and first words of the text.
class ROVAN_API vxMathException final : public vxRaisable<vxMathException>
{
public:
    enum Kind : std::uint32_t
    {
        DivisionByZero,
        MatrixNotSquare,
        IncompatibleVectors,
        IncompatibleMatrices,
        IncompatibleMatrixAndVector,
        InvalidMatrixParameters,
        InvalidVectorParameters,
        SingularMatrix,
        IncompatibleOperands
    };

    vxMathException(const vxstring& text, Kind kind);

    [[nodiscard]] Kind GetKind() const noexcept { return m_kind; }

private:
    Kind m_kind;
};

} // namespace misc
