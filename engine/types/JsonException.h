// A text that can't be read: says where, what was expected and what there is to choose from.
#pragma once
#include "engine/base/Exception.h"

class JsonException : public Exception {
public:
    // `source` is a file name or says what text it is; `path` leads to the value: items[1].mode
    JsonException(const std::string& source, int line, std::string path, const std::string& problem,
                  std::exception_ptr inner = {})
        : Exception(source + ":" + std::to_string(line) + ": " + (path.empty() ? "" : path + ": ") + problem,
                    std::move(inner)),
          lineNumber(line),
          place(std::move(path)),
          reason(problem) {}

    int line() const { return lineNumber; }
    const std::string& path() const { return place; }
    const std::string& problem() const { return reason; }  // without the place

private:
    int lineNumber;
    std::string place, reason;
};
