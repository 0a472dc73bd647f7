/*
 * Reads and writes whole files in binary mode, and finds test data under a folder set at build
 * time.
 */
#include <tests/support/Files.h>

#include <fstream>

namespace tests
{
namespace
{

template <class Stream>
Stream Open(const std::filesystem::path& file)
{
    Stream stream(file, std::ios::binary);
    if (!stream)
        throw std::ios_base::failure("can't open " + file.string());
    // Only now, so that a failed opening gets the message with the file's name. From here on, a
    // short read or a failed write throws.
    stream.exceptions(std::ios::badbit | std::ios::failbit);
    return stream;
}
} // namespace

std::string ReadBytes(const std::filesystem::path& file)
{
    auto stream = Open<std::ifstream>(file);
    std::string bytes(std::filesystem::file_size(file), '\0');
    stream.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    return bytes;
}

void WriteBytes(const std::filesystem::path& file, std::string_view bytes)
{
    auto stream = Open<std::ofstream>(file);
    stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closed explicitly, because the destructor would swallow a failure to flush the last bytes.
    stream.close();
}

std::filesystem::path DataFile(std::string_view name)
{
    return std::filesystem::path(ROVAN_TESTS_FOLDER) / name;
}
} // namespace tests
