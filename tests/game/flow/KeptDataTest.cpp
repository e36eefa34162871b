// What an earlier client and an earlier server have left in tests/data/kept is still read whole.
#include <filesystem>

#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/core/sound/SoundManager.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/online/accounts/SignInRecords.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/table/modes/GameModeManager.h"
#include "server/core/Transaction.h"
#include "tests/support/GameTest.h"
#include "tests/support/RealServer.h"

namespace {

namespace fs = std::filesystem;
const std::string kept = "tests/data/kept";

class KeptDataTest : public GameTest {
protected:
    KeptDataTest() { headless.application.facts.deviceId = "the phone of a veteran"; }

    // A copy of it, since server and client go on writing.
    void useFolder(const std::string& folder) {
        preferences().open(folder);
        server.settings.databaseFile = folder + "/server.db";
        server.restart();
    }
    template<class T>
    static void readWhole(const std::string& key) {
        EXPECT_TRUE(preferences().has(key)) << key;
        EXPECT_NO_THROW(fromJson<T>(preferences().getString(key), strict)) << key;
    }

    static constexpr JsonSettings strict{.failOnUnknownMembers = true};
    ScratchFolder folder;
};

TEST_F(KeptDataTest, EveryStoredNameIsStillKnown) {
    fs::copy(kept, folder.path);
    useFolder(folder.path);
    server.transact([&](server::Transaction& tx) {
        for (const auto& row : tx.database().rows("SELECT kind, json FROM documents"))
            EXPECT_NO_THROW(server::documentReaders().at(row.text(0))(row.text(1), strict)) << row.text(0);
        for (const auto& row : tx.database().rows("SELECT json FROM chat"))
            EXPECT_NO_THROW(fromJson<ChatMessage>(row.text(0), strict));
    });
    readWhole<AuthState>("AuthState");
    readWhole<GuildSnapshot>("guildSnapshot");
}

TEST_F(KeptDataTest, AVeteranFindsAllThatHeHad) {
    fs::copy(kept, folder.path);
    useFolder(folder.path);
    startClient();
    waitForFirstScreen();
    EXPECT_TRUE(GameModeManager::getCurrentGameMode()) << "his match goes on";
    const User& me = *currentUser();
    EXPECT_EQ(me.username, "Vera");
    EXPECT_FALSE(SoundManager::instance()->isMusicOn());
    EXPECT_EQ(service<FriendServiceApi>().getFriends().size(), 8u);
    EXPECT_EQ(me.achievements->activeAchievements.size(), 2u);
    EXPECT_EQ(me.tournamentUserData->activeEntries.size(), 1u);
    EXPECT_EQ(service<GuildServiceApi>().getGuildSnapshot()->guildId, me.guildUserData->activeGuild);
}

// Makes the folder anew. His name for the server is no secret: it opens nothing but this account.
TEST_F(KeptDataTest, DISABLED_Make) {
    useFolder(folder.path);
    boot("veteran", [](User& user) { user.username = "Vera"; });
    const GuildInfo club = *await(service<GuildServiceApi>().getGuildInfo(*currentUser()->guildUserData->activeGuild));
    service<GuildServiceApi>().saveGuildSnapshot(club);
    SoundManager::instance()->setMusicState(false);
    auto& tournaments = service<TournamentServiceApi>();
    await(service<ConnectionServiceApi>().runCommand(
        PlayTournamentCommand({tournaments.getJoineableTournaments().at(0)->id, DivisionType::Amateur, 0, 0, false})));
    service<H2HServiceApi>().joinMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1),
                                       CurrencyType::Virtual);
    waitUntil("he has a match", [&] { return service<H2HServiceApi>().getCurrentMatchSession() != nullptr; }, 6000);
    // Unsealed, since the key stays on the device.
    for (const char* const key : {"AuthState", "GUEST_CREDENTIALS"})
        preferences().setString(key, readSignInRecord(key));
    preferences().deleteKeysThatBeginWith("device.id.");
    preferences().save();
    server.settings.databaseFile.clear();
    server.restart();  // which leaves the file whole
    for (const char* const name : {"server.db", "preferences.json"})
        fs::copy(folder.path + '/' + name, kept + '/' + name, fs::copy_options::overwrite_existing);
}

}  // namespace
