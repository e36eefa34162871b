#include "engine/queries/Shapes.h"

#include <algorithm>
#include <cmath>
#include <limits>

// A sphere that meets a shape is a point that meets the shape with its radius added. So every shape here is a core (a
// point, a segment or a box) with a radius around it. Inside, the numbers are doubles: positions on a table have errors
// near a tenth of the gap that decides whether two balls touch.
namespace {

constexpr double touchingGap = 0.000001;
constexpr double never = std::numeric_limits<double>::infinity();

struct Wide {
    double x = 0, y = 0, z = 0;

    Wide() = default;
    Wide(double x, double y, double z) : x(x), y(y), z(z) {}
    explicit Wide(Vec3 v) : x(v.x), y(v.y), z(v.z) {}
    Wide operator+(const Wide& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Wide operator-(const Wide& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Wide operator*(double s) const { return {x * s, y * s, z * s}; }
    Vec3 rounded() const { return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}; }
};

double dot(const Wide& a, const Wide& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
double length(const Wide& v) { return std::sqrt(dot(v, v)); }

struct Path {
    Wide origin, direction;
    Wide at(double distance) const { return origin + direction * distance; }
};

Path pathOf(const Ray& ray) {
    const Wide direction(ray.direction);
    return {Wide(ray.origin), direction * (1 / length(direction))};
}

struct Segment {
    Wide a, b;
    Wide closestTo(const Wide& p) const {
        const Wide way = b - a;
        const double squared = dot(way, way);
        return squared == 0 ? a : a + way * std::clamp(dot(p - a, way) / squared, 0.0, 1.0);
    }
};

// A box in its own space.
struct Core {
    Wide extents;
    Wide closestTo(const Wide& p) const {
        return {std::clamp(p.x, -extents.x, extents.x), std::clamp(p.y, -extents.y, extents.y),
                std::clamp(p.z, -extents.z, extents.z)};
    }
};

// The space in which a box stands upright around the origin.
class BoxSpace {
public:
    explicit BoxSpace(const OrientedBox& box) : center(box.center) {
        const double size = std::sqrt(static_cast<double>(dot(box.rotation, box.rotation)));
        const double x = box.rotation.x / size, y = box.rotation.y / size, z = box.rotation.z / size;
        const double w = box.rotation.w / size;
        right = {1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y)};
        up = {2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x)};
        forward = {2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)};
    }
    Wide directionIn(const Wide& d) const { return {dot(d, right), dot(d, up), dot(d, forward)}; }
    Wide directionOut(const Wide& d) const { return right * d.x + up * d.y + forward * d.z; }
    Wide pointIn(const Wide& p) const { return directionIn(p - center); }

private:
    Wide center, right, up, forward;
};

// The entries below count forwards only: `never` is a miss, and a path that starts inside has no entry.

double entryIntoSphere(const Path& path, const Wide& center, double radius) {
    const Wide way = center - path.origin;
    const double ahead = dot(way, path.direction);
    const Wide beside = way - path.direction * ahead;
    const double inside = radius * radius - dot(beside, beside);
    const double entry = ahead - std::sqrt(std::max(inside, 0.0));
    return inside < 0 || entry < 0 ? never : entry;
}

double entryIntoCapsule(const Path& path, const Segment& core, double radius) {
    const double ends = std::min(entryIntoSphere(path, core.a, radius), entryIntoSphere(path, core.b, radius));
    const Wide way = core.b - core.a;
    const double size = length(way);
    if (size == 0) return ends;
    // The tube between the ends, seen along its axis, is a circle.
    const Wide axis = way * (1 / size);
    const Wide across = path.direction - axis * dot(path.direction, axis);
    const double speed = length(across);
    if (speed < 1e-12) return ends;
    const Wide start = path.origin - core.a;
    const Path flat = {start - axis * dot(start, axis), across * (1 / speed)};
    const double tube = entryIntoSphere(flat, {}, radius) / speed;
    if (tube == never) return ends;
    const double along = dot(path.at(tube) - core.a, axis);
    return along >= 0 && along <= size ? std::min(tube, ends) : ends;
}

