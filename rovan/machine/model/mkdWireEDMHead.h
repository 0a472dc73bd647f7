#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{

/// Guides one end of the wire of an eroding machine.
class ROVAN_API mkdWireEDMHead final : public mkdKind<mkdWireEDMHead, mkdObjectType::WireEDMHead, mkdPolygonalGeometry>
{
public:
    mkdWireEDMHead(misc::vxstring name, const Mesh& mesh, misc::vxstring fileName, misc::vxstring associatedHeadName,
                   Units units)
        : mkdKind(std::move(name), mesh, std::move(fileName), units),
          m_associatedHeadName(std::move(associatedHeadName))
    {
    }

    /// The head that guides the other end.
    [[nodiscard]] const misc::vxstring& GetAssociatedHeadName() const noexcept { return m_associatedHeadName; }
    void SetAssociatedHeadName(const misc::vxstring& name) { m_associatedHeadName = name; }

private:
    misc::vxstring m_associatedHeadName;
};

} // namespace rovan
