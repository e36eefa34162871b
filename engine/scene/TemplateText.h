// The text of a template as lines and blocks: what stands deeper belongs to the line above it.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Exception.h"

struct TemplateProblem {
    int line;
    std::string text;
};

// Names the file and the line of every mistake, one on each line of the message.
class TemplateError : public Exception {
public:
    TemplateError(const std::string& file, std::vector<TemplateProblem> problems);
    const std::vector<TemplateProblem> problems;
};

struct TemplateLine {
    int number = 0;
    std::string text;  // without comments; an open bracket takes in the lines up to its end
    std::vector<TemplateLine> below;
};

// Throws a TemplateProblem.
std::vector<TemplateLine> readTemplateLines(std::string_view text);

// Reads words and values from the front of a line.
class TemplateCursor {
public:
    explicit TemplateCursor(std::string_view text) : rest(text) { skipBlanks(); }
    bool atEnd() const { return rest.empty(); }
    // Steps over this mark if it comes next, with the blanks behind it.
    bool take(std::string_view mark);
    bool isNext(std::string_view mark) const { return rest.starts_with(mark); }
    // Up to a blank, "=" or "->"; quotes and brackets are kept whole.
    std::string_view word() { return token(true); }
    // Up to a blank; quotes and brackets are kept whole.
    std::string_view value() { return token(false); }

private:
    std::string_view token(bool isWord);
    void skipBlanks();
    std::string_view rest;
};

// "Close Button" without its quotes.
std::string_view withoutQuotes(std::string_view text);
