#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <tests/support/Files.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxstring;
using rovan::mkdObjectType;

/// Whether the axis takes along anything that can be seen.
bool MovesParts(rovan::vxMachineKinematicsProcessor& processor, const vxstring& axis)
{
    std::map<vxstring, rovan::mkdKinematicObject::Matrix> before;
    for (const auto& [name, entry] : processor.GetObjectMap())
        if (dynamic_cast<const rovan::mkdPolygonalGeometry*>(entry.position->GetValue().Get()) != nullptr)
            before[name] = processor.GetObjectTransform(name);
    processor.UpdateAxesValues(std::array{axis}, std::array{5.0F}, true);
    return std::ranges::any_of(before, [&](const auto& part)
                               { return processor.GetObjectTransform(part.first) != part.second; });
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
    }
    EXPECT_GE(machines, 5);
}

} // namespace
