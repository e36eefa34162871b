// A class as the start-up graph knows it.
#pragma once
#include <string>
#include <typeinfo>

#include "game/core/text/ClassName.h"

class StartupType {
public:
    template<class T>
    static StartupType of() {
        return {typeid(T), &throwPointer<T>, &catches<T>};
    }

    std::string name() const { return shortClassName(*type); }
    // The same class, or one derives from the other.
    bool matches(const StartupType& other) const {
        return *type == *other.type || isBaseOf(other.throwIt) || other.isBaseOf(throwIt);
    }

private:
    using Throw = void (*)();
    StartupType(const std::type_info& type, Throw throwIt, bool (*isBaseOf)(Throw))
        : type(&type), throwIt(throwIt), isBaseOf(isBaseOf) {}

    // The language itself knows at run time only one way to ask whether a class derives from another one, without an
    // object of it: a handler for pointers to the base catches pointers to the derived class.
    template<class T>
    static void throwPointer() {
        throw static_cast<T*>(nullptr);
    }
    template<class T>
    static bool catches(Throw throwIt) {
        try {
            throwIt();
        } catch (T*) {
            return true;
        } catch (...) {
        }
        return false;
    }

    const std::type_info* type;
    Throw throwIt;
    bool (*isBaseOf)(Throw);
};
