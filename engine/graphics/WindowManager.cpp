/*
 * Tells whether a window manager runs by looking at the X11 root window for SubstructureRedirect,
 * which window managers select there; on other systems the answer is true.
 */
#include "engine/graphics/WindowManager.h"

#include <SDL_syswm.h>

bool hasWindowManager(SDL_Window* window) {
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo system{};
    SDL_VERSION(&system.version);
    if (SDL_GetWindowWMInfo(window, &system) && system.subsystem == SDL_SYSWM_X11) {
        Display* const display = system.info.x11.display;
        XWindowAttributes desktop;
        return XGetWindowAttributes(display, DefaultRootWindow(display), &desktop) &&
               (desktop.all_event_masks & SubstructureRedirectMask);
    }
#endif
    return true;
}
