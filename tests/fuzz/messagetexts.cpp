/*
 * Decodes arbitrary bytes to text and feeds it line by line to a message text reader, once for
 * each of two ways to treat menus.
 */
#include <misc/messages/MessageTexts.h>
#include <misc/core/vxException.h>

#include <platform/text.h>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    using Menus = misc::MessageTextReader::Menus;

    const std::u16string content = platform::DecodeText({reinterpret_cast<const char*>(data), size});
    for (const Menus menus : {Menus::None, Menus::Skipped})
    {
        misc::MessageTexts texts;
        misc::MessageTextReader reader(texts, u"texts", menus);
        std::u16string_view rest = content;
        while (!rest.empty())
        {
            // Inside the loop, so that a refused line does not end the reading and later lines
            // meet the state it left behind.
            try
            {
                // TakeLine has to shorten rest, or the loop would not end.
                reader.ReadLine(platform::TakeLine(rest));
            }
            catch (const misc::vxException&)
            {
            }
        }
    }
    return 0;
}
