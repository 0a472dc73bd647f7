#pragma once

#include <misc/files/vxCodecvt.h>

/// One byte for each character up to 255.
class ROVAN_API vxASCIICodecvt final : public vxCodecvt
{
public:
    enum class Content
    {
        Text, ///< Ctrl-Z ends it when it is read
        Bytes ///< nothing has a meaning, line ends neither
    };

    constexpr explicit vxASCIICodecvt(Content content = Content::Text) noexcept : m_content(content) {}

    [[nodiscard]] std::string_view GetByteOrderMark() const noexcept override { return {}; }
    Progress Decode(std::string_view bytes, bool isLast, std::u16string& text) const override;
    bool Encode(std::u16string_view text, std::string& bytes) const override;

private:
    Content m_content;
};
