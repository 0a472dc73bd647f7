#pragma once

#include <rovan/machine/model/mkdGeometry.h>

namespace tpgraphic
{
class vxToolpathCoreManager;
}

namespace rovan
{

/// The place in the machine where toolpaths are shown.
class ROVAN_API mkdToolpathGeometry final
    : public mkdKind<mkdToolpathGeometry, mkdObjectType::ToolpathGeometry, mkdGeometry>
{
public:
    mkdToolpathGeometry(misc::vxstring name, misc::vxstring fileName, Units units)
        : mkdKind(std::move(name), units), m_fileName(std::move(fileName))
    {
    }
    /// Nobody draws the copy yet.
    mkdToolpathGeometry(const mkdToolpathGeometry& other) : mkdKind(other), m_fileName(other.m_fileName) {}

    /// The name as the machine definition gives it; empty for what the simulation makes.
    [[nodiscard]] const misc::vxstring& GetGeometryFileName() const noexcept { return m_fileName; }

    /// Who draws the toolpaths, or null.
    [[nodiscard]] tpgraphic::vxToolpathCoreManager* GetToolpathHandle() const noexcept { return m_handle; }
    void SetToolpathHandle(tpgraphic::vxToolpathCoreManager* handle) noexcept { m_handle = handle; }

private:
    void BecomeIndependent(bool light) override;

    misc::vxstring m_fileName;
    tpgraphic::vxToolpathCoreManager* m_handle = nullptr;
};

} // namespace rovan
