// What an earlier client and an earlier server have left in tests/data/kept is still read whole.
#include <filesystem>
#include <sstream>

#include "engine/data/Files.h"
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
#include "game/online/net/CommandQueue.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/table/modes/GameModeManager.h"
#include "server/core/Transaction.h"
#include "tests/support/GameTest.h"
#include "tests/support/RealServer.h"

namespace {

namespace fs = std::filesystem;
const std::string kept = "tests/data/kept";

// All that the server keeps as JSON, and the commands that a device keeps until they are answered.
std::map<std::string, server::DocumentForm> storedForms() {
    // emplace leaves an existing entry alone, so the two names added here must not be among the
    // server's own kinds. A kind that is new in this map is reported as missing by the first test
    // until the data are made anew.
    std::map<std::string, server::DocumentForm> forms = server::documentForms();
    forms.emplace("chat", server::documentForm<ChatMessage>);
    forms.emplace("command", server::documentForm<CommandQueue::Command>);
    return forms;
}
// A command is read back from its own text and asked whether it is persistent. Another kind passes
// unread, since its text need not have the shape of a command.
bool isKept(const std::string& kind, const std::string& json) {
    return kind != "command" || fromJson<CommandQueue::Command>(json)->isPersistent();
}

// Makes records in which nothing is empty. Where there is a choice, each shows another value of an enum or class of a
// family.
class Filler {
public:
    // So many that all is shown.
    std::vector<std::string> documentsOf(const server::DocumentForm& form) {
        // Each round fills a fresh document and keeps it if `shown` has grown; the first is kept
        // in any case. Fruitless rounds have to be borne for a while, because an inner choice
        // moves on only when it is reached. In a family of five classes whose third has an enum of
        // four values, that enum gets its turn in rounds 3, 8, 13 and 18, with four rounds between
        // that may show nothing new. What earlier kinds have shown counts too, as `shown` lives as
        // long as the Filler.
        std::vector<std::string> texts;
        for (int idle = 0; idle < 500; ++idle) {
            const std::size_t before = shown.size();
            const std::shared_ptr<void> document = form.make();
            fill(form.type, document.get());
            if (shown.size() == before && !texts.empty()) continue;
            texts.push_back(writeJson(form.type, document.get(), JsonSettings::standard));
            // Begins the count of fruitless rounds again, so the loop ends only after a long run
            // of them without a find.
            idle = 0;
        }
        return texts;
    }

private:
    // Fills a value in place according to its kind. `open` holds types, not values: where a type
    // turns up again below itself, the inner value stays as it was made, and that ends the
    // recursion.
    void fill(const ValueType& type, void* value) {
        if (!open.insert(&type).second) return;  // a record may hold others of its own type
        if (type.kind == ValueKind::record) {
            for (const Field& field : static_cast<const TypeInfo&>(type).fields())
                if (field.writtenToJson && field.canBeSet())
                    field.change(value, [&](void* member) { fill(*field.type, member); });
        } else if (type.kind == ValueKind::enumeration) {
            const auto& choice = static_cast<const EnumType&>(type);
            choice.set(value, choose(type, choice.names().entries).value);
        } else if (type.kind == ValueKind::optional) {
            const auto& optional = static_cast<const OptionalType&>(type);
            fill(optional.item, optional.make(value));
        } else if (type.kind == ValueKind::pointer) {
            fillPointer(static_cast<const PointerType&>(type), value);
        } else if (const auto* const list = dynamic_cast<const ListType*>(&type)) {
            // Adds at least one item and goes on as long as the last one showed something new. A
            // list of an enum with three unseen values gets four items: three that each show one,
            // and a fourth that repeats the first and ends the loop.
            for (std::size_t before = SIZE_MAX; std::exchange(before, shown.size()) != shown.size();)
                fill(list->item, list->append(value));
        } else if (const auto* const keyed = dynamic_cast<const KeyedType*>(&type)) {
            // Keys of an enum get one round for each of its entries, as choose moves on with each
            // call. Another type of key gets a single item.
            const auto* const names = dynamic_cast<const EnumType*>(&keyed->key);
            for (std::size_t left = names ? names->names().entries.size() : 1; left > 0; --left) {
                void* const item = keyed->insert(value, [&](void* key) { fill(keyed->key, key); });
                if (item) fill(*keyed->item, item);
            }
        } else if (&type == &valueType<RawJson>()) {
            // An object without members is valid JSON, which an empty text is not.
            static_cast<RawJson*>(value)->text = "{}";
        }
        // From here on a sibling of the same type is filled again; only values inside this one
        // were held back.
        open.erase(&type);
    }

