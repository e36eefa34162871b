/*
 * Holds the SQLite connection and turns results and errors into plain rows and exceptions. Opening
 * inspects the file first and creates the tables only once it has passed. Queries through `row`
 * and `run` end in `rows`, which takes a cached statement, binds the values, steps it to its end
 * and copies the cells out, so a result outlives the next use of its statement. Statuses go to
 * `check`, which throws.
 */
#include "server/core/Database.h"

#include <cerrno>
#include <sqlite3.h>

#include "engine/base/Log.h"
#include "server/core/Refusal.h"

namespace server {

namespace {

// The schema writes this number as a literal too, so both have to change together.
constexpr int version = 1;

// Runs at every start, so a new table needs no new version. Times are microseconds since 1970.
constexpr const char* schema = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = NORMAL;
    BEGIN;
    CREATE TABLE IF NOT EXISTS documents(kind TEXT, id TEXT, due INTEGER, written INTEGER, json TEXT,
                                         PRIMARY KEY(kind, id));
    CREATE INDEX IF NOT EXISTS documentsByDue ON documents(due) WHERE due IS NOT NULL;
    CREATE TABLE IF NOT EXISTS answers(user TEXT, commandId TEXT, written INTEGER, result TEXT,
                                       PRIMARY KEY(user, commandId));
    CREATE TABLE IF NOT EXISTS identities(network TEXT, id TEXT, user TEXT, PRIMARY KEY(network, id));
    CREATE INDEX IF NOT EXISTS identitiesByUser ON identities(user);
    CREATE TABLE IF NOT EXISTS chat(id INTEGER PRIMARY KEY AUTOINCREMENT, channel TEXT, user TEXT, written INTEGER,
                                    json TEXT);
    CREATE INDEX IF NOT EXISTS chatByChannel ON chat(channel);
    CREATE TABLE IF NOT EXISTS pictures(id TEXT PRIMARY KEY, owner TEXT, png BLOB);
    PRAGMA user_version = 1;
    COMMIT;
)";

struct Bind {
    int operator()(std::monostate) const { return sqlite3_bind_null(statement, place); }
    int operator()(std::int64_t number) const { return sqlite3_bind_int64(statement, place, number); }
    // SQLITE_STATIC makes no copy, so the text must live until the statement has been stepped. A
    // null pointer would bind NULL, hence the "" for an empty view.
    int operator()(std::string_view text) const {
        return sqlite3_bind_text64(statement, place, text.empty() ? "" : text.data(), text.size(), SQLITE_STATIC,
                                   SQLITE_UTF8);
    }
    sqlite3_stmt* statement;
    int place;
};

Database::Row currentRow(sqlite3_stmt* statement) {
    Database::Row row;
    row.cells.resize(sqlite3_column_count(statement));
    for (int column = 0; Database::Row::Cell& cell : row.cells) {
        // NULL fills neither member, so it reads as 0 and as empty text: `max(written)` of an
        // empty table gives 0.
        if (sqlite3_column_type(statement, column) == SQLITE_INTEGER) {
            cell.number = sqlite3_column_int64(statement, column);
        } else if (const void* bytes = sqlite3_column_blob(statement, column)) {
            cell.text.assign(static_cast<const char*>(bytes), sqlite3_column_bytes(statement, column));
        }
        ++column;
    }
    return row;
}

}  // namespace

void Database::Close::operator()(sqlite3* connection) const { sqlite3_close_v2(connection); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const std::string& path) {
    try {
        open(path.empty() ? ":memory:" : path);
    } catch (const Exception& failure) {
        throw Exception("The database " + path + " can't be used and is left as it is: " + failure.message() + ".");
    }
}

Database::~Database() = default;

void Database::open(const std::string& path) {
    sqlite3* opened = nullptr;
    const int status =
        sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI, nullptr);
    // Kept before the check, since a failed open usually leaves a handle too, which has the
    // error's text and must be closed.
    connection.reset(opened);
    check(status);
    sqlite3_db_config(opened, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);  // closing a refused file writes nothing
    verify();
    sqlite3_db_config(opened, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
    check(sqlite3_exec(opened, schema, nullptr, nullptr, nullptr));
}

void Database::verify() {
    const std::int64_t found = row("PRAGMA user_version")->number(0);
    if (found > version) throw Exception("a newer server wrote it");
    // A new file has version 0 and no tables. Version 0 with a table in it was made by somebody
    // else.
    if (found < 1 && row("SELECT 1 FROM sqlite_master")) throw Exception("it belongs to another program");
    if (row("PRAGMA quick_check(1)")->text(0) != "ok") throw Exception("it is damaged");
}

std::vector<Database::Row> Database::rows(Sql sql, Values values) {
    // The statement stays in the cache. It is reset on every way out, exceptions included, so that
    // it ends its read and can run again.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> statement(&prepared(sql), sqlite3_reset);
    // A reset keeps the old values, and a place that is not bound now would reuse them.
    sqlite3_clear_bindings(statement.get());
    for (int place = 1; const Value& value : values) check(std::visit(Bind{statement.get(), place++}, value));
    std::vector<Row> found;
    int status;
    while ((status = sqlite3_step(statement.get())) == SQLITE_ROW) found.push_back(currentRow(statement.get()));
    // The normal end is SQLITE_DONE, which `check` would take for an error.
    if (status != SQLITE_DONE) check(status);
    return found;
}

std::optional<Database::Row> Database::row(Sql sql, Values values) {
    // Runs to the end even if only the first row is wanted, so a query with many matches needs its
    // own LIMIT.
    std::vector<Row> found = rows(sql, values);
    if (found.empty()) return std::nullopt;
    return std::move(found.front());
}

std::int64_t Database::changes() const { return sqlite3_total_changes64(connection.get()); }

void Database::rollBack() noexcept {
    // After some errors SQLite has already rolled back by itself, and then there is nothing to
    // take back.
    if (!sqlite3_get_autocommit(connection.get()))
        sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

sqlite3_stmt& Database::prepared(Sql sql) {
    // The key is the literal's address, not its text. If preparing fails, the entry stays empty
    // and the next call tries again.
    auto& known = statements[sql.text];
    if (!known) {
        sqlite3_stmt* statement = nullptr;
        check(sqlite3_prepare_v3(connection.get(), sql.text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
        known.reset(statement);
    }
    return *known;
}

void Database::check(int status) const {
    // A full disk can also appear as a general I/O error; then the system's own error number
    // tells.
    const bool isDiskFull =
        status == SQLITE_FULL || (status == SQLITE_IOERR && sqlite3_system_errno(connection.get()) == ENOSPC);
    if (isDiskFull) {
        logError("The server's disk is full.");
        throw Refusal("DISK_FULL", "the disk is full");  // the client tells its player
    }
    if (status != SQLITE_OK) throw Exception(sqlite3_errmsg(connection.get()));
}

}  // namespace server
