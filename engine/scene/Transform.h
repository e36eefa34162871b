// Where an object is: its pose under its parent, and in the world.
#pragma once
#include "engine/math/Matrix4.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

enum class Space { world, local };

// A world position or rotation that was set reads back bit for bit until the object or an ancestor is moved: every shot
// starts from these floats on two machines.
class Transform : public Component {
public:
    static void describe(TypeDescription<Transform>& type);

    Vec3 position() const;
    Quat rotation() const;
    Vec3 eulerAngles() const { return ::eulerAngles(rotation()); }
    Vec3 worldScale() const;
    Vec3 localPosition() const { return local.position; }
    Quat localRotation() const { return local.rotation; }
    Vec3 localEulerAngles() const { return ::eulerAngles(local.rotation); }
    Vec3 localScale() const { return local.scale; }

    // Rotations are normalised; one whose length is right but for rounding keeps its bits.
    void setPosition(Vec3 position);
    void setRotation(Quat rotation);
    void setEulerAngles(Vec3 degrees) { setRotation(euler(degrees)); }
    virtual void setLocalPosition(Vec3 position);
    void setLocalRotation(Quat rotation);
    void setLocalEulerAngles(Vec3 degrees) { setLocalRotation(euler(degrees)); }
    void setLocalScale(Vec3 scale);
    void reset();

    Vec3 forward() const { return rotation() * Vec3::forward(); }
    Vec3 up() const { return rotation() * Vec3::up(); }
    Vec3 right() const { return rotation() * Vec3::right(); }
    void setForward(Vec3 direction) { setRotation(lookRotation(direction)); }
    void setUp(Vec3 direction) { setRotation(fromToRotation(Vec3::up(), direction)); }

    void lookAt(Vec3 point, Vec3 up = Vec3::up());
    void rotate(Vec3 degrees, Space space = Space::local);

    Vec3 toWorldPoint(Vec3 point) const;
    Vec3 toLocalPoint(Vec3 point) const;
    Vec3 toWorldDirection(Vec3 direction) const { return rotation() * direction; }
    Vec3 toLocalDirection(Vec3 direction) const { return inverse(rotation()) * direction; }

    // Grows with every change of the world pose: whoever derives something from it compares this.
    unsigned version() const { return changes; }

    Matrix4 toWorld() const { return pose(position(), rotation(), worldScale()); }

protected:
    virtual void parentChanged() {}
    virtual void copyPlace(const Transform& other) { local = other.local; }
    // Takes the place of a plain one, with its local pose.
    virtual void replace(const Transform& plain) { local = plain.local; }
    void changed();  // the world pose of this object and all below it is out of date
    Transform* parentTransform() const;

private:
    friend class Object;
    friend class SceneLife;
    friend class TreeCopy;
    struct Pose {
        Vec3 position;
        Quat rotation;
        Vec3 scale = Vec3::one();
    };
    void update() const;
    // After a turn or a change of size: neither moves the object itself, so what was set keeps its bits.
    void changedInPlace(bool isTurned);
    // After a change of parent: keeps the bits of the world pose, or the local values.
    void moved(bool keepWorldPose, const Pose& worldBefore);

    Pose local;
    mutable Pose world;
    mutable bool isWorldKnown = false;
    unsigned changes = 0;
};
