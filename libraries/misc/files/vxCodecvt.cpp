/*
 * Picks the codec for an encoding number from two static constant objects, so the pointer stays
 * valid and nobody frees it.
 */
#include <misc/files/vxCodecvt.h>

#include <misc/files/vxASCIICodecvt.h>
#include <misc/files/vxUTF16LECodecvt.h>

const vxCodecvt* vxCodecvt::Find(int encoding) noexcept
{
    static constexpr vxASCIICodecvt ascii;
    static constexpr vxUTF16LECodecvt utf16;
    switch (encoding)
    {
    case misc::AsciiEncoding:
        return &ascii;
    case misc::Utf16Encoding:
        return &utf16;
    default:
        return nullptr;
    }
}
