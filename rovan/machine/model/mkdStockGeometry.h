#pragma once

#include <rovan/machine/model/mkdDynamicGeometry.h>
#include <rovan/machine/model/vxStockHandle.h>

namespace rovan
{

/// The material that the machine works on.
class ROVAN_API mkdStockGeometry final
    : public mkdKind<mkdStockGeometry, mkdObjectType::StockGeometry, mkdDynamicGeometry>
{
public:
    mkdStockGeometry(misc::vxstring name, const Mesh& mesh, misc::vxstring fileName, Units units)
        : mkdKind(std::move(name), mesh, std::move(fileName), units)
    {
    }
    /// Nobody takes material off the copy yet.
    mkdStockGeometry(const mkdStockGeometry& other) : mkdKind(other) {}

    /// Who takes material off this stock, or null. It shows the stock, so it hears of each new colour.
    [[nodiscard]] vxStockHandle* GetStockHandle() const noexcept { return m_handle; }
    void SetStockHandle(vxStockHandle* handle) noexcept;

    /// Counts the calls of SetStockHandle.
    [[nodiscard]] const std::uint32_t& GetStockHandleVersion() const noexcept { return m_handleVersion; }

private:
    void OnAppearanceChanged() override;

    vxStockHandle* m_handle = nullptr;
    std::uint32_t m_handleVersion = 0;
};

} // namespace rovan
