#pragma once

#include <misc/files/vxCodecvt.h>

/// Two bytes for each unit, the lower one first; surrogates are units like others. Ctrl-Z can't be written.
class ROVAN_API vxUTF16LECodecvt final : public vxCodecvt
{
public:
    [[nodiscard]] std::string_view GetByteOrderMark() const noexcept override { return "\xFF\xFE"; }

    /// Drops each carriage return and takes the unit behind it as it is: CR LF is read as LF, CR CR LF as CR LF.
    Progress Decode(std::string_view bytes, bool isLast, std::u16string& text) const override;
    bool Encode(std::u16string_view text, std::string& bytes) const override;
};
