#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>

namespace rovan
{

/// Stands between a parent and its children and moves them by a matrix.
class ROVAN_API mkdCoordinateTransform
    : public mkdKind<mkdCoordinateTransform, mkdObjectType::CoordinateTransform, mkdKinematicObject>
{
public:
    mkdCoordinateTransform(misc::vxstring name, Units units) : mkdKind(std::move(name), units) {}

    /// The matrix in effect.
    [[nodiscard]] const Matrix& GetCurrentMatrix() const noexcept { return m_current; }
    virtual void SetCurrentMatrix(const Matrix& matrix);

    /// The matrix that the machine definition gives, to which the machine returns. Setting it moves nothing. Of the
    /// matrices, only this one follows a change of units.
    [[nodiscard]] const Matrix& GetInitialMatrix() const noexcept { return m_initial; }
    void SetInitialMatrix(const Matrix& matrix) noexcept { m_initial = matrix; }

    /// Where the children are placed.
    [[nodiscard]] const Matrix& GetChildTransform() const noexcept { return m_childTransform; }

protected:
    void Scale(Units newUnits, const double& factor) override;
    void Place(const Matrix& placement) noexcept override
    {
        mkdKinematicObject::Place(placement);
        m_childTransform = Matrix::MultiplyAffine(placement, m_current);
    }

    Matrix m_current;

private:
    Matrix m_initial;
    Matrix m_childTransform;
};

} // namespace rovan