struct BoxEntry {
    double distance = never;
    Wide face;  // the normal of the face that is met
};

BoxEntry entryIntoBox(const Path& path, const Wide& extents) {
    double enter = -never, leave = never;
    Wide face;
    const auto cut = [&](double origin, double direction, double extent, const Wide& axis) {
        if (direction == 0) return std::fabs(origin) <= extent;
        const double side = direction > 0 ? -1 : 1;  // of the face that the path meets first
        const double in = (side * extent - origin) / direction, out = (-side * extent - origin) / direction;
        if (in > enter) {
            enter = in;
            face = axis * side;
        }
        leave = std::min(leave, out);
        return true;
    };
    const bool meets = cut(path.origin.x, path.direction.x, extents.x, {1, 0, 0}) &&
                       cut(path.origin.y, path.direction.y, extents.y, {0, 1, 0}) &&
                       cut(path.origin.z, path.direction.z, extents.z, {0, 0, 1}) && enter <= leave && enter >= 0;
    return meets ? BoxEntry{enter, face} : BoxEntry();
}

// The squared distance from a box along a path is a chain of parabolas: it changes where the path crosses one of the
// planes of the faces. The first one that comes down to the squared radius has the entry.
double entryIntoRoundedBox(const Path& path, const Wide& extents, double radius) {
    struct Axis {
        double origin, direction, extent;
        double enter = -never, leave = never;  // between these two the path is beside the box
    };
    Axis axes[] = {{path.origin.x, path.direction.x, extents.x},
                   {path.origin.y, path.direction.y, extents.y},
                   {path.origin.z, path.direction.z, extents.z}};
    for (Axis& axis : axes) {
        if (axis.direction != 0) {
            const double reach = std::copysign(axis.extent, axis.direction);
            axis.enter = (-reach - axis.origin) / axis.direction;
            axis.leave = (reach - axis.origin) / axis.direction;
        } else if (std::fabs(axis.origin) > axis.extent) {
            axis.enter = never;
        }
    }
    for (double start = 0; start < never;) {
        double end = never, a = 0, b = 0, c = -radius * radius;
        for (const Axis& axis : axes) {
            const bool isBefore = start < axis.enter;
            if (isBefore || start >= axis.leave) {
                const double heading = axis.direction != 0 ? axis.direction : -axis.origin;
                const double gap = axis.origin - std::copysign(axis.extent, isBefore ? -heading : heading);
                a += axis.direction * axis.direction;
                b += axis.direction * gap;
                c += gap * gap;
            }
            if (isBefore)
                end = std::min(end, axis.enter);
            else if (start < axis.leave)
                end = std::min(end, axis.leave);
        }
        const double root = b * b - a * c;
        if (a > 0 && root >= 0) {
            const double entry = (-b - std::sqrt(root)) / a;
            if (entry <= end && -b + std::sqrt(root) >= a * start) return std::max(entry, start);
        }
        if (a > 0 && b + a * start >= 0) return never;  // from here on it only moves away
        start = end;
    }
    return never;
}

bool isReached(double distance, float maxDistance) { return distance < never && distance <= maxDistance; }

Contact contactAt(const Wide& center, double distance, const Wide& normal, double radius) {
    return {true, (center - normal * radius).rounded(), normal.rounded(), static_cast<float>(distance)};
}

double distanceBetween(const Segment& one, const Segment& other) {
    // The nearest points of two lines, held inside the first segment; the other segment's nearest point to that, and
    // back again, ends on the nearest pair.
    const Wide u = one.b - one.a, v = other.b - other.a, between = one.a - other.a;
    const double uu = dot(u, u), uv = dot(u, v), vv = dot(v, v);
    const double area = uu * vv - uv * uv;
    const double share = area > 1e-12 * uu * vv ? (uv * dot(v, between) - vv * dot(u, between)) / area : 0;
    const Wide start = one.a + u * std::clamp(share, 0.0, 1.0);
    const Wide across = other.closestTo(start);
    return length(one.closestTo(across) - across);
}

