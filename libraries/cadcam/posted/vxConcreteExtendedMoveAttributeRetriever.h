#pragma once

#include <cadcam/posted/vxExtendedMoveAttribute.h>

#include <list>

class vxAdditionalInfoAttribute;
class vxArcAttribute;
class vxChuckJawsStateChangeAttribute;
class vxKeepPartsAttribute;
class vxShortestPathRotationAttribute;
class vxThreadAttribute;

/// Sorts a move's attributes by kind. It hands out copies, which the caller may change. Of several of a kind the last
/// one counts; only parts to keep are all there, in their order. Who just wants the arc takes vxArcAttributeRetriever.
class vxConcreteExtendedMoveAttributeRetriever
{
public:
    /// @throws misc::vxException "Accessing VX_NULL pointer" for an empty pointer in the list
    explicit vxConcreteExtendedMoveAttributeRetriever(const opCollection::MoveAttributes& attributes);
    explicit vxConcreteExtendedMoveAttributeRetriever(const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute);

    // Empty where the move has none of the kind.

    [[nodiscard]] misc::vxAutoPointer<vxAdditionalInfoAttribute> GetAdditionalInfoAttribute() const { return m_info; }
    [[nodiscard]] misc::vxAutoPointer<vxThreadAttribute> GetThreadAttribute() const { return m_thread; }
    [[nodiscard]] misc::vxAutoPointer<vxArcAttribute> GetArcAttribute() const { return m_arc; }
    [[nodiscard]] misc::vxAutoPointer<vxChuckJawsStateChangeAttribute> GetChuckJawsStateChangeAttribute() const
    {
        return m_chuckJaws;
    }
    [[nodiscard]] misc::vxAutoPointer<vxShortestPathRotationAttribute> GetShortestPathRotationAttribute() const
    {
        return m_shortestPath;
    }
    [[nodiscard]] std::list<misc::vxAutoPointer<vxKeepPartsAttribute>> GetKeepPartsAttributes() const
    {
        return m_keptParts;
    }

private:
    class Sorter;

    std::list<misc::vxAutoPointer<vxKeepPartsAttribute>> m_keptParts;
    misc::vxAutoPointer<vxAdditionalInfoAttribute> m_info;
    misc::vxAutoPointer<vxThreadAttribute> m_thread;
    misc::vxAutoPointer<vxArcAttribute> m_arc;
    misc::vxAutoPointer<vxChuckJawsStateChangeAttribute> m_chuckJaws;
    misc::vxAutoPointer<vxShortestPathRotationAttribute> m_shortestPath;
};