    // Puts a new object into the pointer. If the item's type has a family, choose picks among the
    // classes that are a kind of it, and the object is filled as that class, not as its base. An
    // object whose class is already open is still set, but stays as created.
    void fillPointer(const PointerType& type, void* value) {
        const auto* const item = dynamic_cast<const TypeInfo*>(&type.item);
        std::vector<const TypeInfo*> classes;
        if (item && item->variants())
            for (const auto& [name, variant] : item->variants()->variants)
                if (variant->isA(*item)) classes.push_back(variant);
        const TypeInfo* const own = classes.empty() ? nullptr : choose(type, classes);
        const std::shared_ptr<void> object = own ? own->create() : type.make();
        fill(own ? *own : type.item, object.get());
        type.set(value, object);
    }

    // Goes round the choices of a type in order: with three of them the turns are 0, 1, 2, 0.
    // `choices` must not be empty, as the turn is taken modulo their number.
    template<class T>
    const T& choose(const ValueType& type, const std::vector<T>& choices) {
        const std::size_t turn = turns[&type]++ % choices.size();
        shown.emplace(&type, turn);
        return choices[turn];
    }

    std::map<const ValueType*, std::size_t> turns;
    // Pairs of a type and a choice that has been made for it. It only grows, and a repeated choice
    // leaves its size alone, so comparing sizes tells whether something new was shown.
    std::set<std::pair<const ValueType*, std::size_t>> shown;
    std::set<const ValueType*> open;
};

class KeptDataTest : public GameTest {
protected:
    // The kept folder is made and read back in this same fixture, so both happen on a device of
    // the same id.
    KeptDataTest() { headless.application.facts.deviceId = "the phone of a veteran"; }

    // A copy of it, since server and client go on writing.
    void useFolder(const std::string& folder) {
        // The name of the database has to be set before the restart, which brings the server up on
        // it.
        preferences().open(folder);
        server.settings.databaseFile = folder + "/server.db";
        server.restart();
    }
    template<class T>
    static void readWhole(const std::string& key) {
        EXPECT_TRUE(preferences().has(key)) << key;
        EXPECT_NO_THROW(fromJson<T>(preferences().getString(key), strict)) << key;
    }

