#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace tests
{

/// @throws std::ios_base::failure when the file can't be read
[[nodiscard]] std::string ReadBytes(const std::filesystem::path& file);

/// Replaces what the file held.
/// @throws std::ios_base::failure when the file can't be written
void WriteBytes(const std::filesystem::path& file, std::string_view bytes);

/// A file of the repository's test data.
/// @param name relative to the folder `tests`, such as "misc/files/data/umlauts.ini"
[[nodiscard]] std::filesystem::path DataFile(std::string_view name);

} // namespace tests
