/*
 * Checks that a write for which SQLite finds no room is thrown as a Refusal with a code of its
 * own, by capping the pages of a new database.
 */
#include "server/core/Database.h"

#include <gtest/gtest.h>

#include "server/core/Refusal.h"

namespace {

TEST(DatabaseTest, AFullDiskHasARefusalOfItsOwn) {
    server::Database database;
    database.run("PRAGMA max_page_count = 1");  // no more than it has
    try {
        database.run("INSERT INTO identities VALUES ('guest', ?, '')", {std::string(100'000, 'x')});
        FAIL() << "there was room";
    } catch (const server::Refusal& refusal) {
        EXPECT_EQ(refusal.record().errorCode, "DISK_FULL");
    }
}

}  // namespace
