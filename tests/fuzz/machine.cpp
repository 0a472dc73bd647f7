#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/xml/xmlfile.h>

#include <cstdlib>
#include <optional>
#include <string>
#include <tinyxml.h>

namespace
{

/// A folder with a mesh, which all inputs use.
class Machine final : public vxIMachineStream
{
public:
    Machine() : vxIMachineStream(misc::MakeUniqueFileName(misc::GetTempFolder(false), {}, u"machine") + u"\\m.xml")
    {
        misc::CreateFolders(GetFolder(), false);
        misc::ReplaceTextFile(GetPath(), u"a file that is to be replaced", misc::AsciiEncoding);
        misc::ReplaceTextFile(GetFolder() + u"a.stl",
                              u"solid a\nfacet normal 0 0 1\nouter loop\nvertex 0 0 0\nvertex 1 0 0\nvertex 0 1 0\n"
                              u"endloop\nendfacet\nendsolid\n",
                              misc::AsciiEncoding);
    }
    ~Machine() override { misc::DeleteFolderTree(GetFolder()); }
    Machine(const Machine&) = delete;
    Machine& operator=(const Machine&) = delete;

    /// An input has no business with files elsewhere.
    bool FileExists(misc::vxstring path) override
    {
        return path.View().starts_with(GetFolder()) && vxIMachineStream::FileExists(path);
    }

    /// The document of what was read, saved. Nothing for a machine that is refused.
    std::optional<std::string> ReadAndSave(const TiXmlDocument& document)
    {
        misc::vxAutoPointer<rovan::vxRovanMachDef> machine;
        try
        {
            machine = rovan::vxV2XMLReader(*this).Read(document, {.listens = true});
        }
        catch (const misc::vxException&)
        {
            return std::nullopt;
        }
        rovan::vxV2XMLWriter(*this, *machine).Write();
        std::string saved(misc::GetFileLength(GetPath()), '\0');
        std::size_t size = saved.size();
        misc::vxStdInputStream(GetPath()).Read(saved.data(), size);
        return saved;
    }

private:
    misc::vxstring GetPath() { return GetFolder() + u"m.xml"; }
};

/// The last digit of a direction may change each time, and the sign of what is almost 0.
std::string WithoutDigits(std::string text)
{
    std::erase_if(text, [](char letter) { return letter == '-' || (letter >= '0' && letter <= '9'); });
    return text;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static Machine machine;
    misc::vxAutoPointer<TiXmlDocument> document;
    try
    {
        document = misc::ParseXml({reinterpret_cast<const char*>(data), size});
    }
    catch (const misc::vxException&)
    {
        return 0;
    }
    // What was saved can be read again, and then saves the same.
    const std::optional<std::string> saved = machine.ReadAndSave(*document);
    if (!saved)
        return 0;
    const std::optional<std::string> savedAgain = machine.ReadAndSave(*misc::ParseXml(*saved));
    if (!savedAgain || WithoutDigits(*savedAgain) != WithoutDigits(*saved))
        std::abort();
    return 0;
}
