#include <misc/files/vxBufferedBinaryIFStream.h>

#include <misc/core/vxmiscException.h>

#include <platform/file.h>

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <string_view>
#include <system_error>
#include <thread>
#include <utility>
#include <vector>

namespace misc
{
namespace
{

void CheckSizes(std::uint64_t bufferSize, std::uint64_t pageSize)
{
    if (pageSize > bufferSize)
        throw vxException(0, u"Error! Buffer page size cannot be larger than the overall buffer size");
    if (bufferSize == 0)
        throw vxException(0, u"Error! Buffer size cannot be zero");
    if (pageSize == 0)
        throw vxException(0, u"Error! Buffer page size cannot be zero");
}

platform::File Open(const vxstring& fileName)
{
    try
    {
        return platform::File(fileName, platform::File::Access::Read);
    }
    catch (const std::system_error&)
    {
        throw vxException(0, u"Error! File does not exist or is inaccessible");
    }
}

std::uint64_t CountPages(std::uint64_t size, std::uint64_t pageSize) noexcept
{
    return size / pageSize + (size % pageSize != 0 ? 1 : 0);
}

} // namespace

/// A ring of pages between the two threads. Page n of the file lies at n modulo the number of slots. The reading
/// thread writes only to slots whose page the caller has given back, and the caller reads only pages that have
/// arrived; so the bytes themselves need no lock.
class vxBufferedBinaryIFStream::Data
{
public:
    Data(platform::File file, std::uint64_t bufferSize, std::uint64_t pageSize)
        : m_file(std::move(file)),
          m_fileSize(m_file.GetSize()),
          m_pageSize(pageSize),
          m_pages(CountPages(m_fileSize, pageSize)),
          m_slots(std::min(m_pages, CountPages(bufferSize, pageSize))),
          m_ring(m_slots * pageSize),
          m_thread([this] { ReadAhead(); })
    {
    }

    ~Data()
    {
        {
            const std::lock_guard lock(m_mutex);
            m_isStopped = true;
        }
        m_changed.notify_all();
        m_thread.join();
    }

    std::size_t Read(char* destination, std::size_t count)
    {
        std::size_t done = 0;
        while (done < count && (!m_page.empty() || m_givenBack < m_pages))
        {
            if (m_page.empty())
                m_page = WaitForPage();
            const std::size_t chunk = m_page.copy(destination + done, count - done);
            done += chunk;
            m_page.remove_prefix(chunk);
            if (m_page.empty())
                GiveBackPage();
        }
        return done;
    }

private:
    [[nodiscard]] char* GetSlot(std::uint64_t page) noexcept { return m_ring.data() + page % m_slots * m_pageSize; }

    [[nodiscard]] std::uint64_t GetSizeOf(std::uint64_t page) const noexcept
    {
        return std::min(m_pageSize, m_fileSize - page * m_pageSize);
    }

    std::string_view WaitForPage()
    {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [this] { return m_arrived > m_givenBack || m_hasFailed; });
        if (m_arrived == m_givenBack)
            throw vxmiscException(codes::UnexpectedEndOfInput);
        return {GetSlot(m_givenBack), GetSizeOf(m_givenBack)};
    }

    void GiveBackPage()
    {
        {
            const std::lock_guard lock(m_mutex);
            ++m_givenBack;
        }
        m_changed.notify_all();
    }

    bool WaitForSlot()
    {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [this] { return m_arrived - m_givenBack < m_slots || m_isStopped; });
        return !m_isStopped;
    }

    void ReadAhead()
    {
        bool isWhole = true;
        try
        {
            for (std::uint64_t page = 0; page < m_pages && isWhole && WaitForSlot(); ++page)
            {
                isWhole = m_file.Read(GetSlot(page), GetSizeOf(page)) == GetSizeOf(page);
                Report(isWhole);
            }
        }
        catch (const std::system_error&) // the caller hears of it in Read
        {
            Report(false);
        }
    }

    void Report(bool hasPage)
    {
        {
            const std::lock_guard lock(m_mutex);
            m_arrived += hasPage ? 1 : 0;
            m_hasFailed = !hasPage;
        }
        m_changed.notify_all();
    }

    platform::File m_file;
    const std::uint64_t m_fileSize; ///< when it was opened
    const std::uint64_t m_pageSize;
    const std::uint64_t m_pages; ///< of the whole file
    const std::uint64_t m_slots;
    std::vector<char> m_ring;
    std::string_view m_page; ///< what is left of the caller's page

    std::mutex m_mutex; ///< guards the members from here on
    std::condition_variable m_changed;
    std::uint64_t m_arrived = 0;   ///< pages
    std::uint64_t m_givenBack = 0; ///< pages; only the caller changes it
    bool m_hasFailed = false;
    bool m_isStopped = false;

    std::thread m_thread; ///< the last member, for it uses the others
};

vxBufferedBinaryIFStream::vxBufferedBinaryIFStream(const vxstring& fileName, std::uint64_t bufferSize,
                                                   std::uint64_t pageSize)
{
    CheckSizes(bufferSize, pageSize);
    m_data = std::make_unique<Data>(Open(fileName), bufferSize, pageSize);
}

vxBufferedBinaryIFStream::~vxBufferedBinaryIFStream() = default;

std::size_t vxBufferedBinaryIFStream::Read(void* destination, std::size_t count)
{
    return m_data->Read(static_cast<char*>(destination), count);
}

} // namespace misc
