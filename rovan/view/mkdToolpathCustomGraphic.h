#pragma once

#include <rovan/machine/model/mkdToolpathGeometry.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace rovan
{

/// The toolpaths that are shown in one place of the machine, drawn by whoever has them. The place must outlive it.
class mkdToolpathCustomGraphic final : public mmedia::vx3dCustomGraphic
{
public:
    explicit mkdToolpathCustomGraphic(const mkdToolpathGeometry& place) : m_place(place) {}

    [[nodiscard]] bool IsDynamic() const override { return true; }
    /// Empty while there is nothing to be drawn.
    [[nodiscard]] Box GetBoundingBox() const override;
    [[nodiscard]] const Matrix& GetTransformation() const override { return m_place.GetTransform(); }

    [[nodiscard]] const mmedia::vxAppearance& GetAppearance() const override { return m_place.GetAppearance(); }
    [[nodiscard]] mmedia::vxAppearance& GetAppearance() override { return m_copy = m_place.GetAppearance(); }
    /// @throws misc::vxException: looks are changed through the place
    void SetAppearance(const misc::vxAutoPointer<mmedia::vxAppearance>& appearance) override;
    void SetAppearance(const mmedia::vxAppearance& appearance) override;

    /// One line through all that is shown: from one tool to the next, and over all breaks. Empty when there is nothing.
    [[nodiscard]] GeometryPointer GetGeometryObject() const override;

    void Draw() override;
    [[nodiscard]] PolyLines GetPickedLines() const override;

private:
    const mkdToolpathGeometry& m_place;
    mmedia::vxAppearance m_copy;
};

} // namespace rovan
