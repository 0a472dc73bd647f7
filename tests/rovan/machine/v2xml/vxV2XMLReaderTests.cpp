#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::vxRovanMachDef;
using testing::ElementsAre;

std::vector<vxstring> Describe(const vxRovanMachDef& machine)
{
    std::vector<vxstring> names;
    for (const auto& [object, parent] : machine.GetMainTreeTopDown())
        names.push_back((parent ? parent->GetName() + u"/" : vxstring()) + object->GetName());
    return names;
}

template <class Kind>
misc::vxAutoPointer<Kind> Get(const vxRovanMachDef& machine, const vxstring& name)
{
    return vxRovanMachDef::GetObject<Kind>(name, machine.GetNameMap());
}

TEST(V2XMLReader, ReadsAMachineThatMoves)
{
    const MachineFolder folder;
    folder.WriteTriangle("table.stl", 10);
    folder.Write(R"(
        <axis id="X" type="translation" x="1" y="0" z="0" minvalue="-100" maxvalue="200" initial_value="20">
            <transform id="offset" initialvalue="1,0,0,0, 0,1,0,5, 0,0,1,0, 0,0,0,1">
                <geometry name="table" geo="Table.STL" clrr="1" clrg="0.5" clrb="0" alpha="0.25" objtype="geometry"/>
            </transform>
        </axis>)");
    const auto machine = folder.Read({.listens = true});

    EXPECT_THAT(Describe(*machine), ElementsAre(u"X", u"X/offset", u"offset/table"));
    const auto axis = Get<rovan::mkdAxis>(*machine, u"X");
    EXPECT_EQ(axis->GetValue(), 20);
    const auto offset = Get<rovan::mkdCoordinateTransform>(*machine, u"offset");
    offset->SetCurrentMatrix(offset->GetInitialMatrix());
    axis->SetValue(30);

    const auto table = Get<rovan::mkdPolygonalGeometry>(*machine, u"table");
    EXPECT_EQ(table->GetTransform().GetTranslation(), (cadcam::vxTPoint3d<float>{30, 5, 0}));
    EXPECT_EQ(table->GetMesh()->GetNumberOfTriangles(), 1);
    EXPECT_EQ(table->GetMesh()->GetBoundingBox().max, (cadcam::vxTPoint3d<float>{10, 10, 0}));
    EXPECT_EQ(table->GetAppearance().GetColor(), misc::vxColor(1, 0.5F, 0));
    EXPECT_EQ(table->GetAppearance().GetTransparency(), 0.25F);
}

} // namespace
