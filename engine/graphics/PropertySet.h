// Values for shaders under interned names: the base of materials, of the blocks that renderers carry, and of the
// globals.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Vec.h"

class Texture;
struct PropertyValue;  // see PropertyValue.h

// A name as a small number, the same for the whole run. From any thread.
using PropertyId = int;
PropertyId propertyId(std::string_view name);
const std::string& propertyName(PropertyId id);

class PropertySet {
public:
    PropertySet();
    PropertySet(const PropertySet& other);
    PropertySet& operator=(const PropertySet& other);
    virtual ~PropertySet();

    void setFloat(PropertyId id, float value);
    void setInt(PropertyId id, int value);
    void setVector(PropertyId id, Vec4 value);
    void setColor(PropertyId id, Color value);
    void setMatrix(PropertyId id, const Matrix4& value);
    void setTexture(PropertyId id, std::shared_ptr<Texture> value);
    void setFloatArray(PropertyId id, std::vector<float> value);
    void setVectorArray(PropertyId id, std::vector<Vec4> value);
    void setMatrixArray(PropertyId id, std::vector<Matrix4> value);

    // Zero, black, none or an empty list when there is no such value. Floats and whole numbers, and vectors and
    // colours, may be read as one another.
    float getFloat(PropertyId id) const;
    int getInt(PropertyId id) const;
    Vec4 getVector(PropertyId id) const;
    Color getColor(PropertyId id) const;
    std::shared_ptr<Texture> getTexture(PropertyId id) const;  // none for a released one
    std::vector<Vec4> getVectorArray(PropertyId id) const;

    bool has(PropertyId id) const { return find(id) != nullptr; }
    void remove(PropertyId id);
    void clear();
    bool isEmpty() const;

    // A material also answers with the defaults of its shader.
    virtual const PropertyValue* find(PropertyId id) const { return findOwn(id); }
    const PropertyValue* findOwn(PropertyId id) const;

    struct Entry;
    const std::vector<Entry>& all() const { return entries; }  // in order of their ids

private:
    void set(PropertyId id, PropertyValue value);
    std::vector<Entry> entries;
};

// What every shader sees that finds no nearer value.
PropertySet& globalProperties();
void setGlobalKeyword(std::string_view name, bool on);
bool isGlobalKeywordOn(std::string_view name);
