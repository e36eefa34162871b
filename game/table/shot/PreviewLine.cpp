/*
 * Shows the path of one ball as a chain of segments, each a line with an optional shadow line and
 * an optional mark at its end. show() hands a segment its points and decides whether it ends in
 * its mark, and hide() only sets the fade targets to off. Whoever shows the line then calls
 * update() once a frame, which trims the lines around the visible marks and works out where each
 * one fades out. The flag endsInMark carries the choice from show() to both the fading and the
 * length. init() has to come first, since it supplies the width and the fade distance.
 */
#include "game/table/shot/PreviewLine.h"

#include <algorithm>

#include "engine/graphics/Material.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/shot/SpriteRendererTableOverlay.h"
#include "game/table/shot/TableOverlayLine.h"
#include "game/table/shot/VariableLineLength.h"

namespace {
// Made once for the whole program, since a running tint animation sets both on every line and mark
// in each frame.
const PropertyId colorTint = propertyId("_ColorTint"), bloomOfLine = propertyId("_Bloom");
}

void PreviewLineSettings::describe(TypeDescription<PreviewLineSettings>& type) {
    type.field("lineWidth", &PreviewLineSettings::lineWidth)
        .field("lineFadeDistance", &PreviewLineSettings::lineFadeDistance)
        .field("defaultColor", &PreviewLineSettings::defaultColor);
}

void PreviewLine::Segment::describe(TypeDescription<Segment>& type) {
    type.field("lineRenderer", &Segment::lineRenderer)
        .field("shadowLineRenderer", &Segment::shadowLineRenderer)
        .field("endOfLineSprite", &Segment::endOfLineSprite);
}

void PreviewLine::Look::describe(TypeDescription<Look>& type) {
    type.field("line", &Look::line).field("markMaterial", &Look::markMaterial).field("mark", &Look::mark);
}

void PreviewLine::describe(TypeDescription<PreviewLine>& type) {
    type.field("segments", &PreviewLine::segments)
        .field("valid", &PreviewLine::valid)
        .field("invalid", &PreviewLine::invalid);
}

// The width reaches the lines only here, so a later change of the settings needs another init().
// The fade distance is read from the copy in every update.
void PreviewLine::init(const PreviewLineSettings& shared) {
    settings = shared;
    eachLine([&](TableOverlayLine& line) { line.setWidth(settings.lineWidth); });
}

template<class F>
void PreviewLine::eachLine(F function) {
    // A segment must have its lineRenderer, which is used without a test here and elsewhere; the
    // shadow line and the mark may be absent.
    for (const Segment& segment : segments) {
        function(*segment.lineRenderer);
        if (segment.shadowLineRenderer) function(*segment.shadowLineRenderer);
    }
}
template<class F>
void PreviewLine::eachSprite(F function) {
    for (const Segment& segment : segments)
        if (segment.endOfLineSprite) function(*segment.endOfLineSprite);
}

void PreviewLine::show(int index, std::span<const Vec3> positions, std::optional<Vec3> collisionPoint,
                       std::optional<Vec3> hitPoint) {
    // at() throws for a number outside the chain, and a negative one becomes a huge index and
    // throws too.
    Segment& segment = segments.at(static_cast<std::size_t>(index));
    segment.lineRenderer->setPositions(positions, collisionPoint);
    if (segment.shadowLineRenderer) segment.shadowLineRenderer->setPositions(positions, collisionPoint);
    // A collision point alone is not enough: without a sprite the segment is treated as one that
    // fades out at its end.
    segment.endsInMark = collisionPoint.has_value() && segment.endOfLineSprite;
    if (segment.endsInMark) {
        segment.endOfLineSprite->setPosition(*collisionPoint);
        // Without a hit point the mark moves but keeps the direction it had.
        if (hitPoint) segment.endOfLineSprite->lookTowardsPoint(*hitPoint);
    }
    // Fewer than two points make no line, so such a path fades the segment out. This comes after
    // endsInMark is set, because fade() reads it for the mark.
    fade(segment, positions.size() > 1);
}

void PreviewLine::hide(int index) { fade(segments.at(static_cast<std::size_t>(index)), false); }

void PreviewLine::fade(Segment& segment, bool fadeOn) {
    segment.lineRenderer->setFadeTarget(fadeOn);
    if (segment.shadowLineRenderer) segment.shadowLineRenderer->setFadeTarget(fadeOn);
    // The mark follows the line only where the path ends in it, so a mark left from an earlier
    // path fades out while its line stays.
    if (segment.endOfLineSprite) segment.endOfLineSprite->setFadeTarget(fadeOn && segment.endsInMark);
}

