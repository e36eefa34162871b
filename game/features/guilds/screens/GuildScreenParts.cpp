/*
 * Holds the label that shows a club's place and the small helpers that the club's screens share:
 * short texts, notices, the keyboard, closing popups and finding a season. The label fetches its
 * flag asynchronously and keeps only the newest request. The helpers hold no state of their own
 * and work through the guild service, the dialogs and UIManager.
 */
#include "game/features/guilds/screens/GuildScreenParts.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/Utf.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

void GuildLocationLabel::describe(TypeDescription<GuildLocationLabel>& type) {
    type.name("GuildLocationLabel")
        .base<Component>()
        .field("flagImage", &GuildLocationLabel::flagImage, required)
        .field("countryName", &GuildLocationLabel::countryName);
}

void GuildLocationLabel::setLocation(const std::string& location) {
    const auto code = location.empty() ? std::nullopt : std::optional(location);
    // A place without a translation shows its raw code.
    if (countryName) countryName->setLiteralText(GuildServiceApi::getTranslatedClubLocation(code).value_or(location));
    // Clears the former flag at once, so that a label used again doesn't show it beside the new
    // name while the next one loads.
    flagImage->setSprite(nullptr);
    // Outdates the request for the former place; its late answer would otherwise replace the newer
    // flag.
    newest.begin();
    newest.follow(*this, GuildUtils::guildService().getClubLocationSprite(code),
                  [this](const std::shared_ptr<Sprite>& flag) { flagImage->setSprite(flag); });
}

namespace GuildUtils {

std::string shortDateOf(Instant time) {
    return Culture::device().shortDate(TimeUtil::instantToSystemDateTime(time).date);
}

std::string memberCountOf(std::size_t members) {
    return std::to_string(members) + "/" + std::to_string(guildService().getGuildMaxMembers());
}

void showNotice(const std::string& key) { tellPlayer(key, "common.alert").done(); }

std::string noticeOfRefusal(std::string_view code, const char* otherwise) {
    constexpr std::pair<const char*, const char*> notices[] = {
        {"USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT", "guilds.join-error.requirements-not-met"},
        {"GUILD_FULL", "guilds.join-error.guild-full"},
        {"USER_ALREADY_IN_GUILD", "guilds.join-error.already-in-guild"},
        {"CANNOT_JOIN_GUILD_KICKED", "guilds.join-error.cannot-join-guild-kicked"},
        {"CANNOT_JOIN_GUILD_NOT_PUBLIC", "guilds.join-error.cannot-join-guild-private"}};
    // The codes must match exactly; for any other the caller's own key is returned.
    for (const auto& [known, notice] : notices)
        if (code == known) return notice;
    return otherwise;
}

void askForMessage(Owner& owner, std::function<void(std::string)> send) {
    // The callback may run long after this function has returned, so it holds a copy of `send` and
    // the owner's life token instead of a reference to the owner. The text is cut to the limit
    // again here, counted in UTF-16 units.
    const auto complete = [life = owner.lifeToken(), send](bool success, const std::string& text) {
        if (success && !life.isCancelled() && !isBlank(text)) send(std::string(utf16Prefix(text, MAX_MESSAGE_LENGTH)));
    };
    UIManager::instance()->openGenericKeyboard("", complete, {}, MAX_MESSAGE_LENGTH);
}

void cancelKeyboard() {
    if (UIManager::instanceValid()) UIManager::instance()->forceCancelAnyOpenGenericKeyboard();
}

Promise<> closePopups(const Owner& owner) {
    cancelKeyboard();
    // The empty handler takes up a failure, so callers can wait for this and carry on regardless.
    return layerOf(LayerType::Popups).unloadAndHideAllViews().fail(owner, [] {});
}

GuildInfo::GuildLeagueInstance seasonOf(const GuildInfo& guild, const std::string& guildLeagueSeasonId) {
    if (guildLeagueSeasonId.empty()) throw Exception("guildLeagueSeasonId cannot be null.");
    const auto* const season = guild.getGuildLeagueInstance(guildLeagueSeasonId);
    if (!season) throw Exception("Failed to get guild league instance");
    // Returns a copy, which stays valid when the guild's data is replaced later.
    return *season;
}

}  // namespace GuildUtils
