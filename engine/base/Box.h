// A shared value of any type, or none: what a view is loaded with may be a record, a number, a promise or nothing.
#pragma once
#include <memory>
#include <type_traits>
#include <typeinfo>

class Box {
public:
    Box() = default;
    Box(std::nullptr_t) {}
    template<class T>
        requires(!std::is_same_v<std::remove_cvref_t<T>, Box>)
    Box(T&& value) : held(std::make_shared<Held<std::remove_cvref_t<T>>>(std::forward<T>(value))) {}

    explicit operator bool() const { return held != nullptr; }

    // The value as a T or a base class of it, shared by all copies of the box; null for any other type.
    template<class T>
    T* as() const {
        if (!held) return nullptr;
        if (held->type() == typeid(T)) return static_cast<T*>(held->value());
        if constexpr (std::is_class_v<T>) {
            // a handler is the one place where the language itself looks for a base class of an unknown type
            try {
                held->throwPointer();
            } catch (T* found) {
                return found;
            } catch (...) {
            }
        }
        return nullptr;
    }
    template<class T>
    bool is() const {
        return as<T>() != nullptr;
    }

private:
    struct Holder {
        virtual ~Holder() = default;
        virtual const std::type_info& type() const = 0;
        virtual void* value() = 0;
        [[noreturn]] virtual void throwPointer() = 0;
    };
    template<class T>
    struct Held final : Holder {
        template<class V>
        explicit Held(V&& value) : content(std::forward<V>(value)) {}
        const std::type_info& type() const override { return typeid(T); }
        void* value() override { return &content; }
        [[noreturn]] void throwPointer() override { throw &content; }
        T content;
    };
    std::shared_ptr<Holder> held;
};
