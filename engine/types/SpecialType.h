// For the sources that define text forms of SpecialType: each specialises SpecialForm and then instantiates the type.
#pragma once
#include "engine/types/JsonReader.h"
#include "engine/types/JsonWriter.h"
#include "engine/types/ValueTypes.h"

// static void read(T&, JsonReader&);   static void write(const T&, JsonWriter&);   static std::string title();
template<class T>
struct SpecialForm;

template<class T>
void SpecialType<T>::read(void* value, JsonReader& in) const {
    SpecialForm<T>::read(*static_cast<T*>(value), in);
}
template<class T>
void SpecialType<T>::write(const void* value, JsonWriter& out) const {
    SpecialForm<T>::write(*static_cast<const T*>(value), out);
}
template<class T>
void SpecialType<T>::copy(void* to, const void* from, const Copier&) const {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}
template<class T>
bool SpecialType<T>::same(const void* a, const void* b) const {
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}
template<class T>
std::string SpecialType<T>::title() const {
    return SpecialForm<T>::title();
}
