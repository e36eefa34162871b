// Values for shaders under interned names: the base of materials, of the blocks that renderers carry, and of the
// globals.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Vec.h"

class Texture;

// A name as a small number, the same for the whole run. From any thread.
using PropertyId = int;
PropertyId propertyId(std::string_view name);
const std::string& propertyName(PropertyId id);

using PropertyValue = std::variant<float, int, Vec4, Color, Matrix4, std::shared_ptr<Texture>, std::vector<float>,
                                   std::vector<Vec4>, std::vector<Matrix4>>;

class PropertySet {
public:
    virtual ~PropertySet() = default;

    void setFloat(PropertyId id, float value) { set(id, value); }
    void setInt(PropertyId id, int value) { set(id, value); }
    void setVector(PropertyId id, Vec4 value) { set(id, value); }
    void setColor(PropertyId id, Color value) { set(id, value); }
    void setMatrix(PropertyId id, const Matrix4& value) { set(id, value); }
    void setTexture(PropertyId id, std::shared_ptr<Texture> value) { set(id, std::move(value)); }
    void setFloatArray(PropertyId id, std::vector<float> value) { set(id, std::move(value)); }
    void setVectorArray(PropertyId id, std::vector<Vec4> value) { set(id, std::move(value)); }
    void setMatrixArray(PropertyId id, std::vector<Matrix4> value) { set(id, std::move(value)); }

    // Zero, black, none or an empty list when there is no such value. Floats and whole numbers, and vectors and
    // colours, may be read as one another.
    float getFloat(PropertyId id) const;
    int getInt(PropertyId id) const;
    Vec4 getVector(PropertyId id) const;
    Color getColor(PropertyId id) const;
    Matrix4 getMatrix(PropertyId id) const;
    std::shared_ptr<Texture> getTexture(PropertyId id) const;  // none for a released one
    std::vector<float> getFloatArray(PropertyId id) const;
    std::vector<Vec4> getVectorArray(PropertyId id) const;
    std::vector<Matrix4> getMatrixArray(PropertyId id) const;

    bool has(PropertyId id) const { return find(id) != nullptr; }
    void remove(PropertyId id);
    void clear() { entries.clear(); }
    bool isEmpty() const { return entries.empty(); }

    // A material also answers with the defaults of its shader.
    virtual const PropertyValue* find(PropertyId id) const { return findOwn(id); }
    const PropertyValue* findOwn(PropertyId id) const;

    struct Entry {
        PropertyId id;
        PropertyValue value;
        bool operator==(const Entry&) const = default;
    };
    const std::vector<Entry>& all() const { return entries; }  // in order of their ids

private:
    void set(PropertyId id, PropertyValue value);
    std::vector<Entry> entries;
};

// What every shader sees that finds no nearer value.
PropertySet& globalProperties();
void setGlobalKeyword(std::string_view name, bool on);
bool isGlobalKeywordOn(std::string_view name);
