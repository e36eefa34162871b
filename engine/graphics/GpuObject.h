// Holds one object of the graphics driver. It may be dropped on any thread and after its context: the driver's object
// is deleted at the next chance that is safe.
#pragma once
#include <cstdint>

enum class GpuKind : std::uint8_t { texture, buffer, vertexArray, frameBuffer, renderBuffer, program };

class GpuObject {
public:
    GpuObject() = default;
    ~GpuObject() { release(); }
    GpuObject(GpuObject&& other) noexcept { *this = static_cast<GpuObject&&>(other); }
    GpuObject& operator=(GpuObject&& other) noexcept;

    void create(GpuKind kind);
    // Takes over an object that the caller made.
    void adopt(GpuKind kind, unsigned name);
    void release();
    // False also when the context that it belonged to is gone.
    bool isValid() const;
    unsigned name() const { return number; }

private:
    unsigned number = 0;
    int context = 0;
    GpuKind kind = GpuKind::texture;
};

// The context that draws, counted from 1; 0 while there is none, as in headless tests.
int graphicsContext();
inline bool canDraw() { return graphicsContext() != 0; }
// For the window only: a new context is current, or the current one is about to go.
void beginGraphicsContext();
void endGraphicsContext();
// Deletes what was dropped since the last call.
void collectGpuObjects();
