#include <misc/pack/ExtractorParameters.h>

#include <cstring>

namespace pack
{
namespace
{

constexpr std::string_view Mark = "0MRP";

/// In the order in which they are stored.
constexpr std::u16string ExtractorParameters::* Texts[] = {&ExtractorParameters::folder,
                                                           &ExtractorParameters::caption,
                                                           &ExtractorParameters::folderLabel,
                                                           &ExtractorParameters::progressLabel,
                                                           &ExtractorParameters::failureCaption,
                                                           &ExtractorParameters::acceptLabel,
                                                           &ExtractorParameters::refuseLabel,
                                                           &ExtractorParameters::writtenPath,
                                                           &ExtractorParameters::program,
                                                           &ExtractorParameters::commandLine};

void Append(std::string& bytes, std::uint32_t value)
{
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

/// False when there are fewer bytes.
bool Take(std::string_view& bytes, void* target, std::size_t count)
{
    if (bytes.size() < count)
        return false;
    std::memcpy(target, bytes.data(), count);
    bytes.remove_prefix(count);
    return true;
}

bool Take(std::string_view& bytes, std::u16string& text)
{
    std::uint32_t length = 0;
    if (!Take(bytes, &length, sizeof length) || bytes.size() / sizeof(char16_t) < length)
        return false;
    text.resize(length);
    return Take(bytes, text.data(), length * sizeof(char16_t));
}

} // namespace

std::string FormatExtractorParameters(const ExtractorParameters& parameters)
{
    std::string bytes(Mark);
    Append(bytes, parameters.number);
    bytes += static_cast<char>(parameters.startsProgram);
    for (const auto text : Texts)
    {
        const std::u16string& value = parameters.*text;
        Append(bytes, static_cast<std::uint32_t>(value.size()));
        bytes.append(reinterpret_cast<const char*>(value.data()), value.size() * sizeof(char16_t));
    }
    return bytes;
}

std::optional<ExtractorParameters> ParseExtractorParameters(std::string_view bytes)
{
    if (!bytes.starts_with(Mark))
        return std::nullopt;
    bytes.remove_prefix(Mark.size());

    ExtractorParameters parameters;
    char flag = 0;
    if (!Take(bytes, &parameters.number, sizeof parameters.number) || !Take(bytes, &flag, sizeof flag))
        return std::nullopt;
    parameters.startsProgram = flag != 0;
    for (const auto text : Texts)
    {
        if (!Take(bytes, parameters.*text))
            return std::nullopt;
    }
    return bytes.empty() ? std::optional(parameters) : std::nullopt;
}

} // namespace pack
