#pragma once

#include <EGL/egl.h>
#include <EGL/eglext.h>

namespace tests
{

/// A context of OpenGL that a host has made and draws with. It is current until another one is.
class HostGlContext final
{
public:
    HostGlContext()
    {
        eglInitialize(m_display, nullptr, nullptr);
        eglBindAPI(EGL_OPENGL_API);
        m_context = eglCreateContext(m_display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, nullptr);
        MakeCurrent();
    }
    ~HostGlContext() { eglDestroyContext(m_display, m_context); }
    HostGlContext(const HostGlContext&) = delete;
    HostGlContext& operator=(const HostGlContext&) = delete;

    void MakeCurrent() const { eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, m_context); }

private:
    EGLDisplay m_display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    EGLContext m_context = EGL_NO_CONTEXT;
};

} // namespace tests
