#pragma once

#include <misc/core/vxstring.h>

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace pack
{

/// Writes a self-extracting program: it asks its user for a folder, puts the files there and starts one of them.
/// ExtractorParameters tells what the program does with the number, the flag and the texts, which have this order
/// there.
class vxGUISEExe
{
public:
    /// Where a file lies now, and its name in the package.
    using Files = std::vector<std::pair<misc::vxstring, misc::vxstring>>;

    /// How large the program is without its files.
    static constexpr std::size_t ImageSize = 3'154'944;

    explicit vxGUISEExe(misc::vxstring exePath) : m_exePath(std::move(exePath)) {}

    /// Of several files with one name the first is packed, and none that is called "parameters.bin".
    void AddFile(const misc::vxstring& path, const misc::vxstring& name) { m_files.emplace_back(path, name); }

    /// Writes the program, its package, or both. In between the program may be changed, but nothing can follow the
    /// package. What fails raises misc::vxException with code 0 and leaves half a program.
    /// @param writesImage creates or empties the file, which else must be there
    void CreateStub(bool writesImage, bool appendsPackage) const { CreateStub(m_exePath, writesImage, appendsPackage); }
    /// At another place, from where it goes to its own when it is whole.
    void CreateStub(const misc::vxstring& path, bool writesImage, bool appendsPackage) const;

    /// The bytes of "parameters.bin".
    [[nodiscard]] std::string SerializeParameters() const;

    void SetNumber(std::uint32_t number) noexcept { m_number = number; }
    void SetFlag(bool flag) noexcept { m_flag = flag; }
    void SetText1(const misc::vxstring& text) { m_texts[0] = text; }
    void SetText2(const misc::vxstring& text) { m_texts[1] = text; }
    void SetText3(const misc::vxstring& text) { m_texts[2] = text; }
    void SetText4(const misc::vxstring& text) { m_texts[3] = text; }
    void SetText5(const misc::vxstring& text) { m_texts[4] = text; }
    void SetText6(const misc::vxstring& text) { m_texts[5] = text; }
    void SetText7(const misc::vxstring& text) { m_texts[6] = text; }
    void SetText8(const misc::vxstring& text) { m_texts[7] = text; }
    void SetText9(const misc::vxstring& text) { m_texts[8] = text; }

    [[nodiscard]] const misc::vxstring& GetExePath() const noexcept { return m_exePath; }
    [[nodiscard]] const Files& GetFiles() const noexcept { return m_files; }
    [[nodiscard]] std::uint32_t GetNumber() const noexcept { return m_number; }
    [[nodiscard]] bool GetFlag() const noexcept { return m_flag; }
    [[nodiscard]] const misc::vxstring& GetText1() const noexcept { return m_texts[0]; }
    [[nodiscard]] const misc::vxstring& GetText2() const noexcept { return m_texts[1]; }
    [[nodiscard]] const misc::vxstring& GetText3() const noexcept { return m_texts[2]; }
    [[nodiscard]] const misc::vxstring& GetText4() const noexcept { return m_texts[3]; }
    [[nodiscard]] const misc::vxstring& GetText5() const noexcept { return m_texts[4]; }
    [[nodiscard]] const misc::vxstring& GetText6() const noexcept { return m_texts[5]; }
    [[nodiscard]] const misc::vxstring& GetText7() const noexcept { return m_texts[6]; }
    [[nodiscard]] const misc::vxstring& GetText8() const noexcept { return m_texts[7]; }
    [[nodiscard]] const misc::vxstring& GetText9() const noexcept { return m_texts[8]; }

private:
    misc::vxstring m_exePath;
    std::uint32_t m_number = 0;
    bool m_flag = false;
    std::array<misc::vxstring, 9> m_texts;
    Files m_files;
};

} // namespace pack
