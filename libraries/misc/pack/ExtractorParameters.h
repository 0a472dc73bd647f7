#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace pack
{

/// What a self-extracting program is told by whoever has written it. It uses its own English text for an empty one.
struct ExtractorParameters
{
    /// Its entry in the package; all others are files to extract.
    static constexpr std::u16string_view EntryName = u"parameters.bin";

    /// The number of those that ask for no folder, and leave nothing behind when their program has ended.
    static constexpr std::uint32_t Presentation = 3;

    std::uint32_t number = 0;      ///< others than that one mean nothing to the program
    bool startsProgram = false;    ///< once all files are there
    std::u16string folder;         ///< offered first; that of the self-extracting program where it is empty
    std::u16string caption;        ///< of the window
    std::u16string folderLabel;    ///< before the folder that the user chooses
    std::u16string progressLabel;  ///< above the progress
    std::u16string failureCaption; ///< of the box that tells of an error
    std::u16string acceptLabel;    ///< of the two buttons
    std::u16string refuseLabel;
    std::u16string writtenPath; ///< where the self-extracting program was written; it may lie elsewhere by now
    std::u16string program;     ///< the entry to start
    std::u16string commandLine; ///< its arguments, between blanks; those with blanks in double quotes

    bool operator==(const ExtractorParameters&) const = default;
};

[[nodiscard]] std::string FormatExtractorParameters(const ExtractorParameters& parameters);

/// Nothing when these aren't parameters, or damaged ones.
[[nodiscard]] std::optional<ExtractorParameters> ParseExtractorParameters(std::string_view bytes);

} // namespace pack
