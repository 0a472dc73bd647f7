#include <cadcam/streams/toolrecords.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/toolkindrecords.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <platform/lasting.h>

#include <array>
#include <map>

namespace cadcam
{
namespace
{

using ToolPointer = misc::vxAutoPointer<vxTool>;

/// Files tell centre drills from other ones, but not the ends of a wire.
std::int32_t GetFileNumber(const vxTool& tool)
{
    return VisitTool(
        tool,
        [](const vxCtrDrill&) { return 1; },
        [](const vxWireTool&) { return static_cast<std::int32_t>(vxToolTypes::FlatWire); },
        [](const vxTool& other) { return static_cast<std::int32_t>(vxToolTypes(other).GetType()); });
}

/// A tool of each kind as it is before anybody has given its dimensions, by the number that files have for it.
class UsualTools
{
public:
    UsualTools() { Add(ToolKinds()); }

    /// @throws vxcadcamException UnknownToolType
    [[nodiscard]] const vxTool& Get(std::int32_t fileNumber) const
    {
        const auto found = m_tools.find(fileNumber);
        if (found == m_tools.end())
            throw vxcadcamException(codes::UnknownToolType);
        return *found->second;
    }

private:
    template <class... Kinds>
    void Add(visiting::KindList<Kinds...>)
    {
        (Add(MakeUsual<Kinds>()), ...);
    }
    void Add(const ToolPointer& tool) { m_tools.emplace(GetFileNumber(*tool), tool); }

    template <class Kind>
    static ToolPointer MakeUsual()
    {
        if constexpr (std::is_default_constructible_v<Kind>)
            return misc::MakeAutoPointer<Kind>();
        else
            return misc::MakeAutoPointer<Kind>(measures::vxUnitsFactory::Metric);
    }

    std::map<std::int32_t, ToolPointer> m_tools;
};

constexpr std::int32_t NoTool = 9999;

/// Files of versions up to 697, and of 921, number the kinds otherwise.
std::int32_t TranslateOldNumber(std::int32_t number)
{
    static constexpr std::array<std::int32_t, 39> NewNumbers = {7,  19, 12, 8,  9,  1,  16, 3,  10, 13, 18, 15, 6,
                                                                14, 11, 2,  17, 5,  4,  40, 20, 21, 30, 41, 42, 43,
                                                                22, 23, 24, 25, 26, 27, 28, 29, 31, 46, 50, 51, 52};
    const auto index = static_cast<std::size_t>(number);
    return index < NewNumbers.size() ? NewNumbers[index] : 0;
}

/// @param tool what is written, or when reading a usual tool of that kind
ToolPointer ListTool(auto& archive, const vxTool& tool)
{
    return VisitTool(
        tool,
        [&](const vxTypedRevolvedTool& mill) { return ListMill(archive, mill); },
        [&](const vxTypedExtrudedTool& insert) { return ListInsert(archive, insert); },
        [&](const vxTool& other) { return ListOtherTool(archive, other); });
}

} // namespace

void Write(RecordWriter& writer, const ToolPointer& tool)
{
    if (!tool)
    {
        Write(writer, misc::MakeAutoPointer<vxGenericTool>());
        return;
    }
    writer(GetFileNumber(*tool));
    ListTool(writer, *tool);
}

void Read(RecordReader& reader, ToolPointer& tool)
{
    auto number = reader.Take<std::int32_t>();
    if (!reader.IsSinceButNot921(698))
    {
        if (number == NoTool)
        {
            tool = {};
            return;
        }
        number = TranslateOldNumber(number);
    }
    tool = ListTool(reader, platform::GetLasting<const UsualTools>().Get(number));
}

} // namespace cadcam
