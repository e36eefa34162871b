/*
 * Turns the text of a template into a tree of lines by their depth. readTemplateLines asks a
 * LineReader for one line after the other, with comments gone and open brackets already joined,
 * and hangs it under the last shallower line. A TemplateCursor later takes such a line apart from
 * the front. Its results are views into the text it was given, so that text has to outlive them.
 * Mistakes in the text leave as a TemplateProblem with a line number; TemplateError puts a list of
 * them into one message.
 */
#include "engine/scene/TemplateText.h"

#include <algorithm>

namespace {

bool isBlank(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }

std::string listed(const std::string& file, const std::vector<TemplateProblem>& problems) {
    std::string all;
    for (const TemplateProblem& problem : problems) {
        if (!all.empty()) all += '\n';
        all += file + ':' + std::to_string(problem.line) + ": " + problem.text;
    }
    return all;
}

// Goes through the text once: takes out comments and joins what an open bracket holds together.
class LineReader {
public:
    explicit LineReader(std::string_view text) : text(text) {}

    // False at the end of the text. Lines that hold nothing but blanks or a comment are passed
    // over, so their depth doesn't matter to the blocks.
    bool next(TemplateLine& line, int& indent) {
        while (at < text.size()) {
            indent = 0;
            while (at < text.size() && (text[at] == ' ' || text[at] == '\t')) {
                if (text[at] == '\t') throw TemplateProblem{number, "indent with blanks, not with tabs"};
                ++indent;
                ++at;
            }
            // The number is taken before the body is read: a line that brackets stretch over
            // several keeps the number of its first. `below` is emptied as well.
            line = {number, "", {}};
            // At the start of a line any # begins a comment, even #204060; readBody wants blanks
            // around it. The line break stays for readBody to count.
            if (at < text.size() && text[at] == '#') skipToLineEnd();
            readBody(line.text);
            while (!line.text.empty() && isBlank(line.text.back())) line.text.pop_back();
            if (!line.text.empty()) return true;
        }
        return false;
    }

private:
    void skipToLineEnd() { at = std::min(text.find('\n', at), text.size()); }

    void readBody(std::string& body) {
        // The closing brackets still due, innermost last: after "f([" it holds ")]", so the next
        // closing one has to be ].
        std::string open;
        int openLine = 0;
        for (; at < text.size(); ++at) {
            const char c = text[at];
            if (c == '"') {
                readQuoted(body);
                continue;
            }
            // "#204060" is a colour, "# a reference" a comment
            if (c == '#' && (at == 0 || isBlank(text[at - 1])) && (at + 1 == text.size() || isBlank(text[at + 1]))) {
                skipToLineEnd();
                if (at == text.size()) break;
            }
            // Read afresh, because after a comment `at` has moved to the line break while `c` is
            // still the #.
            if (text[at] == '\n') {
                ++number;
                // Inside brackets the line break goes into the body and reading continues on the
                // next line.
                if (open.empty()) {
                    ++at;
                    return;
                }
            }
            if (c == '(' || c == '[' || c == '{') {
                if (open.empty()) openLine = number;
                open += c == '(' ? ')' : c == '[' ? ']' : '}';
            } else if (c == ')' || c == ']' || c == '}') {
                if (open.empty() || open.back() != c)
                    throw TemplateProblem{number, std::string("there is no bracket that this ") + c + " could close"};
                open.pop_back();
            }
            body += text[at];
        }
        if (!open.empty())
            throw TemplateProblem{openLine, std::string("a bracket is never closed: ") + open.back() + " is missing"};
    }

    void readQuoted(std::string& body) {
        // Copies quotes and escapes as they stand. A backslash takes the next character along, so
        // \" doesn't end the text, and may carry `at` past the end. `at` is left on the closing
        // quote, which the caller's loop steps over.
        const std::size_t start = at++;
        while (at < text.size() && text[at] != '"' && text[at] != '\n') at += text[at] == '\\' ? 2 : 1;
        if (at >= text.size() || text[at] == '\n')
            throw TemplateProblem{number, "the text ends inside quotes; \\n is a line break, \\\" a quote"};
        body += text.substr(start, at + 1 - start);
    }

    std::string_view text;
    std::size_t at = 0;
    int number = 1;
};

}  // namespace

// The message is built before `given` is moved away, since the base class is initialised ahead of
// the member.
TemplateError::TemplateError(const std::string& file, std::vector<TemplateProblem> given)
    : Exception(listed(file, given)), problems(std::move(given)) {}

std::vector<TemplateLine> readTemplateLines(std::string_view text) {
    struct Block {
        int indent;
        std::vector<TemplateLine>* lines;
    };
    std::vector<TemplateLine> top;
    // The blocks that can still grow, deepest last. The pointers lead into vectors of lines, but a
    // vector grows only while it is the last block, when no deeper pointer into it is left that a
    // reallocation could break.
    std::vector<Block> open{{0, &top}};
    LineReader reader(text);
    TemplateLine line;
    for (int indent; reader.next(line, indent);) {
        if (indent > open.back().indent) {
            // A deeper block gets its first line at once, so only the top one can be empty here.
            if (open.back().lines->empty()) throw TemplateProblem{line.number, "the first line begins at the left"};
            open.push_back({indent, &open.back().lines->back().below});
        }
        while (indent < open.back().indent) open.pop_back();
        // With lines at 0 and 4 blanks, one at 2 closes the block at 4 and then doesn't match 0.
        if (indent != open.back().indent)
            throw TemplateProblem{line.number, "this line stands between two depths; lines above it begin after " +
                                                   std::to_string(open.back().indent) + " blanks"};
        open.back().lines->push_back(std::move(line));
    }
    return top;
}

void TemplateCursor::skipBlanks() {
    while (!rest.empty() && isBlank(rest.front())) rest.remove_prefix(1);
}

bool TemplateCursor::take(std::string_view mark) {
    if (!rest.starts_with(mark)) return false;
    rest.remove_prefix(mark.size());
    skipBlanks();
    return true;
}

// Stops at a mark without taking it: a word before "=" may be empty, and the caller has to take
// the "=" itself.
std::string_view TemplateCursor::token(bool isWord) {
    std::size_t end = 0;
    int depth = 0;
    for (bool isQuoted = false; end < rest.size(); ++end) {
        const char c = rest[end];
        if (isQuoted) {
            // Passes over the escaped character; `c` is the backslash, so the quotes stay open.
            if (c == '\\') ++end;
            isQuoted = c != '"';
            continue;
        }
        if (depth == 0 && (isBlank(c) || (isWord && (c == '=' || rest.substr(end).starts_with("->"))))) break;
        isQuoted = c == '"';
        if (c == '(' || c == '[' || c == '{') ++depth;
        if (c == ')' || c == ']' || c == '}') --depth;
    }
    // A backslash as the last character carries `end` one too far.
    end = std::min(end, rest.size());
    const std::string_view result = rest.substr(0, end);
    rest.remove_prefix(end);
    skipBlanks();
    return result;
}

// A single quote character is kept, hence the test of the size. Escapes inside are not resolved.
std::string_view withoutQuotes(std::string_view text) {
    if (text.size() < 2 || text.front() != '"' || text.back() != '"') return text;
    return text.substr(1, text.size() - 2);
}
