/*
 * Makes the message of an error from codes and literal text, with the application's messages as
 * the source. Texts are looked up when an exception is built or gets new bits, and the finished
 * message is stored beside the bits.
 */
#include <rovan/errors/vxRovanException.h>

#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/BuiltInTexts.h>

namespace exceptions
{
namespace
{

misc::vxstring GetText(std::uint32_t code, const misc::vxstring& otherwise)
{
    // Code 0 marks literal text, for which the application's messages aren't even asked for.
    if (code == 0)
        return otherwise;
    const misc::vxstring text = rovan::GetErrorText(*rovan::Messages::GetInstance(), code);
    return text.empty() ? otherwise : text;
}

misc::vxstring Join(const vxRovanException::MessageBits& bits)
{
    misc::vxstring message;
    for (const auto& [code, text] : bits)
        message += GetText(code, text);
    return message;
}

} // namespace

vxRovanException::vxRovanException(std::uint32_t errorCode, const misc::vxstring& message,
                                   const misc::vxException* previous)
    : vxRaisable(errorCode, GetText(errorCode, message), previous)
{
}

vxRovanException::vxRovanException(std::uint32_t errorCode, const MessageBits& bits, const misc::vxException* previous)
    : vxRaisable(errorCode, Join(bits), previous), m_bits(bits)
{
}

void vxRovanException::SetMessageBits(const MessageBits& bits)
{
    // Joining comes first: if it throws, both the message and the bits stay as they were.
    SetMessage(Join(bits));
    m_bits = bits;
}

misc::vxException::HistoryEntry vxRovanException::MakeBit(std::uint32_t code)
{
    // The English text is only a fallback, since Join looks the code up again.
    const misc::vxstring* const text = misc::FindBuiltInText(rovan::ErrorMessages, code);
    return {code, text != nullptr ? *text : misc::vxstring()};
}

} // namespace exceptions
