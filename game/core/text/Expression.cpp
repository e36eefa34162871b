/*
 * Turns the text of a formula into a tree of nodes and works out the tree's value. A
 * recursive-descent parser reads from left to right with one position that only moves forward;
 * each reading method leaves it right behind what it has taken. Evaluation then walks the finished
 * tree and hands calls and parameters to the caller's answer function, so parsing needs no list of
 * known names. The two halves meet in a node's name: for an operator it holds the meaning, not the
 * spelling.
 */
#include "game/core/text/Expression.h"

#include <array>
#include <cctype>
#include <cmath>

#include "engine/base/Exception.h"
#include "engine/data/NumberText.h"

namespace {

using Value = Expression::Value;

// Formulas come from the server.
constexpr std::size_t longest = 1000;
// Limits the recursion through parentheses, arguments, signs and the branches of a conditional. A
// chain such as "1+1+1" isn't counted, as the loop in binary reads it, yet its tree grows one
// level to the left with each operator; only the length of the text bounds that.
constexpr int deepest = 64;

// Operators that bind alike, the weakest first. Longer ones stand before their beginnings.
struct Spelling {
    std::string_view text, meaning;
};
// The index is the level that binary descends through, so in "1 + 2 * 3" the product is read first
// and becomes the right operand of the sum. A new meaning needs its line in evaluateOperator too.
const std::array<std::vector<Spelling>, 6> levels{{
    {{"||", "||"}, {"or", "||"}},
    {{"&&", "&&"}, {"and", "&&"}},
    {{"==", "=="}, {"!=", "!="}, {"<>", "!="}, {"=", "=="}},
    {{"<=", "<="}, {">=", ">="}, {"<", "<"}, {">", ">"}},
    {{"+", "+"}, {"-", "-"}},
    {{"*", "*"}, {"/", "/"}, {"%", "%"}},
}};

class Parser {
public:
    explicit Parser(std::string_view text) : text(text) {}

    Expression parseAll() {
        Expression result = conditional();
        skipSpace();
        if (at != text.size()) fail();
        return result;
    }

private:
    // The position counts from 0, the message from 1. A failed take has already skipped the
    // blanks, so the place is that of the character that doesn't fit.
    [[noreturn]] void fail() const {
        throw Exception("\"" + std::string(text) + "\" isn't a formula from character " + std::to_string(at + 1) +
                        " on");
    }
    void skipSpace() {
        while (at < text.size() && std::isspace(static_cast<unsigned char>(text[at]))) ++at;
    }
    static bool isWordPart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }
    // Moves past the token only if it is there; otherwise just blanks are skipped, and the caller
    // can try another token.
    bool take(std::string_view token) {
        skipSpace();
        if (!text.substr(at).starts_with(token)) return false;
        const std::size_t end = at + token.size();
        // A token of letters must not end inside a longer word: "notReady" stays a name instead of
        // becoming "not" before "Ready".
        if (isWordPart(token.back()) && end < text.size() && isWordPart(text[end])) return false;  // "order"
        at = end;
        return true;
    }
    void expect(std::string_view token) {
        if (!take(token)) fail();
    }
    // The elements of an initializer list are const, so a plain {a, b} would copy whole subtrees;
    // this moves them.
    template<class... E>
    static std::vector<Expression> list(E... operands) {
        std::vector<Expression> all;
        (all.push_back(std::move(operands)), ...);
        return all;
    }
    // Reads something that stands inside something else.
    Expression nested(Expression (Parser::*read)()) {
        // After a throw the depth stays raised, which does no harm: parse makes a new Parser for
        // each text.
        if (++depth > deepest) throw Exception("a formula is nested more than " + std::to_string(deepest) + " deep");
        Expression inner = (this->*read)();
        --depth;
        return inner;
    }
    static Expression node(Expression::Kind kind, std::string_view name, std::vector<Expression> operands) {
        return {.kind = kind, .name = std::string(name), .value = {}, .operands = std::move(operands)};
    }

    static Expression literal(Value value) { return {Expression::Kind::literal, {}, value, {}}; }

