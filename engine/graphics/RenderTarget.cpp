/*
 * Manages a picture that is drawn into and then used as a texture. With more than one sample,
 * drawing goes to a second frame buffer, and finish() copies the result into the texture before it
 * is read; unfinished marks that this copy, or the making of mips, is still due. ahead marks the
 * opposite case, a texture that was drawn into directly and is newer than the samples. Binding for
 * drawing or reading makes the GL objects if needed.
 */
#include "engine/graphics/RenderTarget.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <epoxy/gl.h>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"

namespace {

RenderTarget* active = nullptr;

PerRun<std::unique_ptr<RenderTarget>> screen;

}  // namespace

// wanted keeps the size as asked for, while columns and rows hold the clamped size that the GL
// calls use.
RenderTarget::RenderTarget(TargetDescription description) : Texture(1, 1, {0, 0, 0, 0}), wanted(description) {
    columns = std::clamp(description.width, 1, 16384);
    rows = std::clamp(description.height, 1, 16384);
    setFilter(description.mips && description.filter == TextureFilter::linear ? TextureFilter::trilinear
                                                                              : description.filter);
    setWrap(description.wrap);
}

// Counts the levels down to 1 x 1: a longer side of 300 takes 9 bits and gives 9 levels, from 300,
// 150 and 75 down to 1.
int RenderTarget::mipCount() const {
    return wanted.mips ? std::bit_width(static_cast<unsigned>(std::max(columns, rows))) : 1;
}

void RenderTarget::create() {
    created = true;
    if (canDraw() && !gpuTexture.isValid()) createObjects();
}

void RenderTarget::release() {
    created = false;
    seen = nextVersion();
    gpuTexture.release();
    frameBuffer.release();
    sampledFrameBuffer.release();
    sampledColor.release();
    depth.release();
    if (active == this) active = nullptr;
}

void RenderTarget::createObjects() {
    const unsigned kind = wanted.cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    const bool highRange =
        wanted.format == TargetFormat::highRange && (epoxy_has_gl_extension("GL_EXT_color_buffer_half_float") ||
                                                     epoxy_has_gl_extension("GL_EXT_color_buffer_float"));
    const unsigned format = highRange ? GL_RGBA16F : GL_RGBA8;
    gpuTexture.create(GpuKind::texture);
    glBindTexture(kind, gpuTexture.name());
    glTexStorage2D(kind, mipCount(), format, columns, rows);
    setSampling(kind, wanted.mips);

    const unsigned depthFormat = wanted.depthBits > 16 ? GL_DEPTH24_STENCIL8 : GL_DEPTH_COMPONENT16;
    const unsigned depthPlace = wanted.depthBits > 16 ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT;
    const int samples = wanted.cube ? 1 : wanted.samples;
    frameBuffer.create(GpuKind::frameBuffer);
    if (wanted.depthBits > 0) {
        depth.create(GpuKind::renderBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, depth.name());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, depthFormat, columns, rows);
    }
    if (samples > 1) {
        sampledColor.create(GpuKind::renderBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, sampledColor.name());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, columns, rows);
        sampledFrameBuffer.create(GpuKind::frameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, sampledFrameBuffer.name());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, sampledColor.name());
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer.name());
        attach(0, 0);
    }
    // Goes to the frame buffer still bound from the branches above: the one with samples if there
    // is one, else the texture's.
    if (wanted.depthBits > 0) glFramebufferRenderbuffer(GL_FRAMEBUFFER, depthPlace, GL_RENDERBUFFER, depth.name());
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        logError("The graphics driver refuses a render target of " + std::to_string(columns) + " x " +
                 std::to_string(rows) + " with " + std::to_string(samples) + " samples");
}

// Acts on the frame buffer bound for drawing, so the caller must bind the right one first. GL
// numbers the cube's faces in a row, from 0 for +X to 5 for -Z.
void RenderTarget::attach(int face, int mip) {
    const unsigned kind = wanted.cube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<unsigned>(face) : GL_TEXTURE_2D;
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, kind, gpuTexture.name(), mip);
}

void RenderTarget::bindForDrawing(int face, int mip) {
    create();
    seen = nextVersion();
    glBindFramebuffer(GL_FRAMEBUFFER, sampledFrameBuffer.isValid() ? sampledFrameBuffer.name() : frameBuffer.name());
    if (!sampledFrameBuffer.isValid()) attach(face, mip);
    // Each level halves the size but must not reach zero: 16 x 4 at mip 3 is 2 x 1.
    glViewport(0, 0, std::max(1, columns >> mip), std::max(1, rows >> mip));
    unfinished = sampledFrameBuffer.isValid() || (wanted.mips && wanted.automaticMips);
    ahead = false;
}

