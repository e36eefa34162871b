// The one base of all failures. Promises and tasks store and pass on the very object that was thrown.
#pragma once
#include <exception>
#include <string>

class Exception : public std::exception {
public:
    explicit Exception(std::string message, std::exception_ptr inner = {})
        : text(std::move(message)), cause(std::move(inner)) {}

    const std::string& message() const { return text; }
    // The failure that led to this one, or none.
    std::exception_ptr inner() const { return cause; }
    const char* what() const noexcept override { return text.c_str(); }

private:
    std::string text;
    std::exception_ptr cause;
};

// Ends whatever was cancelled. It is never reported: nothing went wrong.
class CancelledException : public Exception {
public:
    CancelledException() : Exception("cancelled") {}
};

// The stored failure as a T or a subclass of it, else null. The pointer lives as long as the stored failure.
template<class T>
const T* failureAs(const std::exception_ptr& failure) {
    if (!failure) return nullptr;
    try {
        std::rethrow_exception(failure);
    } catch (const T& found) {
        return &found;
    } catch (...) {
        return nullptr;
    }
}

// The failure's own text; "failed without a reason" for an empty pointer, which is legal.
std::string describeFailure(const std::exception_ptr& failure);
