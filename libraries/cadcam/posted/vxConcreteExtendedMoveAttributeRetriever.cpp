/*
 * Splits a move's attributes into one slot per kind without casts. The constructor lets a visitor
 * into each attribute in list order, and the overload for the attribute's kind picks the slot that
 * gets the copy. The getters afterwards only return what that single pass has stored.
 */
#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>

#include <cadcam/posted/vxAdditionalInfoAttribute.h>
#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxCustomerMoveAttribute.h>
#include <cadcam/posted/vxKeepPartsAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>
#include <cadcam/posted/vxThreadAttribute.h>

/// Puts a copy where it belongs.
class vxConcreteExtendedMoveAttributeRetriever::Sorter final : public vxExtendedMoveAttributeVisitor
{
public:
    explicit Sorter(vxConcreteExtendedMoveAttributeRetriever& found) : m_found(found) {}

    using vxExtendedMoveAttributeVisitor::Visit;
    void Visit(const vxShortestPathRotationAttribute& attribute) override { Copy(attribute, m_found.m_shortestPath); }
    // Has no slot, but the overload is pure in the base, so Sorter could not be created without
    // it.
    void Visit(const vxCustomerMoveAttribute&) override {}
    void Visit(const vxChuckJawsStateChangeAttribute& attribute) override { Copy(attribute, m_found.m_chuckJaws); }
    void Visit(const vxArcAttribute& attribute) override { Copy(attribute, m_found.m_arc); }
    void Visit(const vxThreadAttribute& attribute) override { Copy(attribute, m_found.m_thread); }
    void Visit(const vxAdditionalInfoAttribute& attribute) override { Copy(attribute, m_found.m_info); }
    // An empty entry is appended first and then filled, so two such attributes give two entries,
    // where other kinds would overwrite their slot.
    void Visit(const vxKeepPartsAttribute& attribute) override { Copy(attribute, m_found.m_keptParts.emplace_back()); }

private:
    template <class Kind>
    static void Copy(const Kind& attribute, misc::vxAutoPointer<Kind>& target)
    {
        // Assigning replaces what an earlier attribute of the kind left in the slot.
        target = misc::MakeAutoPointer<Kind>(attribute);
    }

    vxConcreteExtendedMoveAttributeRetriever& m_found;
};

vxConcreteExtendedMoveAttributeRetriever::vxConcreteExtendedMoveAttributeRetriever(
    const opCollection::MoveAttributes& attributes)
{
    Sorter sorter(*this);
    for (const auto& attribute : attributes)
        attribute->AcceptVisitor(sorter);
}

// The braces make a list of one, so a single attribute takes the same path as many.
vxConcreteExtendedMoveAttributeRetriever::vxConcreteExtendedMoveAttributeRetriever(
    const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute)
    : vxConcreteExtendedMoveAttributeRetriever(opCollection::MoveAttributes{attribute})
{
}
