// Collects the shader values that an object changes during a frame and hands them to its renderers once, at the end of
// it. Values stay: every push carries all that were ever set.
#pragma once
#include "engine/graphics/PropertySet.h"
#include "engine/scene/Component.h"

class BasePropertyBlockController : public Component {
public:
    static void describe(TypeDescription<BasePropertyBlockController>& type);

    // The push may wait for `allowFrameDelay` frames; the earliest one asked for counts.
    void setColor(PropertyId id, Color value, int allowFrameDelay = 0);
    void setInt(PropertyId id, int value, int allowFrameDelay = 0);
    void setFloat(PropertyId id, float value, int allowFrameDelay = 0);
    void setFloatArray(PropertyId id, std::vector<float> value, int allowFrameDelay = 0);
    void setVector(PropertyId id, Vec3 value, int allowFrameDelay = 0);
    void setVector(PropertyId id, Vec4 value, int allowFrameDelay = 0);
    void setVectorArray(PropertyId id, std::vector<Vec4> value, int allowFrameDelay = 0);
    void setMatrix(PropertyId id, const Matrix4& value, int allowFrameDelay = 0);
    void setMatrixArray(PropertyId id, std::vector<Matrix4> value, int allowFrameDelay = 0);
    void setTexture(PropertyId id, std::shared_ptr<Texture> value, int allowFrameDelay = 0);  // none changes nothing
    void setTextureScale(PropertyId id, Vec2 value, int allowFrameDelay = 0);
    void setUpdateDelay(int allowFrameDelay);

    float getFloat(PropertyId id) const { return values.getFloat(id); }
    PropertySet& block() { return values; }

protected:
    virtual void applyPropertyBlock() = 0;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::last; }
    void onDestroy() override { values.clear(); }

private:
    PropertySet values;
    bool hasUpdate = false;
    int framesUntilUpdate = 0;
};
