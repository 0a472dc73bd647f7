#include <misc/messages/BuiltInTexts.h>

#include <misc/messages/MessageTexts.h>
#include <misc/messages/TakeLine.h>

namespace misc
{
namespace
{

MessageTexts ReadBuiltInTexts()
{
    MessageTexts texts;
    for (const BuiltInTextFile& file : GetBuiltInTextFiles())
    {
        MessageTextReader reader(texts, file.name, MessageTextReader::Menus::None);
        std::u16string_view rest = file.content;
        while (!rest.empty())
            reader.ReadLine(TakeLine(rest));
    }
    return texts;
}

} // namespace

const vxstring* FindBuiltInText(const vxstring& section, std::uint32_t number)
{
    static const MessageTexts texts = ReadBuiltInTexts();
    return FindText(texts, section, number);
}

} // namespace misc
