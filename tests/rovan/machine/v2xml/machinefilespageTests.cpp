/*
 * Checks the page about machine files against the program. Examples are cut out of the page,
 * written to a temporary folder with a small mesh for each file they name, and then read and moved
 * as a machine. In the other direction, the words in the sample machines, and in what the writer
 * makes of them, are looked up in the page, so a new element or attribute there needs an
 * explanation.
 */
#include <rovan/host/vxRovanKinematicProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>

#include <misc/xml/xmlfile.h>

#include <gmock/gmock.h>

#include <set>
#include <tinyxml.h>

/// docs/machine-files.md is what people write their machines by.
namespace
{

using namespace tests;
using rovan::vxRovanMachDef;
using testing::IsEmpty;

std::string ReadPage()
{
    return ReadBytes(DataFile("../docs/machine-files.md"));
}

/// The first example that follows the title, with a mesh in each file that it names.
std::string ReadExample(const std::string& title, const MachineFolder& folder)
{
    const std::string page = ReadPage();
    const std::string mark = "```xml\n";
    // Matches a heading of any depth, since its hashes end in one followed by a space, while the
    // newline keeps longer titles out. The example starts right behind the opening fence.
    const std::size_t start = page.find(mark, page.find("# " + title + '\n')) + mark.size();
    const std::string example = page.substr(start, page.find("```", start) - start);
    const std::string attribute = "geo=\"";
    for (std::size_t place = example.find(attribute); place != std::string::npos;
         place = example.find(attribute, place))
    {
        // Moves to the file name behind the quote, so the next search can't find the same
        // attribute again.
        place += attribute.size();
        folder.WriteTriangle(example.substr(place, example.find('"', place) - place), 1);
    }
    return example;
}

void CollectWords(const TiXmlElement& element, std::set<std::string>& words)
{
    // Names are collected and values left out; the set keeps each word once, however often it
    // occurs.
    words.insert(element.ValueStr());
    for (const TiXmlAttribute* each = element.FirstAttribute(); each != nullptr; each = each->Next())
        words.insert(each->Name());
    for (const TiXmlElement* child = element.FirstChildElement(); child != nullptr; child = child->NextSiblingElement())
        CollectWords(*child, words);
}

TEST(PageOfMachineFiles, HasAnExampleThatMoves)
{
    const MachineFolder folder;
    WriteBytes(folder.GetSystemPath("machine.xml"), ReadExample("The file of a machine", folder));
    vxIMachineStream stream(folder.GetPath());
    rovan::vxV2XMLReader reader(stream);
    const auto definition = reader.Read();
    EXPECT_THAT(reader.GetObjectsWithoutMesh(), IsEmpty());
    EXPECT_THAT(reader.GetAxesOutsideLimits(), IsEmpty());
    EXPECT_EQ(definition->GetCollisionGroups().size(), 2);
    const auto tool = vxRovanMachDef::GetObject<rovan::mkdHeldTool>(u"tool", definition->GetNameMap());
    EXPECT_NEAR(tool->GetMesh()->GetBoundingBox().min.z, 0, 1e-6);

    vxRovanKinematicProcessor machine(definition);
    const auto getTip = [&] { return machine.GetRelativeObjectTransform(u"tool", u"workpiece").GetTranslation(); };
    EXPECT_EQ(getTip(), (cadcam::vxTPoint3d<float>{0, 0, 300}));
    // Z goes down by 100 from the 300 above and X goes to 50, which gives (50, 0, 200).
    machine.ApplyAxisValues({{u"X", 50}, {u"Z", -100}});
    EXPECT_EQ(getTip(), (cadcam::vxTPoint3d<float>{50, 0, 200}));
}

TEST(PageOfMachineFiles, HasJawsThatMove)
{
    const MachineFolder folder;
    folder.Write(ReadExample("Jaws that close", folder));
    vxRovanKinematicProcessor machine(folder.Read());
    machine.ApplyAxisValues({{u"K1", -10}});
    EXPECT_EQ(machine.GetRelativeObjectTransform(u"jaw1", u"main_chuck").GetTranslation(),
              (cadcam::vxTPoint3d<float>{-10, 0, 0}));
}

TEST(PageOfMachineFiles, ExplainsAllThatIsSaved)
{
    std::set<std::string> words;
    for (const auto& folder : std::filesystem::directory_iterator(DataFile("../samples/machines")))
    {
        if (!folder.is_directory())
            continue;
        const std::string path = (folder.path() / folder.path().filename()).string() + ".xml";
        vxIMachineStream source(path);
        const auto machine = rovan::vxV2XMLReader(source).Read({.loadMeshes = false});
        const MachineFolder target;
        vxIMachineStream stream(target.GetPath());
        rovan::vxV2XMLWriter(stream, *machine).Write();
        // Both files count, as the sample may have words that the writer leaves out, and the
        // writer may add others.
        for (const std::string& file : {path, target.GetSystemPath("machine.xml").string()})
            CollectWords(*misc::ReadXmlFile(file)->RootElement(), words);
    }
    // With an empty sample folder, the loop below would check nothing and the test would pass.
    EXPECT_GT(words.size(), 50);

    const std::string page = ReadPage();
    // The backticks have to enclose the whole word, so an explained longer word doesn't count for
    // a shorter one.
    const auto isExplained = [&page](const std::string& word)
    { return page.find('`' + word + '`') != std::string::npos; };
    for (const std::string& word : words)
    {
        const std::string red = word.substr(0, word.size() - 1) + 'r'; // stands for green and blue, too
        EXPECT_TRUE(isExplained(word) || isExplained(red)) << word;
    }
}

} // namespace
