/*
 * Maps a System V memory segment into this process and has the X server attach it, too; the
 * destructor undoes both.
 */
#include <platform/SharedPixels.h>

#include <sys/ipc.h>
#include <sys/shm.h>
#include <xcb/shm.h>

namespace platform
{

std::unique_ptr<SharedPixels> SharedPixels::Make(const ScreenConnection& connection, std::size_t count)
{
    const xcb_query_extension_reply_t* const extension = xcb_get_extension_data(connection.Get(), &xcb_shm_id);
    if (extension == nullptr || extension->present == 0)
        return nullptr;
    constexpr int OnlyThisUser = 0600;
    const int identifier = shmget(IPC_PRIVATE, count * sizeof(std::uint32_t), IPC_CREAT | OnlyThisUser);
    if (identifier < 0)
        return nullptr;
    void* const memory = shmat(identifier, nullptr, 0);
    std::unique_ptr<SharedPixels> pixels;
    // shmat reports failure as -1, not as null.
    if (memory != reinterpret_cast<void*>(-1))
    {
        pixels.reset(new SharedPixels(connection, {static_cast<std::uint32_t*>(memory), count}));
        // The final 1 lets the server read the pixels, but not write them.
        const auto request =
            xcb_shm_attach_checked(connection.Get(), pixels->m_segment, static_cast<std::uint32_t>(identifier), 1);
        // Waits for the server's answer, so that it has attached the segment or refused it before
        // the removal below. After a refusal the destructor unmaps the memory.
        if (const Owned<xcb_generic_error_t> error{xcb_request_check(connection.Get(), request)})
            pixels.reset();
    }
    shmctl(identifier, IPC_RMID, nullptr); // it goes once nobody sees it any more, however we end
    return pixels;
}

SharedPixels::~SharedPixels()
{
    xcb_shm_detach(m_connection.Get(), m_segment);
    shmdt(m_pixels.data());
}

} // namespace platform
