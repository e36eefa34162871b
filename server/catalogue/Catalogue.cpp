/*
 * Builds the game's global data from the JSON files of one folder and stops with an exception that
 * names the file when something in them doesn't fit. The constructor fixes the order: pictures and
 * layouts, the check of the tours, the add steps, and then the checks of ids and names, which look
 * things up in what was filled before. The whole then goes through JSON once, giving the separate
 * parts and the final data. The lookups for tours, fees, match configs and prizes work on that
 * shared state, and the free functions at the end turn prizes into what a player receives.
 */
#include "server/catalogue/Catalogue.h"

#include <filesystem>
#include <set>

#include "engine/base/Exception.h"
#include "engine/data/Folders.h"
#include "engine/types/EnumName.h"
#include "server/catalogue/Population.h"
#include "server/catalogue/Sketch.h"

namespace server {

namespace {

constexpr std::string_view anyTier = "tier-T";

struct IdKind {
    std::string_view memberEnding;  // of the members that hold one or a list of them, without the first letter
    const char* title;
    std::function<bool(const std::string&)> exists;
};

// Gives every text in the value, and every tour's number, with the name of the member that holds it. The names in
// "cueBalls" count as ids.
void forEachText(const JsonValue& value, const std::string& member,
                 const std::function<void(const std::string& member, const std::string& text)>& visit) {
    if (const auto* text = value.as<std::string>()) visit(member, *text);
    if (const auto* number = value.as<std::int64_t>(); number && member == "tour")
        visit(member, std::to_string(*number));
    if (const auto* items = value.as<JsonValue::List>()) {
        // Items go under the name of their list, so a text in "rewardIds" is visited with that
        // name.
        for (const JsonValue& item : *items) forEachText(item, member, visit);
    }
    if (const auto* members = value.as<JsonValue::Members>()) {
        for (const auto& [name, inner] : *members) {
            // Here the id is the name and the value says how many: {"star": 3} gives the text star
            // under "cueBallId".
            if (member == "cueBalls" && inner.as<std::int64_t>()) visit("cueBallId", name);
            forEachText(inner, name, visit);
        }
    }
}

}  // namespace

Catalogue::Catalogue(std::string contentFolder)
    : folder(std::move(contentFolder)), globalData(read<GlobalGameData>("global")), ladder(read<BotLadder>("bots")) {
    for (const auto& file : std::filesystem::directory_iterator(folder + "/images"))
        images.set(file.path().filename(), file.path());
    layouts = data<LayoutsData>().measured;
    for (const auto& [id, sketch] : data<LayoutsData>().sketched) addLayout(LayoutsData::file, id, sketch);
    // Comes before the steps that reckon with tours: a wrong number is reported here with the file
    // it stands in, whereas tour could name just the file of the tours.
    checkTours();
    addTours();
    addCues();
    addCueBalls();
    addTables();
    addCases();
    addRewards();
    addCampaign();
    addLuckyShots();
    addTheRest();
    // The ids are looked up in globalData and the layouts, which have to be filled by now.
    checkIds();
    checkNames();
    // The parts and the final globalData come from the same text and so agree. A change to
    // globalData after this wouldn't reach the parts. The population is made last because it is
    // given the finished catalogue.
    const std::string whole = toJson(globalData);
    parts = fromJson<OrderedMap<std::string, RawJson>>(whole);
    globalData = fromJson<GlobalGameData>(whole);  // as the client has it, with the links between levels
    people = std::make_unique<Population>(*this);
}

// Stands here because deleting the population needs its whole type, which is included above.
Catalogue::~Catalogue() = default;

// Doesn't return, and callers count on it: withWords and tour go on to use what they have just
// checked.
void Catalogue::fail(const std::string& file, const std::string& problem) const {
    throw Exception(folder + "/" + file + ".json: " + problem + ".");
}

// "@server.key" stands for those words in every language, as JSON; the client takes its own.
std::string Catalogue::withWords(std::string json, const std::string& file) const {
    // The quote belongs to the mark, so the key has to begin a JSON string; the same letters in
    // the middle of a text are left alone.
    constexpr std::string_view mark = "\"@server.";
    if (words.empty())
        for (const auto& language : std::filesystem::directory_iterator(::contentFolder() + "/texts")) {
            if (!language.is_directory()) continue;
            const std::string path = language.path().string() + "/server.json";
            for (const auto& [key, text] : fromJson<OrderedMap<std::string, std::string>>(readFile(path), {}, path))
                words[key].set(language.path().filename(), text);
        }
    for (std::size_t at = 0; (at = json.find(mark, at)) != json.npos;) {
        const std::size_t start = at + mark.size(), end = json.find('"', start);
        const auto found = words.find(json.substr(start, end - start));
        if (found == words.end()) fail(file, "there are no words " + json.substr(at + 1, end - at - 1));
        // The inner toJson makes an object of languages and texts, the outer one a JSON string of
        // that, since it takes the place of a string. Its quotes are escaped.
        const std::string text = toJson(toJson(found->second));
        json.replace(at, end + 1 - at, text);
        // Goes on behind the inserted text, so that a mark in the words themselves isn't replaced
        // in turn.
        at += text.size();
    }
    return json;
}

void Catalogue::addLayout(const std::string& file, const std::string& id, const std::string& sketch) {
    try {
        layouts.set(id, layoutFromSketch(sketch));
    } catch (const Exception& failure) {
        fail(file, id + ": " + failure.message());
    }
}

// Reads the files again from the folder, so a visitor sees what is written there and nothing the
// add steps have made. Folders inside it aren't entered.
void Catalogue::forEachWord(const WordVisitor& visit) const {
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".json") continue;
        const std::string file = entry.path().stem();
        forEachText(read<JsonValue>(file), "", std::bind_front(visit, file));
    }
}

