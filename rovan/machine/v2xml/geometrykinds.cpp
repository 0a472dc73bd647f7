/*
 * Links the words for geometries in files with their object types through one table, which is
 * searched by word when reading and by type otherwise. For geometries without a word,
 * GuessGeometryKind derives one from names, and that word can be empty.
 */
#include <rovan/machine/v2xml/geometrykinds.h>

#include <algorithm>
#include <iterator>

namespace rovan
{
namespace
{

// The flags after the type are belongsToSetup and keepsItsFile, false where left out. Words and
// types occur once each, so a search in either direction has one answer.
constexpr GeometryKind Kinds[] = {
    {u"geometry", mkdObjectType::PolygonalGeometry},
    {u"workpiece", mkdObjectType::WorkPiece, true},
    {u"fixture", mkdObjectType::Fixture, true},
    {u"stock", mkdObjectType::StockGeometry, true, true},
    {u"initialstock", mkdObjectType::InitialStock, true, true},
    {u"tailstock", mkdObjectType::TailStock, true},
    {u"wireedmhead", mkdObjectType::WireEDMHead},
    {u"toolpath", mkdObjectType::ToolpathGeometry, false, true},
    {u"tool", mkdObjectType::HeldTool, false, true},
};

bool Contains(const misc::vxstring& text, std::u16string_view part)
{
    return text.find(part) != misc::vxstring::npos;
}

} // namespace

const GeometryKind* FindGeometryKind(const misc::vxstring& word) noexcept
{
    const auto* const kind = std::ranges::find(Kinds, word.View(), &GeometryKind::word);
    return kind == std::end(Kinds) ? nullptr : kind;
}

const GeometryKind& GetGeometryKind(mkdObjectType type) noexcept
{
    // A type without a row would dereference the end of the table, so a new type of geometry needs
    // its row first.
    return *std::ranges::find(Kinds, type, &GeometryKind::type);
}

misc::vxstring GuessGeometryKind(const misc::vxstring& objectName, const misc::vxstring& fileName)
{
    // The object's name goes before the file's. "tool1" is a tool whatever its file, but
    // "toolpath1" goes on and becomes a toolpath only through a file name with "asc".
    if (objectName.View().starts_with(u"tool") && !Contains(objectName, u"toolpath"))
        return u"tool";
    if (objectName == u"werkstueck")
        return u"workpiece";
    // These names must match as a whole: "stock2" is left to the file name.
    for (const std::u16string_view word : {u"workpiece", u"fixture", u"stock", u"initialstock"})
        if (objectName == word)
            return objectName;
    if (Contains(fileName, u"stl"))
        return u"geometry";
    return Contains(fileName, u"asc") ? u"toolpath" : u"";
}

} // namespace rovan
