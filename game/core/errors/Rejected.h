#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "engine/base/Exception.h"

// A promise that has failed already.
template<class T = void, class Failure = Exception>
Promise<T> rejectedWith(std::string message) {
    return Promise<T>::rejected(std::make_exception_ptr(Failure(std::move(message))));
}