    // Makes a stored name that no field answers to an error, so that a rename can't pass unnoticed
    // with its value lost.
    static constexpr JsonSettings strict{.failOnUnknownMembers = true};
    static constexpr const char* howToRename =
        "A renamed field stays readable by jsonName(\"oldName\"), a value by a second .value(\"OLD\", NEW), a kind or a "
        "class by keeping its text in `kind` or `variantOf`: see \"What is stored\" in server/README.md.";
    ScratchFolder folder;
};

TEST_F(KeptDataTest, EveryStoredNameIsStillKnown) {
    const auto forms = storedForms();
    auto missing = forms;
    std::istringstream documents(readFile(kept + "/documents.txt"));
    // A line is a kind, a space and the JSON. The space stays at the front of `json`, where JSON
    // allows it.
    for (std::string kind, json; documents >> kind && std::getline(documents, json);) {
        const auto form = forms.find(kind);
        if (form == forms.end()) {
            ADD_FAILURE() << "Players have documents of the kind \"" << kind << "\", which nothing reads any more. "
                          << howToRename;
            continue;
        }
        EXPECT_NO_THROW(readJson(form->second.type, form->second.make().get(), json, strict, kind)) << howToRename;
        // Also done when the reading failed, so that such a kind isn't reported a second time as
        // missing.
        missing.erase(kind);
    }
    for (const auto& [kind, form] : missing)
        ADD_FAILURE() << "The kept data have no " << kind << ". If it is new, make them anew. " << howToRename;

    // Copying comes before useFolder, since fs::copy by default fails on a file that is already
    // there.
    fs::copy(kept, folder.path);
    useFolder(folder.path);
    // Can be read as plain JSON because Make stores this record unsealed.
    readWhole<AuthState>("AuthState");
    readWhole<GuildSnapshot>("guildSnapshot");
}

TEST_F(KeptDataTest, AVeteranFindsAllThatHeHad) {
    fs::copy(kept, folder.path);
    useFolder(folder.path);
    startClient();
    waitForFirstScreen();
    // This and the checks below rest on what Make did, such as naming the player and turning the
    // music off. The counts belong to the kept files and may have to change when those are made
    // anew.
    EXPECT_TRUE(GameModeManager::getCurrentGameMode()) << "his match goes on";
    const User& me = *currentUser();
    EXPECT_EQ(me.username, "Vera");
    EXPECT_FALSE(SoundManager::instance()->isMusicOn());
    EXPECT_EQ(service<FriendServiceApi>().getFriends().size(), 8u);
    EXPECT_EQ(me.achievements->activeAchievements.size(), 2u);
    EXPECT_EQ(me.tournamentUserData->activeEntries.size(), 1u);
    EXPECT_EQ(service<GuildServiceApi>().getGuildSnapshot()->guildId, me.guildUserData->activeGuild);
}

// Makes the folder anew. The veteran's name for the server is no secret: it opens nothing but this account.
TEST_F(KeptDataTest, DISABLED_Make) {
    std::string documents;
    Filler filler, ofCommands;  // most commands aren't kept, so what they have shown doesn't count
    // Writes the lines that EveryStoredNameIsStillKnown takes apart again, one document to a line,
    // so a document must not contain a line break.
    for (const auto& [kind, form] : storedForms())
        for (const std::string& document : (kind == "command" ? ofCommands : filler).documentsOf(form))
            if (isKept(kind, document)) documents += kind + ' ' + document + '\n';
    writeFile(kept + "/documents.txt", documents);

    useFolder(folder.path);
    boot("veteran", [](User& user) { user.username = "Vera"; });
    // The preset must have put the player into a guild, as activeGuild is dereferenced unchecked
    // by this line.
    const GuildInfo club = *await(service<GuildServiceApi>().getGuildInfo(*currentUser()->guildUserData->activeGuild));
    service<GuildServiceApi>().saveGuildSnapshot(club);
    SoundManager::instance()->setMusicState(false);
    auto& tournaments = service<TournamentServiceApi>();
    await(service<ConnectionServiceApi>().runCommand(
        PlayTournamentCommand({tournaments.getJoineableTournaments().at(0)->id, DivisionType::Amateur, 0, 0, false})));
    service<H2HServiceApi>().joinMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1),
                                       CurrencyType::Virtual);
    // joinMatch isn't awaited, so the match has to be there before the files are saved and copied.
    waitUntil("he has a match", [&] { return service<H2HServiceApi>().getCurrentMatchSession() != nullptr; }, 6000);
    // Unsealed, since the key stays on the device.
    for (const char* const key : {"AuthState", "GUEST_CREDENTIALS"})
        preferences().setString(key, readSignInRecord(key));
    // Has to come before save(), since it is the saved file that gets copied.
    preferences().deleteKeysThatBeginWith("device.id.");
    preferences().save();
    server.settings.databaseFile.clear();
    server.restart();  // which leaves the file whole
    for (const char* const name : {"server.db", "preferences.json"})
        fs::copy(folder.path + '/' + name, kept + '/' + name, fs::copy_options::overwrite_existing);
}

}  // namespace
