/*
 * Gives workpieces the stock and the initial stock that they lack, tree by tree. One StockMaker
 * serves the tree without a name and those of the magazines, so its counters for new names span
 * them all. For each workpiece the stock is found or made first, and the initial stock then takes
 * its mesh, file name and units from it. Both are placed beside the workpiece, with the same
 * parent and the same transform.
 */
#include <rovan/machine/v2xml/missingstocks.h>

#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdStockGeometry.h>

#include <misc/core/numbertext.h>

#include <map>

namespace rovan
{
namespace
{

using Object = vxRovanMachDef::Object;

misc::vxstring GetTrailingDigits(const misc::vxstring& name)
{
    // "workpiece12" gives "12", a name without digits at its end gives an empty text. If there are
    // only digits, npos + 1 wraps to 0 and the whole name is taken.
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

class StockMaker
{
public:
    StockMaker(vxRovanMachDef& definition, MeshLoader& meshes) : m_definition(definition), m_meshes(meshes) {}

    void CompleteTree(const misc::vxstring& treeName)
    {
        m_definition.ForEachObject(
            [&](const Object& workpiece) { Complete(workpiece, treeName); }, mkdObjectType::WorkPiece, treeName);
    }

private:
    void Complete(const Object& workpiece, const misc::vxstring& treeName)
    {
        // The lookups form a chain: the stock is found by the workpiece's name, the initial stock
        // by the stock's name. So the stock must exist before the second lookup.
        Object stock = m_definition.GetStock(workpiece->GetName(), treeName);
        if (!stock)
            stock = AddStock(workpiece, treeName);
        if (!m_definition.GetInitialStock(stock->GetName(), treeName))
            AddInitialStock(dynamic_cast<const mkdPolygonalGeometry&>(*stock), workpiece, treeName);
    }

    /// No other object has the name, in whatever tree: parts of several magazines may be mounted together.
    /// @param source whose number the name takes over
    misc::vxstring MakeName(const misc::vxstring& prefix, const misc::vxstring& source)
    {
        const misc::vxstring first = prefix + GetTrailingDigits(source);
        misc::vxstring name = first;
        // For "workpiece2" the first choice is "stock2", then "stock2-1", "stock2-2" and so on.
        // The counter is held by reference and kept for each first choice, so the next search goes
        // on behind the last number instead of trying the taken ones again.
        for (unsigned& count = m_lastCounts[first]; m_definition.ContainsObject(name);)
            name = first + u"-" + misc::ToString(++count);
        return name;
    }

    Object AddStock(const Object& workpiece, const misc::vxstring& treeName)
    {
        const misc::vxstring name = MakeName(u"stock", workpiece->GetName());
        // The file is sought under the final name, so a stock called "stock2-1" looks for
        // "stock2-1.stl". The stock keeps this file name even when there is no such file and its
        // mesh is empty.
        const misc::vxstring fileName = name + u".stl";
        const std::optional<misc::vxstring> path = m_meshes.FindBesideMachine(fileName);
        const auto stock = misc::MakeAutoPointer<mkdStockGeometry>(
            name, path ? m_meshes.Add(*path).mesh : m_meshes.MakeEmptyMesh(), fileName, workpiece->GetUnits());
        stock->SetAppearance(MakeAppearance(0));
        AddBeside(workpiece, stock, treeName);
        return stock;
    }

    void AddInitialStock(const mkdPolygonalGeometry& stock, const Object& workpiece, const misc::vxstring& treeName)
    {
        const auto initialStock =
            misc::MakeAutoPointer<mkdInitialStock>(MakeName(u"initialstock", stock.GetName()),
                                                   stock.GetMesh() ? stock.GetMesh() : m_meshes.MakeEmptyMesh(),
                                                   stock.GetGeometryFileName(),
                                                   stock.GetUnits());
        // Largely see-through, while the stock made above is opaque.
        initialStock->SetAppearance(MakeAppearance(0.8F));
        AddBeside(workpiece, initialStock, treeName);
    }

    void AddBeside(const Object& workpiece, const Object& stock, const misc::vxstring& treeName)
    {
        stock->SetTransform(workpiece->GetTransform());
        const auto position = m_definition.GetObjectNode(workpiece->GetName(), treeName);
        // The new object becomes a sibling of the workpiece and not its child, so the copied
        // transform puts it in the same place. The workpiece must have a parent.
        m_definition.AddObject(stock, position->GetParent()->GetValue(), treeName);
    }

    vxRovanMachDef& m_definition;
    MeshLoader& m_meshes;
    std::map<misc::vxstring, unsigned> m_lastCounts; ///< by which taken names were told apart
};

} // namespace

void AddMissingStocks(vxRovanMachDef& definition, MeshLoader& meshes)
{
    StockMaker maker(definition, meshes);
    // This tree goes first and so has the first choice of names; a magazine with an equally
    // numbered workpiece gets names with a count.
    maker.CompleteTree({});
    for (const misc::vxstring& magazine : definition.GetMagazineNames())
        maker.CompleteTree(magazine);
}

} // namespace rovan
