// All that content/server/ says, read and checked at the start: the files as they are, and the global game data that
// the client gets, written out from them for every tour and level.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <typeindex>

#include "engine/base/OrderedMap.h"
#include "engine/data/Files.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/online/models/BotLadder.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardItem.h"
#include "server/catalogue/Data.h"
#include "server/core/Refusal.h"
#include "server/features/Features.h"

namespace server {

class Population;

// A case of a tour; tour 0 is the highest of whoever opens it.
struct CaseKind {
    BagType type{};
    int tour = 0;
};

class Catalogue {
public:
    // Throws, naming file and id, for whatever is unreadable or refers to nothing.
    explicit Catalogue(std::string folder);
    ~Catalogue();

    // The file that T names, read once. A feature asks for its own when it adds its routes, so that a fault shows at
    // the start.
    template<class T>
    const T& data() const {
        std::shared_ptr<const void>& known = files[typeid(T)];
        if (!known) {
            known = std::make_shared<T>(read<T>(T::file));
            checkMembers(T::file, typeOf<T>());
        }
        return *static_cast<const T*>(known.get());
    }
    template<class T>
    T read(const std::string& file) const {
        const std::string path = folder + "/" + file + ".json";
        return fromJson<T>(withWords(readFile(path), file), {.failOnUnknownMembers = true}, path);
    }

    const GlobalGameData& global() const { return globalData; }
    // As JSON, a member each.
    const OrderedMap<std::string, RawJson>& globalParts() const { return parts; }
    const BotLadder& bots() const { return ladder; }
    const Population& population() const { return *people; }

    int tourCount() const { return static_cast<int>(data<ToursData>().tours.size()); }
    const Tour& tour(int number) const;
    // Rounded down.
    int fees(double count, int tour) const;
    const H2HConfigItem* findMatchConfig(const std::string& matchConfigId) const;
    const GameLayout* findLayout(const std::string& id) const { return layouts.find(id); }
    // The file of a picture, by its name with the ending.
    const std::string* findImage(const std::string& name) const { return images.find(name); }

    // In the data, "tier-T" in a reward's id stands for the tour.
    static std::string rewardId(std::string pattern, int tour);
    static std::string caseId(CaseKind kind, bool isFromStore = false);
    const RewardItem& reward(const std::string& pattern, int tour) const {
        return need(globalData.rewards, rewardId(pattern, tour));
    }
    RewardItem rewardOf(const Prize& prize, int tour) const;
    const CaseKind* findCase(const std::string& id) const { return cases.find(id); }

    // For a feature that finds a fault in its own file.
    [[noreturn]] void fail(const std::string& file, const std::string& problem) const;

    const std::string folder;

private:
    void addTours();
    void addCues();
    void addCueBalls();
    void addTables();
    void addCases();
    void addCase(CaseKind kind, const CasesData::Case& contents);
    void addRewards();
    void addCampaign();
    void addLuckyShots();
    void addTheRest();
    void addLayout(const std::string& file, const std::string& id, const std::string& sketch);
    using WordVisitor = std::function<void(const std::string& file, std::string_view member, const std::string& text)>;
    void forEachWord(const WordVisitor& visit) const;
    std::string withWords(std::string json, const std::string& file) const;
    void checkMembers(const std::string& file, const TypeInfo& type) const;
    void checkTours() const;
    void checkIds() const;
    void checkNames() const;

    mutable std::map<std::type_index, std::shared_ptr<const void>> files;
    mutable std::map<std::string, OrderedMap<std::string, std::string>, std::less<>> words;  // by key and language
    GlobalGameData globalData;
    OrderedMap<std::string, RawJson> parts;
    OrderedMap<std::string, GameLayout> layouts;
    OrderedMap<std::string, CaseKind> cases;
    OrderedMap<std::string, std::string> images;
    BotLadder ladder;
    std::unique_ptr<Population> people;
};

// The same as screens show it before it is won. A case in it is left to the caller: see `cuePackIds`.
RewardInstance instanceOf(const RewardItem& item);
// The middle and the end of "cueballpack.cueball_2.5".
std::pair<std::string, int> contentsOfPack(const std::string& packId);
// A text as it is, anything else as JSON.
std::string settingText(const JsonValue& value);

}  // namespace server