// Each has a say in the game, so none but the optional ones may be left out, and no list may be empty.
void Catalogue::checkMembers(const std::string& file, const TypeInfo& type) const {
    const auto given = read<OrderedMap<std::string, RawJson>>(file);
    for (const Field& field : type.fields()) {
        if (field.type->kind == ValueKind::optional) continue;
        const RawJson* const value = given.find(std::string(field.jsonName()));
        if (!value || value->text == "[]" || value->text == "{}")
            fail(file, '"' + std::string(field.jsonName()) + "\" is missing or empty");
    }
}

// Tour 0 is that of what every player has.
void Catalogue::checkTours() const {
    forEachWord([this](const std::string& file, std::string_view member, const std::string& text) {
        if (member == "tour" && (std::atoi(text.c_str()) < 0 || std::atoi(text.c_str()) > tourCount()))
            fail(file, "there is no tour " + text);
    });
}

void Catalogue::checkIds() const {
    std::set<std::string> storeItems;
    for (const auto list : {&StoreData::shelf, &StoreData::specialOffers, &StoreData::endlessOffer}) {
        for (const StoreData::Item& item : data<StoreData>().*list) storeItems.insert(item.id);
    }
    const auto isLayout = [&](const std::string& id) { return layouts.contains(id); };
    // Beside the server's own data lies what the client shows. A name with a {place} is filled in later.
    const auto gameHas = [&](const std::string& path) {
        return path.find('{') != path.npos || std::filesystem::exists(folder + "/../" + path);
    };
    // A reward's pattern is tried with tour 1: one with "tier-T" exists if its "tier-1" form does.
    const IdKind kinds[] = {
        {"ewardId", "reward", [&](const std::string& id) { return globalData.rewards.contains(rewardId(id, 1)); }},
        {"ayoutId", "layout", isLayout},
        {"allGroup", "layout", isLayout},
        {"ueId", "cue", [&](const std::string& id) { return globalData.cueProgressionConfig.contains(id); }},
        {"ueBallId", "cue ball",
         [&](const std::string& id) { return globalData.cueBallProgressionConfig.contains(id); }},
        {"ableId", "table", [&](const std::string& id) { return globalData.tables.contains(id); }},
        {"toreItemId", "store item", [&](const std::string& id) { return storeItems.contains(id); }},
        {"cue", "cue", [&](const std::string& id) { return globalData.cueProgressionConfig.contains(id); }},
        {"table", "table", [&](const std::string& id) { return globalData.tables.contains(id); }},
        {"asset", "table in the game's content",
         [&](const std::string& name) { return gameHas("PoolTables/" + name); }},
        {"baseUrl", "crest", [&](const std::string& name) { return images.contains("STOCK_LOGO_" + name + ".png"); }},
    };
    constexpr std::string_view imageAddress = "origin://images/";
    forEachWord([&](const std::string& file, std::string_view member, const std::string& text) {
        if (text.starts_with(imageAddress) && !images.contains(text.substr(imageAddress.size())))
            fail(file, "there is no picture " + text);
        if ((text.starts_with("art/") || text.starts_with("Images/")) && !gameHas(text + ".svg"))
            fail(file, "there is no drawing " + text);
        // Lets the endings cover lists as well: "rewardIds" is compared as "rewardId", "tables" as
        // "table".
        if (member.ends_with('s')) member.remove_suffix(1);
        for (const IdKind& kind : kinds) {
            if (member.ends_with(kind.memberEnding) && !kind.exists(text))
                fail(file, "there is no " + std::string(kind.title) + " \"" + text + "\"");
        }
    });
}

