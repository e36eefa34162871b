// Small formulas that the server sends, such as "clearTargets(3) && !maxShots(5)". The caller gives names their
// meaning.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class Expression {
public:
    using Value = std::variant<bool, double>;
    enum class Kind { literal, text, parameter, call, unary, binary, conditional };
    // Gets calls and parameters; none for a name that it doesn't know.
    using Answer = std::function<std::optional<Value>(const Expression& asked)>;

    Kind kind = Kind::literal;
    std::string name;  // of a call or parameter, the operator, or a text, which only a call can take
    Value value;       // of a literal
    std::vector<Expression> operands;

    // Fails with the place of the first thing that it doesn't understand.
    static Expression parse(std::string_view text);
    Value evaluate(const Answer& answer) const;
    // The first argument of a call, when it is a whole number.
    std::optional<int> firstArgument() const;

private:
    Value evaluateOperator(const Answer& answer) const;
};
