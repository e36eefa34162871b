/*
 * Shows the picture of a guild, found by its id or given directly as an address or a texture.
 * `lookUpAndShow` fetches the summary and passes its logo to `setImageUrl`; an update event for
 * the same guild runs that path again. `guildId` is the shared state: it names the guild wanted
 * now, lets a late answer be recognised as outdated, and decides whether a press opens the
 * summary.
 */
#include "game/ui/widgets/GuildPicController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/guilds/api/GuildLoadData.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

void GuildPicController::describe(TypeDescription<GuildPicController>& type) {
    type.name("GuildPicController")
        .base<Component>()
        .field("clubPicImage", &GuildPicController::clubPicImage, required)
        .operation("onButtonPress", &GuildPicController::onButtonPress);
}

void GuildPicController::onFirstFrame() {
    if (EventHub::instanceInvalid()) return;
    EventHub::instance()->subscribe<UserGuildUpdatedEvent>(*this, [this](const UserGuildUpdatedEvent& event) {
        // The id is unchanged here, so `lookUpAndShow` leaves the present picture up while it
        // fetches the new summary.
        if (event.guildData && event.guildData->guildId == guildId) lookUpAndShow(guildId).forget();
    });
}

Task<> GuildPicController::lookUpAndShow(std::string id) {
    // Stores the new id and compares the old one with it in one step. Only a change of guild falls
    // back to the default picture and the loading display.
    if (std::exchange(guildId, id) != id) {
        clubPicImage->setToDefaultImage();
        setLoadingUI(true);
    }
    std::shared_ptr<GuildSummary> summary;
    try {
        // Without the service the summary stays null and ends in `reset`, just as a failed request
        // does.
        if (auto* const guilds = ServiceLocator::safeGetService<GuildServiceApi>())
            summary = co_await guilds->getGuildSummary(id);
    } catch (const Exception&) {  // the default picture says enough
    }
    // During the wait the view may have died, or another call may have changed `guildId`; the
    // older answer must not replace the newer picture.
    if (!isAlive() || guildId != id) co_return;
    if (!summary) co_return reset();
    co_await setImageUrl(summary->logo, id);
}

Promise<> GuildPicController::setImageUrl(const std::string& imageUrl, const std::string& id) {
    // Also overtakes a lookup still under way for another id, which then gives up when it compares
    // ids.
    guildId = id;
    if (imageUrl.empty()) clubPicImage->setToDefaultImage();
    // Needs both a texture and the matching address; then the same picture isn't loaded again.
    const bool isShown = clubPicImage->currentAssignedTexture() && clubPicImage->isFor(imageUrl);
    return imageUrl.empty() || isShown ? Promise<>::resolved() : clubPicImage->setImageUrl(imageUrl);
}

void GuildPicController::setTexture(std::shared_ptr<Texture> texture) {
    // The stored address is emptied because the texture shown from now on didn't come from it.
    clubPicImage->imageUrl.clear();
    clubPicImage->setToDefaultImage();
    clubPicImage->setTexture(std::move(texture));
}

void GuildPicController::setLoadingUI(bool isLoading) { clubPicImage->activateLoadingUI(isLoading); }

// Forgets the season along with the guild, so a later summary doesn't open with the season of the
// former one.
void GuildPicController::reset() {
    guildId.clear();
    guildLeagueSeasonId.clear();
    clubPicImage->setToDefaultImage();
}

std::shared_ptr<Texture> GuildPicController::getClubPicTexture() const {
    return clubPicImage->currentAssignedTexture();
}

void GuildPicController::onButtonPress() {
    if (!guildId.empty()) openModal(TemplatePaths::GuildSummary, GuildSummaryLoadData{guildId, guildLeagueSeasonId});
}
