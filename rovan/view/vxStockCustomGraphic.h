#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/view/MachinePartGraphic.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace rovan
{

/// A stock that whoever cuts it draws himself, so that the picture follows the cutting. The stock must outlive it.
class vxStockCustomGraphic final : public mmedia::vx3dCustomGraphic
{
public:
    explicit vxStockCustomGraphic(const mkdStockGeometry& stock) : m_stock(stock), m_look(stock) {}

    /// How one view shows the stock; see MachinePartGraphic::Show. This is as visible as that.
    [[nodiscard]] MachinePartGraphic& GetLook() noexcept { return m_look; }

    [[nodiscard]] bool IsDynamic() const override { return true; }
    /// The last one when nobody cuts the stock any more.
    [[nodiscard]] Box GetBoundingBox() const override;
    [[nodiscard]] const Matrix& GetTransformation() const override { return m_stock.GetTransform(); }
    [[nodiscard]] const mmedia::vxAppearance& GetAppearance() const override
    {
        return std::as_const(m_look).GetAppearance();
    }
    [[nodiscard]] mmedia::vxAppearance& GetAppearance() override { return m_look.GetAppearance(); }

    /// @throws misc::vxException: looks are changed through the stock
    void SetAppearance(const misc::vxAutoPointer<mmedia::vxAppearance>& appearance) override;
    void SetAppearance(const mmedia::vxAppearance& appearance) override;

    void Draw() override;

private:
    const mkdStockGeometry& m_stock;
    MachinePartGraphic m_look;
    mutable Box m_box;
};

} // namespace rovan