    Expression conditional() {
        Expression condition = binary(0);
        if (!take("?")) return condition;
        // Read in a statement of its own, because function arguments have no fixed order of
        // evaluation and the ":" must come after this branch. Since both branches are conditionals
        // again, "a ? b : c ? d : e" groups as "a ? b : (c ? d : e)".
        Expression yes = nested(&Parser::conditional);
        expect(":");
        return node(Expression::Kind::conditional, "?",
                    list(std::move(condition), std::move(yes), nested(&Parser::conditional)));
    }
    Expression binary(std::size_t level) {
        if (level == levels.size()) return unary();
        // Operands come from the next tighter level, and the loop folds them to the left: "8 - 3 -
        // 2" becomes (8 - 3) - 2, which is 3.
        Expression left = binary(level + 1);
        while (const auto operation = takeOperator(level))
            left = node(Expression::Kind::binary, *operation, list(std::move(left), binary(level + 1)));
        return left;
    }
    std::optional<std::string_view> takeOperator(std::size_t level) {
        for (const Spelling& spelling : levels[level])
            if (take(spelling.text)) return spelling.meaning;
        return {};
    }
    Expression unary() {
        if (take("!") || take("not")) return node(Expression::Kind::unary, "!", list(nested(&Parser::unary)));
        if (take("-")) return node(Expression::Kind::unary, "-", list(nested(&Parser::unary)));
        return primary();
    }
    Expression primary() {
        // Parentheses leave no node of their own; they show only in the shape of the tree.
        if (take("(")) {
            Expression inner = nested(&Parser::conditional);
            expect(")");
            return inner;
        }
        if (take("[")) return node(Expression::Kind::parameter, upTo("]"), {});
        if (take("'")) return node(Expression::Kind::text, upTo("'"), {});
        skipSpace();
        const std::size_t start = at;
        while (at < text.size() && (isWordPart(text[at]) || text[at] == '.')) ++at;
        const std::string_view word = text.substr(start, at - start);
        if (word.empty()) fail();
        // The order decides what a word is: first true or false, then a number, and whatever is
        // left is a name, of a call if "(" follows.
        if (word == "true" || word == "false") return literal(word == "true");
        if (double number; parseNumber(word, number)) return literal(number);
        return take("(") ? node(Expression::Kind::call, word, arguments())
                         : node(Expression::Kind::parameter, word, {});
    }
    std::string_view upTo(std::string_view closing) {
        // Where the closing sign is missing, find gives npos; the minimum puts the position at the
        // end of the text, and expect fails there.
        const std::size_t start = at, end = at = std::min(text.find(closing, at), text.size());
        expect(closing);
        return text.substr(start, end - start);
    }
    std::vector<Expression> arguments() {
        std::vector<Expression> result;
        if (take(")")) return result;
        do {
            result.push_back(nested(&Parser::conditional));
        } while (take(","));
        expect(")");
        return result;
    }

    std::string_view text;
    std::size_t at = 0;
    int depth = 0;
};

// Nothing is converted between the two types: "1 && true" fails instead of taking 1 for true.
bool truth(const Value& value) {
    if (const bool* const known = std::get_if<bool>(&value)) return *known;
    throw Exception("a number stands where only true or false can");
}
double number(const Value& value) {
    if (const double* const known = std::get_if<double>(&value)) return *known;
    throw Exception("true or false stands where only a number can");
}

}  // namespace

Expression Expression::parse(std::string_view text) {
    if (text.size() > longest) throw Exception("a formula is longer than " + std::to_string(longest) + " characters");
    return Parser(text).parseAll();
}

Value Expression::evaluate(const Answer& answer) const {
    if (kind == Kind::literal) return value;
    if (kind == Kind::text) throw Exception("a text stands where only a number, true or false can");
    if (kind != Kind::call && kind != Kind::parameter) return evaluateOperator(answer);
    if (const auto known = answer(*this)) return *known;
    throw Exception("nobody knows \"" + name + "\"");
}

Value Expression::evaluateOperator(const Answer& answer) const {
    // Operands are evaluated on demand, so the branch not chosen and the right side of a settled
    // "||" or "&&" never reach the answer function, and unknown names in them don't fail.
    const auto operand = [&](std::size_t i) { return operands[i].evaluate(answer); };
    if (kind == Kind::conditional) return truth(operand(0)) ? operand(1) : operand(2);
    if (kind == Kind::unary) return name == "!" ? Value(!truth(operand(0))) : Value(-number(operand(0)));
    if (name == "||") return truth(operand(0)) || truth(operand(1));
    if (name == "&&") return truth(operand(0)) && truth(operand(1));
    // Variants of different types are unequal, so "true == 1" is false and no failure.
    if (name == "==") return operand(0) == operand(1);
    if (name == "!=") return operand(0) != operand(1);
    const double left = number(operand(0)), right = number(operand(1));
    if (name == "<") return left < right;
    if (name == "<=") return left <= right;
    if (name == ">") return left > right;
    if (name == ">=") return left >= right;
    if (name == "+") return left + right;
    if (name == "-") return left - right;
    if (name == "*") return left * right;
    // The remainder works on fractions and keeps the sign of the left side: "7.5 % 2" gives 1.5
    // and "-7 % 3" gives -1.
    return name == "/" ? left / right : std::fmod(left, right);
}

std::optional<int> Expression::firstArgument() const {
    if (operands.empty() || operands[0].kind != Kind::literal) return {};
    const double* const known = std::get_if<double>(&operands[0].value);
    // Keeps the cast below within the range of int. NaN differs even from itself and drops out at
    // the second test; infinity equals its floor but fails the third.
    if (!known || *known != std::floor(*known) || std::abs(*known) > 2147483647) return {};
    return static_cast<int>(*known);
}
