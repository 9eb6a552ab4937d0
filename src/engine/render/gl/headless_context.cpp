/*
 * Gives the thread an OpenGL ES 3 context through EGL when it has none yet.
 */
#include "engine/render/gl/headless_context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include <array>
#include <stdexcept>

namespace Quor::Gl {

void EnsureContext() {
    // Without a current context this is null. After a successful call it no longer is, so calling
    // again costs little.
    if (glGetString(GL_VERSION) != nullptr) {
        return;
    }
    EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (eglInitialize(display, nullptr, nullptr) == EGL_FALSE || eglBindAPI(EGL_OPENGL_ES_API) == EGL_FALSE) {
        throw std::runtime_error("Cannot draw without a window: EGL has no surfaceless display");
    }
    constexpr std::array<EGLint, 3> Attributes{EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    EGLContext context = eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, Attributes.data());
    // The context has no surface, so drawing must go to framebuffers of its own.
    if (context == EGL_NO_CONTEXT || eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context) == EGL_FALSE) {
        throw std::runtime_error("Cannot draw without a window: no OpenGL ES 3 context");
    }
}

} // namespace Quor::Gl
