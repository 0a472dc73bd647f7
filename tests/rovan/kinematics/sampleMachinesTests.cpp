#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <tests/support/Files.h>

#include <gmock/gmock.h>

#include <random>

namespace
{

using misc::vxstring;
using rovan::mkdObjectType;
using Matrix = rovan::mkdKinematicObject::Matrix;
using Places = std::map<vxstring, Matrix>;

Places GetPlaces(const rovan::vxMachineKinematicsProcessor& processor)
{
    Places places;
    for (const auto& [name, entry] : processor.GetObjectMap())
        places[name] = entry.position->GetValue()->GetTransform();
    return places;
}

/// Whether the axis takes along anything that can be seen.
bool MovesParts(rovan::vxMachineKinematicsProcessor& processor, const vxstring& axis)
{
    const Places before = GetPlaces(processor);
    processor.UpdateAxesValues(std::array{axis}, std::array{5.0F}, true);
    const auto isMovedPart = [&](const auto& entry)
    {
        const auto* const object = entry.second.position->GetValue().Get();
        return dynamic_cast<const rovan::mkdPolygonalGeometry*>(object) != nullptr &&
               object->GetTransform() != before.at(entry.first);
    };
    return std::ranges::any_of(processor.GetObjectMap(), isMovedPart);
}

/// Knows where everything stands from what it is told alone.
class Observer final : public rovan::vxMachineKinematicsProcessorPlugin
{
public:
    explicit Observer(Places start) : places(std::move(start)) {}

    Places places;

private:
    void OnTransformChanged(rovan::mkdKinematicObject* object, const Matrix& before, const Matrix& now) override
    {
        EXPECT_EQ(std::exchange(places.at(object->GetName()), now), before);
    }
    void OnObjectAdded(rovan::mkdKinematicObject*, rovan::mkdKinematicObject*) override {}
    void OnObjectRemoved(rovan::mkdKinematicObject*) override {}
};

/// Moves some axes at a time, and some of them to where they are.
void ExpectAllMovesToBeTold(rovan::vxMachineKinematicsProcessor& processor)
{
    const auto observer = misc::MakeAutoPointer<Observer>(GetPlaces(processor));
    processor.AddPlugin(observer);
    std::mt19937 random(1);
    for (int step = 0; step < 200; ++step)
    {
        std::vector<vxstring> axes;
        std::vector<float> values;
        for (const auto& [name, entry] : processor.GetObjectMap())
            if (rovan::vxRovanMachDefHelper::AxisKinds.Contains(entry.type) && random() % 2 == 0)
            {
                axes.push_back(name);
                values.push_back(static_cast<float>(random() % 3) * 30);
            }
        processor.UpdateAxesValues(axes, values, true);
        ASSERT_EQ(observer->places, GetPlaces(processor));
    }
}

TEST(SampleMachines, AreCompleteAndMove)
{
    int machines = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(tests::DataFile("../samples/machines")))
    {
        if (entry.path().extension() != ".xml")
            continue;
        SCOPED_TRACE(entry.path().filename());
        ++machines;
        vxIMachineStream stream(misc::vxFileName(entry.path().string(), false).GetFullPath());
        rovan::vxV2XMLReader reader(stream);
        const auto machine = reader.Read();
        EXPECT_THAT(reader.GetObjectsWithoutMesh(), testing::IsEmpty());
        EXPECT_THAT(reader.GetAxesOutsideLimits(), testing::IsEmpty());

        rovan::vxMachineKinematicsProcessor processor(machine, nullptr);
        bool hasTool = false;
        for (const auto& [name, object] : processor.GetObjectMap())
        {
            hasTool = hasTool || object.type == mkdObjectType::HeldTool;
            if (object.type == mkdObjectType::TranslationalAxis || object.type == mkdObjectType::RotationalAxis)
            {
                EXPECT_TRUE(MovesParts(processor, name)) << name.ToAscii();
            }
        }
        EXPECT_TRUE(hasTool);
        ExpectAllMovesToBeTold(processor);
    }
    EXPECT_GE(machines, 5);
}

} // namespace
