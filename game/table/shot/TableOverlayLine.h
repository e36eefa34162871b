// One piece of a preview line on the cloth, or its shadow.
#pragma once
#include <span>

#include "game/table/shot/BaseTableOverlay.h"
#include "game/table/shot/SimLineCache.h"

class LineRenderer;
class Material;

class TableOverlayLine : public BaseTableOverlay {
public:
    static void describe(TypeDescription<TableOverlayLine>& type);

    void setColor(Color color) override {
        if (!isShadow) tint = color;
    }
    void setMaterial(const std::shared_ptr<Material>& material);
    void setWidth(float width);
    void setPositions(std::span<const Vec3> positions, std::optional<Vec3> collisionPoint);
    void clearPositionCache();

    // The line's own length, and the one that follows it smoothly.
    float textureLineLength() const { return cache.totalLineLength(); }
    float smoothLineLength() const { return smoothLength; }
    void updateLine(float timestep);

    void setStartSpriteMask(std::optional<Vec3> position);  // the line leaves out what lies below a sprite
    void setEndSpriteMask(std::optional<Vec3> position);
    // Shares of the length: where the line has faded out, and how long it takes for that.
    void setFadeParams(float endFadeWidth, float lineEnd, bool hasSprite, bool is3DCamera);
    void updateLineProperties(float lineSpeedOffset);

private:
    LineRenderer& line() const;
    void setMask(int property, std::optional<Vec3> position);

    SimLineCache cache;
    bool isFirstSegment = false;
    bool isShadow = false;  // lies on the cloth where the ball flies
    Color tint = Color::white();
    float smoothLength = 0;
};