// Lets the caller draw into the texture past the samples. bindForReading() first copies what is
// pending, as a later finish() would otherwise overwrite the new drawing.
void RenderTarget::bindPicture() {
    if (!sampledFrameBuffer.isValid() || wanted.mips) return bindForDrawing();
    bindForReading();
    seen = nextVersion();
    glViewport(0, 0, columns, rows);
    ahead = true;
}

void RenderTarget::takePicture(RenderTarget& from) {
    create();
    // Pending samples are dropped, because the picture they would give is about to be replaced.
    unfinished = false;
    bindPicture();
    from.bindForReading();
    // from.bindForReading() has bound its own frame buffer for drawing too. The copy uses this
    // target's size for both sides.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frameBuffer.name());
    copyPicture();
}

// From the frame buffer that is bound for reading.
void RenderTarget::copyPicture() const {
    // The blit obeys the scissor, so each changeable part is copied alone, or everything when
    // there are none. The scissor is left changed.
    const auto copy = [this](const std::optional<Rect>& part) {
        setScissor(part);
        glBlitFramebuffer(0, 0, columns, rows, 0, 0, columns, rows, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    };
    if (changeable.empty()) copy({});
    std::ranges::for_each(changeable, copy);
}

void RenderTarget::limitTo(std::vector<Rect> parts) {
    // Pending drawing still belongs to the old parts, so it is copied before they change.
    if (canDraw() && created) finish();
    // Outside the parts, the samples stay older than the texture even when a new drawing clears
    // ahead. So if ahead is true when a limit is set and bindForDrawing() then clears it, lifting
    // the limit sets it again.
    ahead |= std::exchange(aheadBeyondLimit, false);
    if (!parts.empty()) aheadBeyondLimit = ahead;
    changeable = std::move(parts);
}

// Clearing the mark first makes a second call do nothing. The draw binding and the scissor are put
// back, since prepare() may run while another target is being drawn.
void RenderTarget::finish() {
    if (!std::exchange(unfinished, false)) return;
    if (sampledFrameBuffer.isValid()) {
        int before = 0, scissorBefore[4];
        glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
        glGetIntegerv(GL_SCISSOR_BOX, scissorBefore);
        const bool wasCut = glIsEnabled(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer.name());
        // bindForReading() may have left another face or level attached.
        attach(0, 0);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledFrameBuffer.name());
        copyPicture();
        glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(before));
        glScissor(scissorBefore[0], scissorBefore[1], scissorBefore[2], scissorBefore[3]);
        wasCut ? glEnable(GL_SCISSOR_TEST) : glDisable(GL_SCISSOR_TEST);
    }
    if (wanted.automaticMips) makeMips();
}

void RenderTarget::makeMips() {
    if (!canDraw() || !gpuTexture.isValid() || !wanted.mips) return;
    const unsigned kind = wanted.cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    glBindTexture(kind, gpuTexture.name());
    glGenerateMipmap(kind);
}

void RenderTarget::bindForReading(int face, int mip) {
    create();
    finish();
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer.name());
    attach(face, mip);
}

unsigned RenderTarget::prepare() {
    // A target that isn't created, or was released, shows as plain white.
    if (!created) return plain("white")->prepare();
    if (!gpuTexture.isValid()) createObjects();
    finish();
    if (samplingChanged) {
        const unsigned kind = wanted.cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
        glBindTexture(kind, gpuTexture.name());
        setSampling(kind, wanted.mips);
    }
    return gpuTexture.name();
}

void setScissor(const std::optional<Rect>& part) {
    if (!part) return glDisable(GL_SCISSOR_TEST);
    const auto whole = [](float pixels) { return static_cast<int>(std::lround(pixels)); };
    // glScissor rejects negative sizes and would keep the old box.
    glScissor(whole(part->x), whole(part->y), std::max(0, whole(part->width)), std::max(0, whole(part->height)));
    glEnable(GL_SCISSOR_TEST);
}

RenderTarget* activeTarget() { return active; }
void setActiveTarget(RenderTarget* target) { active = target; }

RenderTarget& screenTarget() {
    if (!*screen) setScreenTarget(1080, 1920, 1);
    return **screen;
}

void setScreenTarget(int width, int height, int samples) {
    const TargetDescription description{.width = width, .height = height, .depthBits = 24, .samples = samples};
    // An equal description keeps the target and its picture; otherwise earlier references from
    // screenTarget() go stale.
    if (*screen && (*screen)->description() == description) return;
    *screen = std::make_unique<RenderTarget>(description);
}
