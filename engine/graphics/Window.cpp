#include "engine/graphics/Window.h"

#include <SDL.h>
#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <dlfcn.h>
#include <epoxy/gl.h>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <pthread.h>
#include <string_view>
#include <sys/mman.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <utility>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/graphics/GpuObject.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Screen.h"

namespace {

// Drivers needn't keep what they have shown, and don't tell: most have several pictures in turn. Those that draw with
// the processor usually have one.
bool findOutWhetherPictureStays(SDL_Window* window) {
    bool stays = true;
    for (const std::uint8_t grey : {1, 2, 3, 0}) {
        glClearColor(static_cast<float>(grey) / 255, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        SDL_GL_SwapWindow(window);
        std::array<std::uint8_t, 4> pixel{};
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
        stays &= pixel[0] == grey;
    }
    return stays;
}

// The parts of a file that hold nothing yet go back to the disk.
void giveBackPlace(int file, off_t size) {
    for (off_t begin = 0; (begin = lseek(file, begin, SEEK_HOLE)) >= 0 && begin < size;) {
        const off_t data = lseek(file, begin, SEEK_DATA), end = data < 0 ? size : data;
        fallocate(file, FALLOC_FL_PUNCH_HOLE | FALLOC_FL_KEEP_SIZE, begin, end - begin);
        begin = end;
    }
}

// Mesa keeps its index of compiled shaders in a file that it maps into memory, of which the disk has only what was
// written so far. Once the disk is full, the next new shader would end the program. So the whole file gets its place
// now; where little is left, which the game itself needs, the index stays in memory.
void holdShaderIndex() {
    constexpr std::uintmax_t littleLeft = 16 << 20;  // bytes
    std::ifstream mapped("/proc/self/maps");
    for (std::string line; std::getline(mapped, line);) {
        void *begin = nullptr, *end = nullptr;
        if (!line.ends_with("/mesa_shader_cache/index") || std::sscanf(line.c_str(), "%p-%p", &begin, &end) != 2)
            continue;
        const std::string path = line.substr(line.find('/'));
        const int file = open(path.c_str(), O_RDWR | O_CLOEXEC);
        struct stat index{};
        const bool isHeld = fstat(file, &index) == 0 && index.st_blocks * 512 >= index.st_size;
        std::error_code ignored;
        const bool hasRoom = std::filesystem::space(path, ignored).available > littleLeft;
        if (!isHeld && !(hasRoom && posix_fallocate(file, 0, index.st_size) == 0)) {
            mmap(begin, static_cast<std::size_t>(static_cast<char*>(end) - static_cast<char*>(begin)),
                 PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_FIXED, -1, 0);
            giveBackPlace(file, index.st_size);
        }
        close(file);
    }
}

[[noreturn]] void fail(const std::string& what) { throw Exception(what + ": " + SDL_GetError()); }

}  // namespace

#if defined(__GLIBC__) && !__has_feature(thread_sanitizer)
// Takes the place of the system's function, in the drivers too. Mesa's software renderer frees what its threads count
// themselves done in, mutex and all, as soon as the last has counted, though that has yet to give the mutex back: on a
// busy machine it then writes into memory that is another's by now. So whoever destroys a mutex waits for its holder.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept {
    static const auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    constexpr int mostLooks = 10'000;  // one that this very thread holds never comes free
    for (int looks = 0; looks < mostLooks; ++looks) {
        const int problem = pthread_mutex_trylock(mutex);
        if (problem == 0) pthread_mutex_unlock(mutex);
        if (problem != EBUSY) break;
        std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    return destroy(mutex);
}
#endif

bool Window::hasDisplay() {
#ifdef __linux__
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
#endif
    // A display that can't be reached isn't an error to SDL, which then draws where nobody sees it.
    const std::string_view driver = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 ? SDL_GetCurrentVideoDriver() : "offscreen";
    return driver != "offscreen";
}

int Window::desktopHeight() {
    SDL_DisplayMode mode = {};
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GetDesktopDisplayMode(0, &mode) == 0 ? mode.h : 0;
}

Window::Window(const WindowSettings& settings) : visible(settings.visible && hasDisplay()) {
    if (!visible && !std::getenv("SDL_VIDEODRIVER")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("There is no display to draw on");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // all drawing goes through the screen target
    // Held for good: drivers don't take it well to be unloaded.
    [[maybe_unused]] static const int library = SDL_GL_LoadLibrary(nullptr);
    const unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE |
                           (visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
    window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width,
                              settings.height, flags);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        const std::string reason = SDL_GetError();
        if (window) SDL_DestroyWindow(window);
        throw Exception("There is no OpenGL ES 3.0 to draw with: " + reason);
    }
    holdShaderIndex();
    beginGraphicsContext();
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    software = renderer.find("llvmpipe") != std::string_view::npos ||
               renderer.find("softpipe") != std::string_view::npos ||
               renderer.find("SwiftShader") != std::string_view::npos;
    quality().isSoftware = software;
    if (visible && software && std::string_view(SDL_GetCurrentVideoDriver()) == "x11")
        keepsPicture = findOutWhetherPictureStays(window);
    logInfo("Drawing with " + std::string(renderer));
    Screen::setWindow(this);
    update();
}

Window::~Window() {
    Screen::setWindow(nullptr);
    endGraphicsContext();
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);  // the driver stays loaded for the next one
}

int Window::width() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return width;
}

int Window::height() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return height;
}

void Window::setSize(int width, int height, bool fullScreen) {
    SDL_SetWindowFullscreen(window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (!fullScreen) SDL_SetWindowSize(window, width, height);
    update();
}

Window::Display Window::display() const {
    const int index = std::max(0, SDL_GetWindowDisplayIndex(window));
    SDL_DisplayMode mode = {};
    Display display;
    if (SDL_GetDesktopDisplayMode(index, &mode) == 0) display = {mode.w, mode.h, 0};
    if (SDL_GetDisplayDPI(index, &display.dotsPerInch, nullptr, nullptr) != 0) display.dotsPerInch = 0;
    return display;
}

void Window::showHand(bool isHand) {
    if (!visible) return;
    static SDL_Cursor* const hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
    SDL_SetCursor(isHand ? hand : SDL_GetDefaultCursor());
}

void Window::setSwapInterval(int blanks) { SDL_GL_SetSwapInterval(blanks); }
void Window::update() { Screen::fitToWindow(); }

void Window::present(std::span<const Rect> changes) {
    if (!visible) return;
    RenderTarget& screen = screenTarget();
    screen.bindForReading();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const auto copy = [&](const std::optional<Rect>& part) {
        setScissor(part);
        glBlitFramebuffer(0, 0, screen.width(), screen.height(), 0, 0, width(), height(), GL_COLOR_BUFFER_BIT,
                          GL_LINEAR);
    };
    const bool isSameSize = std::exchange(shownWidth, width()) == width() &&
                            std::exchange(shownHeight, height()) == height() && width() == screen.width() &&
                            height() == screen.height();
    if (keepsPicture && isSameSize && !changes.empty())
        std::ranges::for_each(changes, copy);
    else
        copy({});
    SDL_GL_SwapWindow(window);
}