double distanceBetween(const Segment& segment, const Core& box) {
    // The distance falls up to the nearest point and rises behind it: halve towards that.
    const Wide way = segment.b - segment.a;
    double low = 0, high = 1;
    for (int i = 0; i < 60; ++i) {
        const double middle = (low + high) / 2;
        const Wide p = segment.a + way * middle;
        (dot(p - box.closestTo(p), way) < 0 ? low : high) = middle;
    }
    const Wide p = segment.a + way * high;
    return length(p - box.closestTo(p));
}

Segment coreOf(const Capsule& capsule) { return {Wide(capsule.a), Wide(capsule.b)}; }
Capsule asCapsule(const Sphere& sphere) { return {sphere.center, sphere.center, sphere.radius}; }
Wide extentsOf(const OrientedBox& box) {
    return {std::fabs(box.extents.x), std::fabs(box.extents.y), std::fabs(box.extents.z)};
}

}  // namespace

Contact cast(const Ray& ray, float radius, float maxDistance, const Sphere& shape) {
    if (ray.direction == Vec3()) return {};
    const Path path = pathOf(ray);
    const Wide middle(shape.center), way = middle - path.origin;
    const double reach = static_cast<double>(shape.radius) + radius, free = reach + touchingGap;
    if (dot(way, way) < free * free) return {};
    const double distance = entryIntoSphere(path, middle, reach);
    if (!isReached(distance, maxDistance)) return {};
    const Wide center = path.at(distance), out = center - middle;
    return contactAt(center, distance, out * (1 / length(out)), radius);
}

Contact cast(const Ray& ray, float radius, float maxDistance, const Capsule& shape) {
    if (ray.direction == Vec3()) return {};
    const Path path = pathOf(ray);
    const Segment core = coreOf(shape);
    const double reach = static_cast<double>(shape.radius) + radius;
    if (length(path.origin - core.closestTo(path.origin)) - reach < touchingGap) return {};
    const double distance = entryIntoCapsule(path, core, reach);
    if (!isReached(distance, maxDistance)) return {};
    const Wide center = path.at(distance), out = center - core.closestTo(center);
    return contactAt(center, distance, out * (1 / length(out)), radius);
}

Contact cast(const Ray& ray, float radius, float maxDistance, const OrientedBox& shape) {
    if (ray.direction == Vec3()) return {};
    const Path path = pathOf(ray);
    const BoxSpace space(shape);
    const Path inside = {space.pointIn(path.origin), space.directionIn(path.direction)};
    const Core core = {extentsOf(shape)};
    if (length(inside.origin - core.closestTo(inside.origin)) - radius < touchingGap) return {};
    const BoxEntry entry = radius == 0 ? entryIntoBox(inside, core.extents)
                                       : BoxEntry{entryIntoRoundedBox(inside, core.extents, radius), {}};
    if (!isReached(entry.distance, maxDistance)) return {};
    const Wide center = inside.at(entry.distance), out = center - core.closestTo(center);
    const Wide normal = length(out) > 1e-9 ? out * (1 / length(out)) : entry.face;
    return contactAt(path.at(entry.distance), entry.distance, space.directionOut(normal), radius);
}

bool overlaps(const Sphere& a, const Sphere& b) { return overlaps(asCapsule(a), asCapsule(b)); }
bool overlaps(const Sphere& a, const Capsule& b) { return overlaps(asCapsule(a), b); }
bool overlaps(const Sphere& a, const OrientedBox& b) { return overlaps(asCapsule(a), b); }
bool overlaps(const Capsule& a, const Sphere& b) { return overlaps(a, asCapsule(b)); }

bool overlaps(const Capsule& a, const Capsule& b) {
    const double reach = static_cast<double>(a.radius) + b.radius;
    return distanceBetween(coreOf(a), coreOf(b)) - reach < -touchingGap;
}

bool overlaps(const Capsule& a, const OrientedBox& b) {
    const BoxSpace space(b);
    const Segment core = {space.pointIn(Wide(a.a)), space.pointIn(Wide(a.b))};
    return distanceBetween(core, Core{extentsOf(b)}) - a.radius < -touchingGap;
}
