/*
 * Wraps the OpenGL context that is current on a thread in a handle that can be compared and made
 * current again, whether it was made here or by the host. GetCurrent asks EGL before GLX and looks
 * an EGL context up in the registry: a hit gives the existing object of ours, a miss is wrapped as
 * the host's. The registry also hands out the Identity that all wrappers of one host context
 * share, so handles taken at different times compare equal. MakeCurrent releases what either API
 * has current, activates the new context, and tries to bring back the former one on failure.
 */
#include <platform/GlContext.h>

#include <platform/GlDisplay.h>
#include <platform/lasting.h>

#include <EGL/egl.h>
#include <array>
#include <map>
#include <mutex>
#include <string>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>
#include <GL/glx.h>

namespace platform
{
namespace
{

// Group 0 stands for no context and 1 for all that Create makes. The registry counts on from here,
// so the first context of the host's gets 2.
constexpr std::uint64_t OwnShareGroup = 1;

// Compared by address and not by number: our own contexts all carry group 1, but each has an
// Identity object of its own.
struct Identity
{
    std::uint64_t shareGroup;
};

/// Tells a context of the host's from a later one that the system keeps at the same address: a shader that is never
/// compiled, whose text says which context it is. The current one gets it.
class ContextMark
{
public:
    explicit ContextMark(std::uint64_t number)
        : m_text("context " + std::to_string(number)), m_shader(glCreateShader(GL_VERTEX_SHADER))
    {
        const char* const text = m_text.c_str();
        if (m_shader != 0)
            glShaderSource(m_shader, 1, &text, nullptr);
    }

    /// In the current context. Always true where OpenGL has no shaders.
    [[nodiscard]] bool IsThere() const
    {
        // With no shader to look for, nothing can disprove the address, so it alone decides.
        if (m_shader == 0)
            return true;
        // Asked first because reading the source of a name that is no shader would leave an OpenGL
        // error behind in the host's context.
        if (glIsShader(m_shader) != GL_TRUE)
            return false;
        // The name alone isn't enough, as another context may have given the same number to a
        // shader of its own. The longest text is 8 characters and 20 digits, so 64 leave room for
        // the final zero.
        std::array<char, 64> text{};
        glGetShaderSource(m_shader, static_cast<GLsizei>(text.size()), nullptr, text.data());
        return m_text == text.data();
    }

private:
    std::string m_text;
    GLuint m_shader;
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
        // The entry is weak, so this also gives null once the last handle is gone but its
        // destructor hasn't removed the entry yet.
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

    /// @param hostContext the current one
    [[nodiscard]] std::shared_ptr<const Identity> Identify(const void* hostContext)
    {
        // Marks are made and looked for by OpenGL calls that act on whatever is current, so with
        // another context current the answer would be about that one.
        const std::lock_guard lock(m_mutex);
        const auto known = m_foreign.find(hostContext);
        // If the context at a known address had number 2 and its mark is gone, a new one lives
        // there: it gets the next number, say 3, and replaces the entry. Older handles keep the
        // former Identity and no longer equal new ones.
        if (known != m_foreign.end() && known->second.mark.IsThere())
            return known->second.identity;
        const std::uint64_t number = ++m_lastShareGroup;
        const HostContext fresh{std::make_shared<Identity>(Identity{number}), ContextMark(number)};
        return m_foreign.insert_or_assign(hostContext, fresh).first->second.identity;
    }

private:
    struct HostContext
    {
        std::shared_ptr<const Identity> identity;
        ContextMark mark;
    };

    std::mutex m_mutex;
    // Weak, because a shared pointer here would keep each context alive for good: its entry goes
    // only when its destructor runs.
    std::map<EGLContext, std::weak_ptr<const Context>> m_own;
    std::map<const void*, HostContext> m_foreign; ///< the last one at each address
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
        // Has to come before eglDestroyContext: after that, EGL may give the same handle to a new
        // context, whose entry would be the one erased.
        GetLasting<GlContextRegistry>().RemoveOwn(m_context);
        // EGL puts off the deletion of a context for as long as it is current, so it is released
        // on this thread first.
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
    // This and the surfaces are asked for during construction, so the object has to be made on the
    // thread where the context is current.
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
    // From here on GetCurrent finds this very object. Without the entry it would take the context
    // for one of the host's.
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
    // Equality ignores surfaces, so a host's context that is already current may still draw into
    // another window than this handle remembers. It therefore goes through Activate again; ours
    // have no surfaces and can stop here.
    if (former == *this && (!m_context || m_context->IsOwn()))
        return true;
    // Activate counts on nothing being current in either API. For the handle on none, this is all
    // there is to do.
    ReleaseCurrent();
    if (!m_context || m_context->Activate())
        return true;
    // Former was taken before the release, so for a host's context it still holds the surfaces to
    // go back to.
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
    // Two of our own contexts share group 1 and yet differ here, as the pointers are compared and
    // not the numbers.
    return m_context->GetIdentity() == other.m_context->GetIdentity();
}

} // namespace platform
