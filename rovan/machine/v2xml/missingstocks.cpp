#include <rovan/machine/v2xml/missingstocks.h>

#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdStockGeometry.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <map>

namespace rovan
{
namespace
{

using Object = vxRovanMachDef::Object;

misc::vxstring GetTrailingDigits(const misc::vxstring& name)
{
    return name.Mid(name.View().find_last_not_of(u"0123456789") + 1);
}

mmedia::vxAppearance MakeAppearance(float transparency)
{
    const misc::vxColor lightBlue(110.0F / 255, 168.0F / 255, 1);
    mmedia::vxAppearance appearance;
    appearance.SetColor(lightBlue);
    appearance.SetSecondColor(lightBlue);
    appearance.SetTransparency(transparency);
    return appearance;
}

/// Adds stocks to one tree.
class StockMaker
{
public:
    StockMaker(vxRovanMachDef& definition, MeshLoader& meshes, misc::vxstring treeName)
        : m_definition(definition), m_meshes(meshes), m_treeName(std::move(treeName))
    {
    }

    void Complete(const Object& workpiece)
    {
        Object stock = m_definition.GetStock(workpiece->GetName(), m_treeName);
        if (!stock)
            stock = AddStock(workpiece);
        if (!m_definition.GetInitialStock(stock->GetName(), m_treeName))
            AddInitialStock(dynamic_cast<const mkdPolygonalGeometry&>(*stock), workpiece);
    }

private:
    /// @param source whose number the name takes over
    /// @param trees whose objects may be mounted beside the new one
    misc::vxstring MakeName(const misc::vxstring& prefix, const misc::vxstring& source,
                            const std::vector<misc::vxstring>& trees)
    {
        const auto isTaken = [&](const misc::vxstring& name)
        {
            return std::ranges::any_of(
                trees, [&](const misc::vxstring& tree) { return m_definition.ContainsObjectInTree(name, tree); });
        };
        const misc::vxstring first = prefix + GetTrailingDigits(source);
        misc::vxstring name = first;
        for (unsigned& count = m_lastCounts[first]; isTaken(name);)
            name = first + u"-" + misc::ToString(++count);
        return name;
    }

    Object AddStock(const Object& workpiece)
    {
        const misc::vxstring name = MakeName(u"stock", workpiece->GetName(), {{}, m_treeName});
        const misc::vxstring fileName = name + u".stl";
        const std::optional<misc::vxstring> path = m_meshes.FindBesideMachine(fileName);
        const auto stock = misc::MakeAutoPointer<mkdStockGeometry>(
            name, path ? m_meshes.Add(*path).mesh : m_meshes.MakeEmptyMesh(), fileName, workpiece->GetUnits());
        stock->SetAppearance(MakeAppearance(0));
        AddBeside(workpiece, stock);
        return stock;
    }

    void AddInitialStock(const mkdPolygonalGeometry& stock, const Object& workpiece)
    {
        std::vector<misc::vxstring> trees = m_definition.GetMagazineNames();
        trees.emplace_back();
        const misc::vxstring name = MakeName(u"initialstock", stock.GetName(), trees);
        const auto initialStock =
            misc::MakeAutoPointer<mkdInitialStock>(name,
                                                   stock.GetMesh() ? stock.GetMesh() : m_meshes.MakeEmptyMesh(),
                                                   stock.GetGeometryFileName(),
                                                   stock.GetUnits());
        initialStock->SetAppearance(MakeAppearance(0.8F));
        AddBeside(workpiece, initialStock);
    }

    void AddBeside(const Object& workpiece, const Object& stock)
    {
        stock->SetTransform(workpiece->GetTransform());
        const auto position = m_definition.GetObjectNode(workpiece->GetName(), m_treeName);
        m_definition.AddObject(stock, position->GetParent()->GetValue(), m_treeName);
    }

    vxRovanMachDef& m_definition;
    MeshLoader& m_meshes;
    misc::vxstring m_treeName;
    std::map<misc::vxstring, unsigned> m_lastCounts; ///< by which taken names were told apart
};

} // namespace

void AddMissingStocks(vxRovanMachDef& definition, MeshLoader& meshes)
{
    const auto completeTree = [&](const misc::vxstring& treeName)
    {
        StockMaker maker(definition, meshes, treeName);
        definition.ForEachObject(
            [&](const Object& workpiece) { maker.Complete(workpiece); }, mkdObjectType::WorkPiece, treeName);
    };
    completeTree({});
    for (const misc::vxstring& magazine : definition.GetMagazineNames())
        completeTree(magazine);
}

} // namespace rovan
