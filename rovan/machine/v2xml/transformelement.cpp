/*
 * Reads and writes two kinds of elements of a machine: fixed transforms, which may be mount
 * adapters, and revolving sets, which are spindles for a holder or a workpiece. The attribute
 * "objtype" tells the kinds apart, and the class or kind is settled before the object is made. For
 * transforms in older files the name has to make up for the missing type.
 */
#include <rovan/machine/v2xml/transformelement.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/matrixattribute.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

namespace rovan
{
namespace
{

constexpr char TypeAttribute[] = "objtype";
constexpr char16_t MountAdapter[] = u"mountadapter";
constexpr char16_t HolderSpindle[] = u"holder_spindle";
constexpr char16_t WorkpieceSpindle[] = u"workpiece_spindle";

// Reading and writing both ask here, so that the attribute always fits the kind of spindle.
const char* GetReverseAttribute(bool isWorkpieceSpindle)
{
    return isWorkpieceSpindle ? "reverse_workpiece_spindle_orientation" : "reverse_tool_spindle_rotation";
}

bool IsMountAdapter(const misc::vxstring& type, const misc::vxstring& name, float version, bool isInMainTree)
{
    constexpr float LastVersionWithoutTypes = 1.7F;
    // The explicit type holds for any version and also outside the main tree.
    if (type == MountAdapter)
        return true;
    // Up to and including 1.7 the name decides, in any case of letters: "ToolAdapter1" in the main
    // tree is an adapter. Other types raise no error in these files.
    if (version <= LastVersionWithoutTypes)
        return isInMainTree && misc::ToLowerCopy(name).find(u"adapter") != misc::vxstring::npos;
    // Later files must use a known word or none; none means a plain transform.
    if (!type.empty())
        throw vxRovanMachDefSemanticException(codes::UnknownObjectType, type);
    return false;
}

} // namespace

misc::vxAutoPointer<mkdCoordinateTransform> ReadTransform(const TiXmlElement& element, const misc::vxstring& name,
                                                          mkdKinematicObject::Units units, float version,
                                                          bool isInMainTree)
{
    misc::vxAutoPointer<mkdCoordinateTransform> transform;
    if (IsMountAdapter(GetText(element, TypeAttribute), name, version, isInMainTree))
        transform = misc::MakeAutoPointer<mkdMountAdapter>(name, units);
    else
        transform = misc::MakeAutoPointer<mkdCoordinateTransform>(name, units);
    // Both kinds get their matrix here, so it can't be forgotten for one of them.
    transform->SetInitialMatrix(ReadMatrix(element, name, version));
    return transform;
}

void WriteTransform(TiXmlElement& element, const mkdCoordinateTransform& transform)
{
    WriteMatrix(element, transform.GetName(), transform.GetInitialMatrix());
    // A plain transform gets no type, which is how ReadTransform knows it in versions after 1.7.
    if (transform.GetType() == mkdObjectType::MountAdapter)
        SetText(element, TypeAttribute, MountAdapter);
}

misc::vxAutoPointer<mkdRevolvingSet> ReadRevolvingSet(const TiXmlElement& element, const misc::vxstring& name,
                                                      mkdKinematicObject::Units units)
{
    const misc::vxstring type = GetText(element, TypeAttribute);
    const bool isWorkpieceSpindle = type == WorkpieceSpindle;
    // An empty type passes and means a holder spindle.
    if (!isWorkpieceSpindle && !type.empty() && type != HolderSpindle)
        throw vxRovanMachDefSemanticException(codes::UnknownObjectType, type);

    auto set = misc::MakeAutoPointer<mkdRevolvingSet>(name, isWorkpieceSpindle, units);
    // Needs the kind first: the reverse attribute of the other kind is ignored if it is there.
    set->SetReverse(IsTrue(element, GetReverseAttribute(isWorkpieceSpindle)));
    return set;
}

void WriteRevolvingSet(TiXmlElement& element, const mkdRevolvingSet& set)
{
    const bool isWorkpieceSpindle = set.IsWorkpieceSpindle();
    SetBool(element, GetReverseAttribute(isWorkpieceSpindle), set.IsReverse());
    // The type is written for holder spindles too, though reading would do without it.
    SetText(element, TypeAttribute, isWorkpieceSpindle ? WorkpieceSpindle : HolderSpindle);
}

} // namespace rovan
