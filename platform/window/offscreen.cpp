/*
 * Makes an OpenGL ES 3 context through EGL without any window. OpenOffscreen finds a display once,
 * then makes a context current, with no surface if the driver agrees and with a tiny one if not.
 * CloseOffscreen takes down the context and surface but leaves the display for the next opening.
 */
#include "platform/window/offscreen.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "platform/core/log.h"

namespace platform::window {
namespace {

EGLDisplay display = EGL_NO_DISPLAY; // kept once it is found: drivers don't like to be loaded again and again
EGLContext context = EGL_NO_CONTEXT;
EGLSurface surface = EGL_NO_SURFACE;

EGLDisplay FindDisplay() {
    // The function belongs to an extension. If it is absent, or its display doesn't start, the
    // default display gets its turn.
    auto get = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (get) {
        auto found = get(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (found != EGL_NO_DISPLAY && eglInitialize(found, nullptr, nullptr)) return found;
    }
    auto found = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    return found != EGL_NO_DISPLAY && eglInitialize(found, nullptr, nullptr) ? found : EGL_NO_DISPLAY;
}

bool MakeContext() {
    static constexpr EGLint Wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT,
                                        EGL_NONE};
    static constexpr EGLint Version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    static constexpr EGLint Small[] = {EGL_WIDTH, 16, EGL_HEIGHT, 16, EGL_NONE};
    EGLConfig config;
    EGLint count = 0;
    // eglChooseConfig also succeeds when nothing matches, so the count is checked too.
    if (!eglBindAPI(EGL_OPENGL_ES_API) || !eglChooseConfig(display, Wanted, &config, 1, &count) || !count) return false;
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, Version);
    if (context == EGL_NO_CONTEXT) return false;
    if (eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) return true; // all is drawn to textures
    surface = eglCreatePbufferSurface(display, config, Small);
    return surface != EGL_NO_SURFACE && eglMakeCurrent(display, surface, surface, context);
}

} // namespace

bool OpenOffscreen() {
    if (display == EGL_NO_DISPLAY) display = FindDisplay();
    if (display != EGL_NO_DISPLAY && MakeContext()) return true;
    // The error has to be read before CloseOffscreen, whose EGL calls would replace it.
    log::Error("no graphics driver can draw without a display (EGL error {:#x})", eglGetError());
    CloseOffscreen();
    return false;
}

void CloseOffscreen() {
    if (display == EGL_NO_DISPLAY) return;
    // Let go first, since EGL puts off destroying what is still current.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (surface != EGL_NO_SURFACE) eglDestroySurface(display, surface);
    if (context != EGL_NO_CONTEXT) eglDestroyContext(display, context);
    context = EGL_NO_CONTEXT;
    surface = EGL_NO_SURFACE;
}

} // namespace platform::window
