/*
 * Builds small machine definitions for tests from a line of text, and turns objects and lists of
 * names back into text that is easy to compare. AddObjects reads the words and keeps track of what
 * carries what, while NewObject makes a single object from its kind. Join and NameOf serve the
 * expectations.
 */
#pragma once

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <tests/rovan/machine/model/Objects.h>
#include <tests/support/Meshes.h>

#include <sstream>
#include <stdexcept>

namespace tests
{

// Kind needs a constructor that takes name, mesh, text and units. Each call makes a mesh of its
// own, so objects don't share one unless a test sets it.
template <class Kind>
rovan::vxRovanMachDef::Object NewCube(const misc::vxstring& name)
{
    return misc::MakeAutoPointer<Kind>(name, misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()), u"", Metric);
}

inline rovan::vxRovanMachDef::Object NewObject(const std::string& kind, const misc::vxstring& name)
{
    using misc::MakeAutoPointer;
    if (kind == "slide")
        return NewLinearAxis(name);
    if (kind == "turn")
        return NewRotaryAxis(name);
    if (kind == "transform")
        return NewTransform(name);
    if (kind == "adapter")
        return MakeAutoPointer<rovan::mkdMountAdapter>(name, Metric);
    // Both words give the same class and differ only in the flag: true for a spindle, false for a
    // turret.
    if (kind == "spindle" || kind == "turret")
        return MakeAutoPointer<rovan::mkdRevolvingSet>(name, kind == "spindle", Metric);
    if (kind == "part")
        return NewCube<rovan::mkdPolygonalGeometry>(name);
    if (kind == "fixture")
        return NewCube<rovan::mkdFixture>(name);
    if (kind == "workpiece")
        return NewCube<rovan::mkdWorkPiece>(name);
    if (kind == "stock")
        return NewCube<rovan::mkdStockGeometry>(name);
    if (kind == "initial")
        return NewCube<rovan::mkdInitialStock>(name);
    if (kind == "toolpath")
        return MakeAutoPointer<rovan::mkdToolpathGeometry>(name, u"", Metric);
    if (kind == "tool")
        return MakeAutoPointer<rovan::mkdHeldTool>(
            name, nullptr, 0.1, u"", rovan::mkdHeldTool::Appearances{}, Metric, false);
    throw std::invalid_argument(kind);
}

/// Makes a machine from words such as "slide:X ( fixture:vice workpiece:W )". Each object has its kind and its name,
/// and carries what follows it in brackets.
inline void AddObjects(rovan::vxRovanMachDef& definition, const std::string& description,
                       const misc::vxstring& treeName = {})
{
    // The last entry is the current carrier. The nullptr at the bottom stands for the top level
    // and has to stay, as back() is read for each object, so brackets must balance.
    std::vector<rovan::vxRovanMachDef::Object> carriers = {nullptr};
    rovan::vxRovanMachDef::Object last;
    std::istringstream words(description);
    // Words are split at blanks, so a bracket needs one on either side. In "slide:X ( part:P )
    // turn:A", X goes below nullptr, the bracket pushes X, P goes below X, and after the pop A is
    // at the top level again.
    for (std::string word; words >> word;)
        if (word == "(")
            carriers.push_back(last);
        else if (word == ")")
            carriers.pop_back();
        else
        {
            const std::size_t colon = word.find(':');
            last = NewObject(word.substr(0, colon), word.substr(colon + 1));
            definition.AddObject(last, carriers.back(), treeName);
        }
}

/// Names with a blank between them, of objects or as they are.
template <class List>
misc::vxstring Join(const List& list)
{
    misc::vxstring joined;
    for (const auto& entry : list)
    {
        if (!joined.empty())
            joined += u" ";
        if constexpr (std::is_convertible_v<decltype(entry), misc::vxstring>)
            joined += entry;
        else
            joined += entry->GetName();
    }
    return joined;
}

inline misc::vxstring NameOf(const rovan::vxRovanMachDef::Object& object)
{
    // A null object gives an empty name, so a test can expect u"" where nothing is found.
    return object ? object->GetName() : misc::vxstring();
}

} // namespace tests
