/*
 * Fills the celebration with a club's logo, name and founding date, then raises one of two events
 * to tell a founder from a player who joined. The club comes from the load data or is fetched by
 * the active guild id; both ways end in setData.
 */
#include "game/features/guilds/screens/GuildCelebrationModalController.h"

#include "engine/base/Log.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/widgets/GuildPicController.h"

using namespace GuildUtils;

void GuildCelebrationModalController::describe(TypeDescription<GuildCelebrationModalController>& type) {
    using C = GuildCelebrationModalController;
    type.name("GuildCelebrationModalController")
        .base<UIScreen>()
        .field("logoPreview", &C::logoPreview, required)
        .field("nameField", &C::nameField, required)
        .field("establishedField", &C::establishedField, required)
        .field("onCreated", &C::onCreated)
        .field("onJoined", &C::onJoined);
}

void GuildCelebrationModalController::afterLoad() {
    UIScreen::afterLoad();
    if (const auto* const data = optionalLoadData<LoadData>(); data && data->guildSummary)
        return setData(*data->guildSummary);
    // Reached when the load data is absent or holds a null summary; without an active guild there
    // is nothing to fetch either.
    if (activeGuildId().empty()) {
        logError("No guild id found, can't play guild celebration");
        return dismiss();
    }
    guildService()
        .getGuildSummary(activeGuildId())
        .done(whileLoaded(), [this](const GuildServiceApi::Summary& summary) { setData(*summary); }, [] {});
}

void GuildCelebrationModalController::setData(const GuildSummary& summary) {
    logoPreview->setImageUrl(summary.logo).done();
    nameField->setLiteralText(summary.name);
    establishedField->setText(
        localized("guilds.celebration-founded-title", {{"date", shortDateOf(summary.createdTime)}}));
    // Founding takes an age of at most 150 seconds and fewer than two members: at 60 seconds a
    // club of one raises onCreated and a club of two onJoined; at 151 seconds it is onJoined
    // whatever the count.
    const bool isNew = TimeUtil::now() - summary.createdTime <= Duration::fromSeconds(150);
    (isNew && summary.memberCount < 2 ? onCreated : onJoined).raise();
}
