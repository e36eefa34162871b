// Large texts are read and written on a worker, so that the frame isn't held up. The value, or the failure, arrives on
// the main thread; the settings are kept until then.
#pragma once
#include "engine/async/Task.h"
#include "engine/types/Json.h"

using SharedJsonSettings = std::shared_ptr<const JsonSettings>;

template<class T>
Task<T> fromJsonAsync(std::string text, SharedJsonSettings settings, CancellationToken token = {}) {
    return runOnPool([text = std::move(text), settings] { return fromJson<T>(text, *settings); }, std::move(token));
}

// The value must not change until the text is there: hand over a copy, or a shared record that nobody writes to.
template<class T>
Task<std::string> toJsonAsync(T value, SharedJsonSettings settings, CancellationToken token = {}) {
    return runOnPool([value = std::move(value), settings] { return toJson(value, *settings); }, std::move(token));
}
