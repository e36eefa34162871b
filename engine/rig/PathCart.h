// Moves its object along a path, facing ahead. It stops at the end, unless the path is looped.
#pragma once
#include "engine/motion/Path.h"
#include "engine/scene/Component.h"

class PathCart : public Component {
public:
    static void describe(TypeDescription<PathCart>& type);

    // In the space of the object's parent.
    const Path& path() const { return way; }
    void setPath(Path path);
    // The way from the beginning, up to the path's length.
    float position() const { return travelled; }
    void setPosition(float position);

    float speed = 1;  // in game time; backwards when negative

protected:
    void onFrame() override;

private:
    void place();
    Path way;
    float travelled = 0;
};
