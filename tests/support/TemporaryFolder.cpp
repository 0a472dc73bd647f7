/*
 * Creates a uniquely named folder under the system's temporary one and removes it again.
 */
#include <tests/support/TemporaryFolder.h>

#include <cerrno>
#include <string>
#include <system_error>

#include <stdlib.h>

namespace tests
{

TemporaryFolder::TemporaryFolder()
{
    // mkdtemp replaces the X's in place, so the string must be writable.
    std::string name = (std::filesystem::temp_directory_path() / "rovan-test-XXXXXX").string();
    if (!mkdtemp(name.data()))
        throw std::system_error(errno, std::generic_category(), name);
    m_path = name;
}

TemporaryFolder::~TemporaryFolder()
{
    // Keeps remove_all from throwing out of the destructor.
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
}
} // namespace tests
