/*
 * Answers what a client asks about its setup: settings, data parts, versions, layouts and
 * maintenance, and takes in its log lines. Most answers are worked out from the catalogue and the
 * clock on each request; only the planned maintenance is stored. Settings that depend on the
 * weekday come from the same data as rulesOfDay, which gives the server's side the day's rules.
 * Topics carry the time of their next change.
 */
#include "server/features/Configuration.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/data/Digest.h"
#include "engine/data/Utf.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/online/accounts/LayoutCommands.h"
#include "game/online/config/BootConfig.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/LocData.h"
#include "game/online/config/LogCommand.h"
#include "game/online/config/MaintenanceStatus.h"
#include "game/online/config/RuntimeConfig.h"
#include "game/online/config/TimingManager.h"
#include "game/online/config/UpdatedGlobalDataRequest.h"
#include "game/online/config/VantelConfig.h"
#include "game/online/debug/DebugCommands.h"
#include "game/online/models/GameLayout.h"
#include "game/online/net/ClientCommand.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/core/Calendar.h"
#include "server/core/Events.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Sessions.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/net/Host.h"

namespace server {

namespace {

struct RemoteData {
    static constexpr const char* file = "remote";
    OrderedMap<std::string, JsonValue> always;
    // Needs an entry for each of the seven days, as rulesOfDay looks up the weekday with at().
    std::vector<int> coinMultiplierByWeekday;  // from Monday
    int weekdayWithoutLostTrophies = 0;        // Monday is 1

    static void describe(TypeDescription<RemoteData>& type) {
        type.field("always", &RemoteData::always)
            .field("coinMultiplierByWeekday", &RemoteData::coinMultiplierByWeekday)
            .field("weekdayWithoutLostTrophies", &RemoteData::weekdayWithoutLostTrophies);
    }
};

// Sent as JSON text within a setting, so its field names are part of what the client reads.
struct Window {
    Instant start, end;

    static void describe(TypeDescription<Window>& type) {
        type.field("start", &Window::start).field("end", &Window::end);
    }
};

const Schedule days{{.days = 1}};
constexpr std::size_t longestLogLine = 500;

// Relies on a day's number in the schedule being its count of days since the epoch. Monday is 1
// and Sunday 7, as in the catalogue.
int weekdayOf(const Occurrence& day) { return LocalDate::fromDaysSinceEpoch(static_cast<int>(day.number)).dayOfWeek(); }

// Serves the request and, through the default argument, the topic as well, so both show the same
// settings.
VantelConfigs remoteConfiguration(Transaction& tx, const Empty& = {}) {
    const RemoteData& remote = tx.catalogue().data<RemoteData>();
    VantelConfigs configs;
    for (const auto& [key, value] : remote.always) {
        // The client keeps a field for each type: switches go into boolVal, and whatever else the
        // catalogue holds goes as text.
        if (const bool* isOn = value.as<bool>()) {
            configs[key].boolVal = *isOn;
        } else {
            configs[key].stringVal = settingText(value);
        }
    }
    // Set after the loop, so the day's value wins over a fixed setting of the same name.
    configs["h2hCoinRewardMultiplier"].intVal = rulesOfDay(tx.catalogue(), tx.now()).coinMultiplier;
    const Occurrence today = days.at(tx.now());
    // The next such day, or today. With day 3 on a Friday, (3 - 5 + 7) % 7 = 5 days on; on a
    // Wednesday it's 0. The 7 added keeps the remainder from being negative.
    const Occurrence mildDay =
        days.numbered(today.number + (remote.weekdayWithoutLostTrophies - weekdayOf(today) + 7) % 7);
    configs["zeroTrophiesLostSchedule"].stringVal = toJson(Window{mildDay.start, mildDay.end});
    // Done last, to reach the entries added after the loop too.
    for (auto& [key, config] : configs) config.key = key;
    return configs;
}

TopicState remoteTopic(Transaction& tx) {
    const auto message = std::make_shared<VantelConfigUpdatedMessage>();
    message->vantelConfigs = remoteConfiguration(tx);
    // Both the multiplier and the window may change with the day, so the settings hold until it
    // ends.
    return {message, days.nextEdge(tx.now())};
}

// ---- maintenance ----

// Only while it is announced or goes on.
struct Maintenance {
    // There is one plan at most, always under this id.
    static constexpr const char *kind = "maintenance", *next = "next";
    std::string id;
    Instant start;

