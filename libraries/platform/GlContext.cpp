#include <platform/GlContext.h>

#include <platform/GlDisplay.h>
#include <platform/lasting.h>

#include <EGL/egl.h>
#include <GL/glx.h>
#include <map>
#include <mutex>

namespace platform
{
namespace
{

constexpr std::uint64_t OwnShareGroup = 1;

/// A context of the host's, for as long as somebody has a handle on it.
struct Identity
{
    std::uint64_t shareGroup;
};

/// EGL and GLX refuse to take over from each other.
void ReleaseCurrent() noexcept
{
    if (eglGetCurrentContext() != EGL_NO_CONTEXT)
        eglMakeCurrent(eglGetCurrentDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (glXGetCurrentContext() != nullptr)
        glXMakeContextCurrent(glXGetCurrentDisplay(), None, None, nullptr);
}

} // namespace

class GlContext::Context
{
public:
    explicit Context(std::shared_ptr<const Identity> identity) noexcept : m_identity(std::move(identity)) {}
    virtual ~Context() = default;
    Context(const Context&) = delete;
    Context& operator=(const Context&) = delete;

    [[nodiscard]] const std::shared_ptr<const Identity>& GetIdentity() const noexcept { return m_identity; }
    [[nodiscard]] virtual bool IsOwn() const noexcept { return false; }

    /// Nothing is current before.
    [[nodiscard]] virtual bool Activate() const noexcept = 0;

private:
    const std::shared_ptr<const Identity> m_identity;
};

/// Finds the handles on what the system names.
class GlContextRegistry
{
public:
    using Context = GlContext::Context;

    /// Null for none and for the host's.
    [[nodiscard]] std::shared_ptr<const Context> FindOwn(EGLContext context)
    {
        const std::lock_guard lock(m_mutex);
        const auto found = m_own.find(context);
        return found == m_own.end() ? nullptr : found->second.lock();
    }

    void AddOwn(EGLContext handle, const std::shared_ptr<const Context>& context)
    {
        const std::lock_guard lock(m_mutex);
        m_own[handle] = context;
    }

    void RemoveOwn(EGLContext handle) noexcept
    {
        const std::lock_guard lock(m_mutex);
        m_own.erase(handle);
    }

    [[nodiscard]] std::shared_ptr<const Identity> Identify(const void* hostContext)
    {
        const std::lock_guard lock(m_mutex);
        std::erase_if(m_foreign, [](const auto& entry) { return entry.second.expired(); });
        std::weak_ptr<const Identity>& known = m_foreign[hostContext];
        std::shared_ptr<const Identity> identity = known.lock();
        if (!identity)
            known = identity = std::make_shared<Identity>(Identity{++m_lastShareGroup});
        return identity;
    }

private:
    std::mutex m_mutex;
    std::map<EGLContext, std::weak_ptr<const Context>> m_own;
    std::map<const void*, std::weak_ptr<const Identity>> m_foreign;
    std::uint64_t m_lastShareGroup = OwnShareGroup;
};

namespace
{

class OwnContext final : public GlContextRegistry::Context
{
public:
    OwnContext(EGLDisplay display, EGLContext context)
        : GlContextRegistry::Context(std::make_shared<Identity>(Identity{OwnShareGroup})),
          m_display(display),
          m_context(context)
    {
    }

    ~OwnContext() override
    {
        GetLasting<GlContextRegistry>().RemoveOwn(m_context);
        if (eglGetCurrentContext() == m_context)
            ReleaseCurrent();
        eglDestroyContext(m_display, m_context);
    }

    [[nodiscard]] bool IsOwn() const noexcept override { return true; }
    [[nodiscard]] bool Activate() const noexcept override
    {
        return eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, m_context) == EGL_TRUE;
    }

private:
    const EGLDisplay m_display;
    const EGLContext m_context;
};

/// The host's, as it was current on this thread.
class HostEglContext final : public GlContextRegistry::Context
{
public:
    explicit HostEglContext(EGLContext context)
        : GlContextRegistry::Context(GetLasting<GlContextRegistry>().Identify(context)), m_context(context)
    {
    }

    [[nodiscard]] bool Activate() const noexcept override
    {
        return eglMakeCurrent(m_display, m_drawn, m_read, m_context) == EGL_TRUE;
    }

private:
    const EGLContext m_context;
    const EGLDisplay m_display = eglGetCurrentDisplay();
    const EGLSurface m_drawn = eglGetCurrentSurface(EGL_DRAW);
    const EGLSurface m_read = eglGetCurrentSurface(EGL_READ);
};

class HostGlxContext final : public GlContextRegistry::Context
{
public:
    explicit HostGlxContext(GLXContext context)
        : GlContextRegistry::Context(GetLasting<GlContextRegistry>().Identify(context)), m_context(context)
    {
    }

    [[nodiscard]] bool Activate() const noexcept override
    {
        return glXMakeContextCurrent(m_display, m_drawn, m_read, m_context) == True;
    }

private:
    const GLXContext m_context;
    Display* const m_display = glXGetCurrentDisplay();
    const GLXDrawable m_drawn = glXGetCurrentDrawable();
    const GLXDrawable m_read = glXGetCurrentReadDrawable();
};

} // namespace

GlContext::GlContext(std::shared_ptr<const Context> context) noexcept : m_context(std::move(context)) {}

GlContext GlContext::Create(const GlContextSettings& settings)
{
    const GlDisplay& display = GlDisplay::Get();
    const EGLContext handle = display.CreateContext(settings.isDebug);
    const auto context = std::make_shared<const OwnContext>(display.GetHandle(), handle);
    GetLasting<GlContextRegistry>().AddOwn(handle, context);
    return GlContext(context);
}

GlContext GlContext::GetCurrent()
{
    if (const EGLContext context = eglGetCurrentContext(); context != EGL_NO_CONTEXT)
    {
        auto own = GetLasting<GlContextRegistry>().FindOwn(context);
        return GlContext(own ? std::move(own) : std::make_shared<const HostEglContext>(context));
    }
    if (const GLXContext context = glXGetCurrentContext(); context != nullptr)
        return GlContext(std::make_shared<const HostGlxContext>(context));
    return {};
}

bool GlContext::MakeCurrent() const
{
    const GlContext former = GetCurrent();
    if (former == *this && (!m_context || m_context->IsOwn()))
        return true;
    ReleaseCurrent();
    if (!m_context || m_context->Activate())
        return true;
    if (former)
        static_cast<void>(former.m_context->Activate());
    return false;
}

std::uint64_t GlContext::GetShareGroup() const noexcept
{
    return m_context ? m_context->GetIdentity()->shareGroup : 0;
}

bool GlContext::IsOwn() const noexcept
{
    return m_context && m_context->IsOwn();
}

bool GlContext::IsSame(const GlContext& other) const noexcept
{
    if (!m_context || !other.m_context)
        return m_context == other.m_context;
    return m_context->GetIdentity() == other.m_context->GetIdentity();
}

} // namespace platform