void PreviewLine::setFadeOverride(bool fadeOn) {
    for (const Segment& segment : segments) {
        segment.lineRenderer->setFadeOverride(fadeOn);
        // A general override to on must not bring back shadows that setShadow() has turned off,
        // hence the second condition.
        if (segment.shadowLineRenderer) segment.shadowLineRenderer->setFadeOverride(fadeOn && showsShadow);
        if (segment.endOfLineSprite) segment.endOfLineSprite->setFadeOverride(fadeOn);
    }
}

void PreviewLine::setShadow(bool isShown, bool instant) {
    // Remembered for later calls of setFadeOverride(), which would otherwise not know whether
    // shadows are wanted.
    showsShadow = isShown;
    for (const Segment& segment : segments)
        if (segment.shadowLineRenderer) segment.shadowLineRenderer->setFadeOverride(isShown, instant);
}

void PreviewLine::setVariableLineLength(int index, const VariableLineLength& length) {
    // Only the address is kept, so the length must outlive this line. In return, its later changes
    // show in the next update without another call.
    segments.at(static_cast<std::size_t>(index)).longest = &length;
}

void PreviewLine::setColor(Color color) {
    eachLine([&](TableOverlayLine& line) { line.setColor(color); });
    eachSprite([&](SpriteRendererTableOverlay& sprite) { sprite.setColor(color); });
}

void PreviewLine::applyLineTint(Color tint, float bloom) {
    // Lines and marks share this base, so one function serves both. The tint goes into the
    // property block and leaves the colour from setColor() as a separate value.
    const auto apply = [&](BaseTableOverlay& overlay) {
        overlay.block().setColor(colorTint, tint);
        overlay.block().setFloat(bloomOfLine, bloom);
    };
    eachLine(apply);
    eachSprite(apply);
}

void PreviewLine::setInvalidTarget(bool isInvalid) {
    const Look& look = isInvalid ? invalid : valid;
    for (const Segment& segment : segments) {
        // The material is changed only where the look names one. The mark below gets its material
        // and sprite in either case, even if they are null.
        if (look.line) segment.lineRenderer->setMaterial(look.line);
        if (segment.endOfLineSprite) segment.endOfLineSprite->setLook(look.markMaterial, look.mark);
    }
}

void PreviewLine::clearPositionCache() {
    eachLine([](TableOverlayLine& line) { line.clearPositionCache(); });
}

void PreviewLine::update(float lineSpeedOffset, bool is3DCamera, float timestep) {
    // The first segment has no mark before it, so its start is not masked.
    const SpriteRendererTableOverlay* markBefore = nullptr;
    for (const Segment& segment : segments) {
        // A mark counts only once it is faded in. Until then the line is not cut for it, and
        // neither is the start of the next segment.
        const auto* const mark =
            segment.endOfLineSprite && segment.endOfLineSprite->isFadedIn() ? segment.endOfLineSprite.get() : nullptr;
        const auto place = [](const SpriteRendererTableOverlay* sprite) {
            return sprite ? std::optional(sprite->transform().position()) : std::nullopt;
        };
        const auto updateLine = [&](TableOverlayLine& line) {
            line.setStartSpriteMask(place(markBefore));
            line.setEndSpriteMask(place(mark));
            line.updateLine(timestep);
            line.updateLineProperties(lineSpeedOffset);
            // Comes last, so that the lengths it reads are those after this frame's updateLine().
            applyLineLength(segment, line, is3DCamera);
        };
        updateLine(*segment.lineRenderer);
        if (segment.shadowLineRenderer) updateLine(*segment.shadowLineRenderer);
        // A segment without a visible mark resets this to null, so the next line never takes its
        // start mask from a mark further back.
        markBefore = mark;
    }
}

void PreviewLine::applyLineLength(const Segment& segment, TableOverlayLine& line, bool is3DCamera) const {
    // A line that meets its mark runs to its full length with almost no fade, whatever longest
    // allows.
    if (segment.endsInMark) return line.setFadeParams(0.001f, 1, true, is3DCamera);
    // The lower bound keeps the divisions below from dividing by zero when the line has no length
    // yet.
    const float length = std::max(line.textureLineLength(), 0.01f);
    const float longest = segment.longest ? segment.longest->getCurrentLineLength() : length;
    // Both values are shares of the texture length. With a texture length of 2, a smooth length of
    // 1.5 and a longest of 1, the end is 1 / 2 = 0.5, and a fade distance of 0.05 becomes 0.025.
    // Without a longest, the texture length is the limit and the end is at most 1.
    const float end = std::min(line.smoothLineLength(), longest) / length;
    line.setFadeParams(std::min(settings.lineFadeDistance / length, 1.f), end, false, is3DCamera);
}
