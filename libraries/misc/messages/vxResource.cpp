#include <misc/messages/vxResource.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxmiscException.h>
#include <misc/files/vxIFStream.h>
#include <misc/messages/MessageTexts.h>

#include <platform/lasting.h>

#include <optional>

namespace misc
{
namespace
{

constexpr std::size_t LongestLine = 2047;

struct State
{
    unsigned int version = 0;
    std::optional<vxstring> fileName;
    bool hasTexts = false; ///< also when the file turned out to hold none, or broke off
    MessageTexts texts;
};

State& GetState()
{
    return platform::GetLasting<State>();
}

/// The stream gives a character for each byte of a narrow file, but translators write theirs in UTF-8.
vxstring DecodeBytes(const vxstring& line)
{
    return std::string(line.begin(), line.end());
}

vxIFStream OpenResourceFile(const vxstring& name)
{
    try
    {
        return vxIFStream(name, std::ios_base::in);
    }
    catch (const vxmiscException&)
    {
        throw; // the file is there, in an encoding that can't be read
    }
    catch (const vxException&)
    {
        throw vxException(0, u"The requested resource file (" + name + u") doesn't exist!");
    }
}

} // namespace

void vxResource::SetResourceFile(const vxstring& name)
{
    Clear();
    GetState().fileName = name;
    InitRes();
}

vxstring vxResource::GetResourceFileName()
{
    return GetState().fileName.value_or(vxstring());
}

void vxResource::SetVersion(const unsigned int& version)
{
    if (version > 1)
        throw vxException(0, u"Can't set version # higher than the known one.");
    GetState().version = version;
}

void vxResource::InitRes()
{
    State& state = GetState();
    if (!state.fileName)
        throw vxException(0, u"The resource file was not setup.");
    vxIFStream file = OpenResourceFile(*state.fileName);

    using Menus = MessageTextReader::Menus;
    state.texts.clear();
    state.hasTexts = true;
    MessageTextReader reader(state.texts, *state.fileName, state.version == 1 ? Menus::Skipped : Menus::None);
    vxstring line;
    while (file.GetLine(line, LongestLine))
        reader.ReadLine(file.IsNarrow() ? DecodeBytes(line) : line);
}

const vxstring& vxResource::GetMsg(std::uint32_t number, const vxstring& section)
{
    if (!GetState().hasTexts)
        InitRes();
    const MessageTexts& texts = GetState().texts;
    if (const vxstring* const text = FindText(texts, section, number))
        return *text;
    if (!texts.contains(section))
        throw vxException(0, u"The requested section (" + section + u") doesn't exist!");
    throw vxException(0,
                      u"The requested message (No. " + ToString(number) +
                          u") doesn't exist in the specified section (" + section + u")!");
}

void vxResource::Clear()
{
    State& state = GetState();
    state.fileName.reset();
    state.texts.clear();
    state.hasTexts = false;
}

} // namespace misc
