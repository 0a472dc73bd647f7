#pragma once

#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxstring.h>

#include <utility>
#include <vector>

/// Where a named object stands, and what follows from it. Moving one copies it.
class ROVAN_API vxTransformationContainer
{
public:
    using Matrix = cadcam::vxMatrix<double, 4, 4>;

    /// @param drivesToolpath whether the tool path moves along
    /// @param maintainAcrossOperations whether it holds beyond the operation's end
    vxTransformationContainer(const misc::vxstring& name, const Matrix& matrix, bool drivesToolpath,
                              bool maintainAcrossOperations)
        : m_name(name),
          m_matrix(matrix),
          m_drivesToolpath(drivesToolpath),
          m_maintainAcrossOperations(maintainAcrossOperations)
    {
    }
    vxTransformationContainer(const vxTransformationContainer&) = default;
    vxTransformationContainer& operator=(const vxTransformationContainer&) = default;

    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    void SetName(const misc::vxstring& name) { m_name = name; }
    [[nodiscard]] const Matrix& GetMatrix() const noexcept { return m_matrix; }
    void SetMatrix(const Matrix& matrix) noexcept { m_matrix = matrix; }
    [[nodiscard]] bool DrivesToolpath() const noexcept { return m_drivesToolpath; }
    void DrivesToolpath(bool drives) noexcept { m_drivesToolpath = drives; }
    [[nodiscard]] bool GetMaintainAcrossOperations() const noexcept { return m_maintainAcrossOperations; }
    void SetMaintainAcrossOperations(bool maintain) noexcept { m_maintainAcrossOperations = maintain; }

    /// A container equals itself, also with a number that isn't one.
    bool operator==(const vxTransformationContainer& other) const noexcept;

    /// Names and matrices, as vxRovanCADCAMInputOperation takes them.
    [[nodiscard]] static std::vector<std::pair<misc::vxstring, Matrix>>
    ExtractTransformsVector(const std::vector<vxTransformationContainer>& containers);

private:
    misc::vxstring m_name;
    Matrix m_matrix;
    bool m_drivesToolpath;
    bool m_maintainAcrossOperations;
};
