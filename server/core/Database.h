// The server's one SQLite file. Statements are literals and all values are bound, so no input can change what one does.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

struct Sql {
    consteval Sql(const char* literal) : text(literal) {}
    const char* text;
};

class Database {
public:
    using Value = std::variant<std::monostate, std::int64_t, std::string_view>;
    using Values = std::initializer_list<Value>;

    struct Row {
        const std::string& text(std::size_t column) const { return cells.at(column).text; }
        std::int64_t number(std::size_t column) const { return cells.at(column).number; }

        struct Cell {
            std::int64_t number = 0;
            std::string text;
        };
        std::vector<Cell> cells;
    };

    // Without a path it lives in memory. A file that isn't a sound database of this server is left as it is, and
    // named in the exception.
    explicit Database(const std::string& path = "");
    ~Database();

    std::vector<Row> rows(Sql sql, Values values = {});
    std::optional<Row> row(Sql sql, Values values = {});
    void run(Sql sql, Values values = {}) { rows(sql, values); }

    // Counts every row that was ever written.
    std::int64_t changes() const;
    // Takes back what was begun and not committed, if anything.
    void rollBack() noexcept;

private:
    struct Close {
        void operator()(sqlite3* connection) const;
        void operator()(sqlite3_stmt* statement) const;
    };

    void open(const std::string& path);
    void verify();
    sqlite3_stmt& prepared(Sql sql);
    void check(int status) const;

    std::unique_ptr<sqlite3, Close> connection;
    std::unordered_map<const char*, std::unique_ptr<sqlite3_stmt, Close>> statements;
};

}  // namespace server