// Checks the members that stand for something in another file.
void Catalogue::checkNames() const {
    struct Names {
        const char *file, *member, *title;
        std::set<std::string> known;
    };
    std::set<std::string> players, places, offers;
    const auto presets = read<JsonValue>("players")["presets"].to<OrderedMap<std::string, JsonValue>>();
    for (const auto& [name, preset] : presets) players.insert(name);
    for (const GlobalGameData::PlacementData& place : globalData.wtoePlacements) places.insert(place.placement);
    for (const auto list : {&StoreData::shelf, &StoreData::specialOffers, &StoreData::endlessOffer})
        for (const StoreData::Item& item : data<StoreData>().*list) offers.insert(item.id);
    // The names inside the given member are checked, not their values. The first entry spells out
    // Names, because the list takes its type from it.
    for (const auto& [file, member, title, known] : {Names{"campaign-presets", "stars", "player", players},
                                                     {"friends", "friendsOfPresets", "player", players},
                                                     {"clubs", "presetGuilds", "player", players},
                                                     {"free", "videos", "place for a video", places},
                                                     {"offers", "looks", "store item", offers}}) {
        for (const auto& [name, value] : read<JsonValue>(file)[member].to<OrderedMap<std::string, JsonValue>>())
            if (!known.contains(name)) fail(file, "there is no " + std::string(title) + " \"" + name + "\"");
    }
}

const Tour& Catalogue::tour(int number) const {
    // Tours count from 1, so tour 1 is at index 0. Tour 0, which checkTours lets through, has no
    // entry here.
    if (number < 1 || number > tourCount()) fail(ToursData::file, "there is no tour " + std::to_string(number));
    return data<ToursData>().tours[number - 1];
}

int Catalogue::fees(double count, int number) const {
    // A count of 0 is answered before tour is asked, so a prize without fees works for tour 0 too.
    // What is left over is cut off: a quarter of 50 gives 12.
    return count == 0 ? 0 : static_cast<int>(count * tour(number).fee + 1e-6);  // a tenth of 50 is 5, not 4.999
}

// Null if there is none. The pointer leads into globalData, which the constructor replaces near
// its end, so one taken before that doesn't hold.
const H2HConfigItem* Catalogue::findMatchConfig(const std::string& matchConfigId) const {
    for (const auto& [type, tours] : globalData.h2hConfigs) {
        for (const auto& [number, config] : tours) {
            if (config->matchConfigId == matchConfigId) return config.get();
        }
    }
    return nullptr;
}

// "reward.store.cuePack.tier-T.pins" ends in "tier-3.pins" for tour 3 and in
// "highest-unlocked-tier.pins" for tour 0. A pattern without the mark comes back unchanged.
std::string Catalogue::rewardId(std::string pattern, int tour) {
    const std::size_t place = pattern.find(anyTier);
    if (place != std::string::npos)
        pattern.replace(place, anyTier.size(), tour ? "tier-" + std::to_string(tour) : "highest-unlocked-tier");
    return pattern;
}

std::string Catalogue::caseId(CaseKind kind, bool isFromStore) {
    const std::string word = kind.type == BagType::pin ? "pins" : enumName(kind.type);
    return rewardId((isFromStore ? "reward.store.cuePack.tier-T." : "reward.mysterybox.tier-T.") + word, kind.tour);
}

RewardItem Catalogue::rewardOf(const Prize& prize, int tour) const {
    RewardItem item;
    item.virtualCoins = prize.coins + fees(prize.fees, tour);
    item.premium = prize.cash;
    item.tickets = prize.tickets;
    item.ticketsH2H = prize.h2hTickets;
    item.ticketsTournament = prize.tournamentTickets;
    item.rewardSeasonPoints = prize.seasonPoints;
    item.rewardSeasonStageUnlocks = prize.seasonStages;
    item.checkpointChallengeToken = prize.lives;
    item.luckyShots = prize.luckyShots;
    item.skipTime = prize.timeOff;
    for (const auto& [id, count] : prize.cueBalls)
        item.cueBallPackIds.push_back("cueballpack." + id + "." + std::to_string(count));
    if (prize.bag) item.cuePackIds = {item.id = caseId({*prize.bag, tour})};
    return item;
}

// The reverse of the ids built in rewardOf: "cueballpack.star.3" gives star and 3. Cutting at the
// first and last dot lets an id hold dots itself. The end has to be a number, or stoi throws.
std::pair<std::string, int> contentsOfPack(const std::string& packId) {
    const std::size_t first = packId.find('.') + 1, last = packId.rfind('.');
    return {packId.substr(first, last - first), std::stoi(packId.substr(last + 1))};
}

RewardInstance instanceOf(const RewardItem& item) {
    auto instance = fromJson<RewardInstance>(toJson(item));  // the amounts have the same names
    // The cue balls are added by hand, because the item holds them as pack ids and the instance as
    // pairs of id and count.
    for (const std::string& packId : item.cueBallPackIds) {
        const auto [id, count] = contentsOfPack(packId);
        instance.cueBallCardPacks.push_back({id, count});
    }
    return instance;
}

// A text comes without its quotes, anything else as JSON: "red" gives red, 5 gives 5.
std::string settingText(const JsonValue& value) {
    return value.as<std::string>() ? *value.as<std::string>() : toJson(value);
}

}  // namespace server
