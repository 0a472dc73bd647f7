#include <misc/messages/BuiltInTexts.h>

#include <misc/messages/MessageTexts.h>

#include <platform/lasting.h>
#include <platform/text.h>

#include <algorithm>

namespace misc
{
namespace
{

struct BuiltInTexts
{
    MessageTexts texts;

    BuiltInTexts()
    {
        for (const BuiltInTextFile& file : GetBuiltInTextFiles())
        {
            MessageTextReader reader(texts, file.name, MessageTextReader::Menus::None);
            std::u16string_view rest = file.content;
            while (!rest.empty())
                reader.ReadLine(platform::TakeLine(rest));
        }
    }
};

} // namespace

const vxstring* FindBuiltInText(const vxstring& section, std::uint32_t number)
{
    const MessageTexts& texts = platform::GetLasting<BuiltInTexts>().texts;
    const auto found = std::ranges::find_if(
        texts, [&](const auto& each) { return platform::EqualsIgnoringCase(each.first, section); });
    return found != texts.end() ? FindText(texts, found->first, number) : nullptr;
}

} // namespace misc
