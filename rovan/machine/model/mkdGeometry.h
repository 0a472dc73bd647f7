#pragma once

#include <rovan/machine/model/RestorableAppearance.h>
#include <rovan/machine/model/mkdKinematicObject.h>

namespace rovan
{

/// Something of a machine that can be seen. It carries nothing.
class ROVAN_API mkdGeometry : public mkdKinematicObject
{
public:
    [[nodiscard]] const mmedia::vxAppearance& GetAppearance() const noexcept { return m_appearance.Get(); }

    /// The first appearance that is ever set becomes the initial one, too.
    void SetAppearance(const mmedia::vxAppearance& appearance);

    [[nodiscard]] const mmedia::vxAppearance& GetInitialAppearance() const noexcept
    {
        return m_appearance.GetInitial();
    }
    void SetInitialAppearance(const mmedia::vxAppearance& appearance) { m_appearance.SetInitial(appearance); }

    /// Takes back a highlight: both colours become the initial ones, and all else stays.
    void RestoreInitialColors();

    /// Where the shape stands within the object. A new one counts when the object is next placed; to see it at once,
    /// call SetTransform(GetPlacement()).
    [[nodiscard]] const Matrix& GetGeometryTransform() const noexcept { return m_geometryTransform; }
    void SetGeometryTransform(const Matrix& transform) noexcept;

    /// Where the parent has put the object. GetTransform is this and the geometry's own transform in one.
    [[nodiscard]] const Matrix& GetPlacement() const noexcept { return IsPlain() ? GetTransform() : m_placement; }

protected:
    mkdGeometry(misc::vxstring name, Units units) : mkdKinematicObject(std::move(name), units) { SetIsPlain(true); }

    /// Neither transform follows a change of units.
    void Scale(Units, const double&) override {}
    void Place(const Matrix& placement) noexcept override;
    void BecomeIndependent(bool light) override;

    virtual void OnAppearanceChanged() {}

private:
    RestorableAppearance m_appearance;
    Matrix m_geometryTransform;
    Matrix m_placement; ///< only for those that have been given a transform of their own
};

} // namespace rovan