    static void describe(TypeDescription<Maintenance>& type) {
        type.field("id", &Maintenance::id).field("start", &Maintenance::start);
    }
};

// The delay counts from this start of the server. Without the setting, a plan left from an earlier
// run is removed, or isInMaintenance would go on reporting it.
void planMaintenance(Transaction& tx, const ServerStarted&) {
    if (const auto& after = tx.settings().maintenanceAfter)
        tx.open<Maintenance>(Maintenance::next).start = tx.now() + *after;
    else if (const Maintenance* const old = tx.find<Maintenance>(Maintenance::next))
        tx.remove(*old);
}

bool isInMaintenance(Transaction& tx) {
    const Maintenance* const planned = tx.find<Maintenance>(Maintenance::next);
    return planned && tx.now() >= planned->start;
}

TopicState maintenanceTopic(Transaction& tx) {
    const auto message = std::make_shared<MaintenanceStatusUpdatedMessage>();
    const bool hasBegun = isInMaintenance(tx);
    message->maintenanceStatus = {hasBegun ? MaintenanceState::LIMITED : MaintenanceState::SCHEDULED};
    // Before the start, the state holds until then; afterwards no further change is expected. The
    // plan must exist here, which is why the topic is added only with the setting that makes
    // planMaintenance store one.
    return {message, hasBegun ? Instant::latest() : need(tx.find<Maintenance>(Maintenance::next)).start};
}

Reply runtimeConfiguration(Transaction& tx, const Query& query) {
    require(query.path().ends_with("/conf.json"), "NOT_FOUND");
    return {200, "application/json", toJson(RuntimeConfig{originOf(query), nullptr, isInMaintenance(tx)})};
}

BootConfig bootConfiguration(Transaction&, const Empty&) { return {}; }

// A part that names the server's addresses is sent every time: the client's copy may hold another port. Without the
// products a client takes no money for what this server wouldn't hand over.
UpdatedGlobalDataResult updatedParts(Transaction& tx, const UpdatedGlobalDataParams& asked) {
    // Compares the client's hashes with the server's parts. If it holds a, b and c, where a is
    // unchanged, b differs and c is unknown here, then b is sent, c is named invalid and a isn't
    // mentioned.
    const OrderedMap<std::string, RawJson>& parts = tx.catalogue().globalParts();
    const std::string_view withheld = tx.settings().sellsForMoney ? "" : "firstPartyIds";
    UpdatedGlobalDataResult result;
    // Both are optional fields; filling them makes them present even when there is nothing to
    // report.
    result.dataParts.emplace();
    result.invalidKeys.emplace();
    for (const auto& [key, part] : parts) {
        if (key == withheld) continue;
        // Taken from the exact text that is sent, and sent along with it, so that the client can
        // return it next time.
        const std::string hash = hexText(sha256(bytesOf(part.text)));
        const auto held = asked.shaHashes.find(key);
        const bool isCurrent = held != asked.shaHashes.end() && held->second == hash && !namesOrigin(part.text);
        if (!isCurrent) (*result.dataParts)[key] = {hash, part};
    }
    // A part that is withheld is also reported as invalid if the client still has a copy from
    // elsewhere.
    for (const auto& [key, hash] : asked.shaHashes) {
        if (!parts.contains(key) || key == withheld) result.invalidKeys->push_back(key);
    }
    return result;
}

GetBuildVersionsResult versions(Transaction&, const Empty&) {
    return {ClientVersion::gitHash(), std::to_string(ClientVersion::buildNumber),
            std::to_string(ClientVersion::majorVersion), std::to_string(ClientVersion::minorVersion), "local"};
}

// The client's own tables hold all texts, the catalogue's too.
StartLocDataSubscriptionCommand::Result texts(Transaction&, const StartLocDataSubscriptionCommand::Params&) {
    return {};
}

// An unknown name gets an empty result, not a refusal.
GetGameLayoutResult layout(Transaction& tx, const GetGameLayoutParams& asked) {
    const GameLayout* const found = tx.catalogue().findLayout(asked.gameLayoutName);
    return {found ? std::optional(*found) : std::nullopt};
}

GetAllFastPlayGameLayoutNamesResult fastPlayLayouts(Transaction& tx, const Empty&) {
    return {tx.catalogue().data<LayoutsData>().fastPlayLayoutIds};
}

// One line, and nothing from the first mention of a receipt on.
Empty writeToLog(Transaction& tx, const LogParams& asked) {
    std::string line(utf16Prefix(asked.message, longestLogLine));
    // Line breaks become blanks too, so a message can't pose as a second log entry. Compared as
    // unsigned, since bytes above 0x7F belong to UTF-8 letters and would be negative in a signed
    // char.
    std::ranges::replace_if(line, [](unsigned char sign) { return sign < ' ' || sign == 0x7F; }, ' ');
    // Lowers only the message's letter, so the words searched for must be written in lower case.
    const auto sameLetter = [](unsigned char a, unsigned char b) { return std::tolower(a) == b; };
    // "Bought, Receipt=1" becomes "Bought, ". When a word isn't found, the search gives the end
    // and nothing is erased.
    for (const std::string_view secret : {"receipt", "local:"})
        line.erase(std::ranges::search(line, secret, sameLetter).begin(), line.end());
    logInfo("Client " + tx.userId() + ": " + line);
    return {};
}

// The log gets the shortened line, the developer his whole message back.
BigLogResult writeForDeveloper(Transaction& tx, const LogParams& asked) {
    writeToLog(tx, asked);
    return {asked.message};
}

// Goes through writeToLog, so the same limit and the same cuts apply.
Empty logLoadTimes(Transaction& tx, const ClientTimingInfoParams& asked) {
    return writeToLog(tx, {"load times " + toJson(asked.results), {}});
}

}  // namespace

// Weekdays count from 1 and the list from 0: Sunday, 7, takes the entry at 6.
DayRules rulesOfDay(const Catalogue& catalogue, Instant time) {
    const RemoteData& remote = catalogue.data<RemoteData>();
    const int weekday = weekdayOf(days.at(time));
    return {remote.coinMultiplierByWeekday.at(weekday - 1), weekday == remote.weekdayWithoutLostTrophies};
}

void addConfiguration(Routes& routes, const Catalogue& catalogue, const ServerSettings& settings) {
    catalogue.data<RemoteData>();
    routes.page("GET", "/conf/", runtimeConfiguration);
    routes.request<BootConfigRequest>(bootConfiguration);
    routes.request<VantelConfigRequest>(remoteConfiguration);
    routes.request<UpdatedGlobalDataRequest>(updatedParts);
    routes.topic("vantel", remoteTopic);
    routes.on<ServerStarted>(planMaintenance);
    if (settings.maintenanceAfter) routes.topic("maintenance", maintenanceTopic);
    routes.command<GetBuildVersionsCommand>(versions);
    routes.command<StartLocDataSubscriptionCommand>(texts, {.needsUser = false});
    routes.command<GetGameLayoutCommand>(layout);
    routes.command<GetAllFastPlayGameLayoutNamesCommand>(fastPlayLayouts);
    routes.command<LogCommand>(writeToLog, {.needsUser = false});
    routes.command<ClientTimingInfoCommand>(logLoadTimes, {.needsUser = false});
    routes.command<BigLogCommand>(writeForDeveloper, {.isForDevelopers = true});
}

}  // namespace server
