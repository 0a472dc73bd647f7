/*
 * Picks one EGL display for the process and makes contexts on it. Get runs Find under a lock on
 * first use; Find walks through the candidates of ListDisplays and keeps the first that passes
 * Prepare, which checks for drawing without surfaces, chooses a configuration and makes the shared
 * context. CreateContext then adds further contexts to that one's share group. Extension functions
 * are looked up at run time, and where they are absent the list just gets shorter.
 */
#include <platform/GlDisplay.h>

#include <platform/systemerror.h>

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <array>
#include <mutex>
#include <optional>
#include <string_view>
#include <vector>

namespace platform
{
namespace
{

// Compares whole words between spaces, as a plain search would also find a name that is only the
// beginning of a longer one. A null list, which EGL gives when a query fails, counts as empty.
bool HasExtension(const char* list, std::string_view name)
{
    if (list == nullptr)
        return false;
    std::string_view rest = list;
    while (!rest.empty())
    {
        const auto end = rest.find(' ');
        if (rest.substr(0, end) == name)
            return true;
        // After the last word there is no space, so everything left is removed and the loop ends.
        rest.remove_prefix(end == std::string_view::npos ? rest.size() : end + 1);
    }
    return false;
}

template <class Function>
Function FindFunction(const char* name)
{
    return reinterpret_cast<Function>(eglGetProcAddress(name));
}

/// The graphics cards, and not what only acts as one.
std::vector<EGLDeviceEXT> ListCards()
{
    const auto queryDevices = FindFunction<PFNEGLQUERYDEVICESEXTPROC>("eglQueryDevicesEXT");
    const auto queryString = FindFunction<PFNEGLQUERYDEVICESTRINGEXTPROC>("eglQueryDeviceStringEXT");
    if (queryDevices == nullptr || queryString == nullptr)
        return {};
    std::array<EGLDeviceEXT, 16> devices{};
    EGLint count = 0;
    // EGL writes at most 16 devices and sets count to how many it wrote, so the range below stays
    // within the array.
    if (queryDevices(static_cast<EGLint>(devices.size()), devices.data(), &count) != EGL_TRUE)
        return {};
    std::vector<EGLDeviceEXT> cards(devices.begin(), devices.begin() + count);
    std::erase_if(cards,
                  [queryString](EGLDeviceEXT device)
                  { return HasExtension(queryString(device, EGL_EXTENSIONS), "EGL_MESA_device_software"); });
    return cards;
}

/// The best first.
std::vector<EGLDisplay> ListDisplays()
{
    std::vector<EGLDisplay> displays;
    const char* const extensions = eglQueryString(EGL_NO_DISPLAY, EGL_EXTENSIONS);
    const auto getDisplay = FindFunction<PFNEGLGETPLATFORMDISPLAYEXTPROC>("eglGetPlatformDisplayEXT");
    // Both are checked because eglGetProcAddress may return a pointer even for a function that the
    // system doesn't support.
    if (getDisplay != nullptr && HasExtension(extensions, "EGL_EXT_platform_device"))
    {
        for (const EGLDeviceEXT card : ListCards())
            displays.push_back(getDisplay(EGL_PLATFORM_DEVICE_EXT, card, nullptr));
    }
    if (getDisplay != nullptr && HasExtension(extensions, "EGL_MESA_platform_surfaceless"))
        displays.push_back(getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr));
    displays.push_back(eglGetDisplay(EGL_DEFAULT_DISPLAY));
    // EGL answers with this value, not with an error code, where a platform has no matching
    // display.
    std::erase(displays, EGL_NO_DISPLAY);
    return displays;
}

/// A thread makes contexts of one kind at a time, and the host may have chosen another.
class DesktopOpenGlScope
{
public:
    // The choice is kept for each thread, and eglCreateContext follows it, so it has to be put
    // back for the host's later calls.
    DesktopOpenGlScope() : m_former(eglQueryAPI()) { eglBindAPI(EGL_OPENGL_API); }
    ~DesktopOpenGlScope() { eglBindAPI(m_former); }
    DesktopOpenGlScope(const DesktopOpenGlScope&) = delete;
    DesktopOpenGlScope& operator=(const DesktopOpenGlScope&) = delete;

private:
    EGLenum m_former;
};

} // namespace

const GlDisplay& GlDisplay::Get()
{
    static std::mutex mutex;
    static std::optional<GlDisplay> display;
    const std::lock_guard lock(mutex);
    // When Find throws, this stays empty. Once filled it isn't assigned again, so the references
    // given out stay valid.
    if (!display)
        display = Find();
    return *display;
}

GlDisplay GlDisplay::Find()
{
    for (const EGLDisplay handle : ListDisplays())
    {
        GlDisplay display(handle);
        if (display.Prepare())
            return display;
    }
    ThrowError(ENODEV, "There is no OpenGL here that can draw without a screen");
}

/// Never ends what it has begun: the host may use the same display.
bool GlDisplay::Prepare()
{
    if (eglInitialize(m_display, nullptr, nullptr) != EGL_TRUE ||
        !HasExtension(eglQueryString(m_display, EGL_EXTENSIONS), "EGL_KHR_surfaceless_context"))
        return false;
    // The surface type has to be given as 0: left out, it defaults to windows, and configurations
    // that can't draw into one would be passed over.
    constexpr EGLint Wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
    EGLint count = 0;
    if (eglChooseConfig(m_display, Wanted, &m_config, 1, &count) != EGL_TRUE || count == 0)
        return false;
    // M_shared is still null during this call, so this context starts a share group of its own.
    // The later ones are made with it as their partner and join that group.
    m_shared = TryCreateContext(false);
    return m_shared != EGL_NO_CONTEXT;
}

GlDisplay::Handle GlDisplay::TryCreateContext(bool isDebug) const
{
    // The first one with framebuffers. The system gives the newest that still knows all of the old ones.
    const EGLint wanted[] = {EGL_CONTEXT_MAJOR_VERSION,
                             3,
                             EGL_CONTEXT_MINOR_VERSION,
                             0,
                             EGL_CONTEXT_OPENGL_DEBUG,
                             isDebug ? EGL_TRUE : EGL_FALSE,
                             EGL_NONE};
    const DesktopOpenGlScope scope;
    return eglCreateContext(m_display, m_config, m_shared, wanted);
}

GlDisplay::Handle GlDisplay::CreateContext(bool isDebug) const
{
    const Handle context = TryCreateContext(isDebug);
    if (context == EGL_NO_CONTEXT)
        ThrowError(eglGetError() == EGL_BAD_ALLOC ? ENOMEM : EIO, "eglCreateContext");
    return context;
}

} // namespace platform
