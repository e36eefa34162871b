/*
 * Draws the parts that standings and divisions have in common: tabs to choose a division, an alert
 * with its logo, and a row for one ranked player. Tabs are tied to divisions by their place alone,
 * and only a tab being switched on by the player raises onSelected, while show() sets them
 * silently. A row shows its rank at once and its name and picture later, when the lookup answers.
 * Since rows are reused, each remembers whose lookup it last began and ignores answers for someone
 * else.
 */
#include "game/features/tournaments/widgets/EventRanking.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/RecyclingList.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/core/text/NumberExtensions.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

// Text and logo are both found by the enum's name, so a new division needs a text under "leagues."
// and an image "division_" with that name.
std::string divisionName(DivisionType division) { return localized("leagues." + enumName(division)); }

void showDivisionLogo(WebImage& image, DivisionType division) {
    image.setResourceImageDefaultOnFail("Images/divisions/division_" + enumName(division)).done();
}

void scrollToRow(RecyclingList& list, int index) {
    startTask(list, [&list, index]() -> Task<> {
        // A list that isn't laid out yet can't be scrolled, so this waits for it, and then for one
        // frame more. The list's own token ends the wait when the list goes away, which keeps the
        // captured reference from outliving it.
        co_await until([&list] { return list.IsInitialized() && list.isActiveAndEnabled(); }, list.lifeToken());
        co_await nextFrame(list.lifeToken());
        // The list may have become shorter during the wait.
        if (index < list.itemCount()) list.scrollTo(index, 0.5f, 0.5f);
    }).forget();
}

// ---- DivisionTabs ----

void DivisionTabs::describe(TypeDescription<DivisionTabs>& type) {
    type.name("DivisionTabs").base<Component>().field("tabs", &DivisionTabs::tabs, required);
}

void DivisionTabs::onWake() {
    for (int index = 0; const Ref<TavToggle>& tab : tabs) {
        // The index is cast to the division, so the order of tabs in the template must be that of
        // the enum.
        tab->onValueChanged.add(*this, [this, division = static_cast<DivisionType>(index++)](bool isOn) {
            // The tab that is being switched off reports a change as well; it is ignored.
            if (isOn) onSelected.raise(division);
        });
    }
}

// The selected division must have a tab, as at() throws otherwise. Tabs of divisions that aren't
// in the list are hidden.
void DivisionTabs::show(const std::vector<DivisionType>& divisions, DivisionType selected) {
    tabs.at(static_cast<std::size_t>(selected))->setIsOnWithoutNotify(true);
    for (int index = 0; const Ref<TavToggle>& tab : tabs) {
        const auto division = static_cast<DivisionType>(index++);
        tab->object().setActive(std::ranges::find(divisions, division) != divisions.end());
        if (division != selected) tab->setIsOnWithoutNotify(false);
    }
}

void DivisionTabs::setInteractable(bool canChoose) {
    for (const Ref<TavToggle>& tab : tabs) {
        tab->setInteractable(canChoose);
        // The chosen tab keeps its usual look even when barred. As this reads isOn, call it after
        // show(), or the look follows the former choice.
        tab->getComponent<Looks>()->show("barred", !canChoose && !tab->isOn());
    }
}

// ---- TournamentAlertModalController ----

void TournamentAlertModalController::describe(TypeDescription<TournamentAlertModalController>& type) {
    type.name("TournamentAlertModalController")
        .base<NotificationController>()
        .field("divisionImage", &TournamentAlertModalController::divisionImage, required);
}

TournamentAlertModalController::LoadData::LoadData(DivisionType division) : division(division) {
    message = localized("leagues.division-not-met-alert-body", {{"divisionName", divisionName(division)}});
}

void TournamentAlertModalController::afterLoad() {
    NotificationController::afterLoad();
    showDivisionLogo(*divisionImage, loadData<LoadData>().division);
}

// ---- RankedPlayerRow ----

void RankedPlayerRow::describe(TypeDescription<RankedPlayerRow>& type) {
    using C = RankedPlayerRow;
    type.name("RankedPlayerRow")
        .base<Component>()
        .field("looks", &C::looks, required)
        .field("rankLabel", &C::rankLabel, required)
        .field("userNameLabel", &C::userNameLabel, required)
        .field("profilePic", &C::profilePic, required);
}

void RankedPlayerRow::show(const std::string& userId, std::optional<int> rank) {
    rankLabel->setText(rank ? toOrdinal(*rank) : "-");
    // With rank 2, place runs through 1, 2, 3 and only "second" is shown. An empty rank equals no
    // number, so every medal goes off, as a reused row needs.
    for (int place = 0; const char* const medal : {"first", "second", "third"}) looks->show(medal, rank == ++place);
    looks->show("own", userId == currentUser()->id);
    // Stores the new id and compares the old one in a single step. When only the rank has changed,
    // name and picture stay and nothing is asked again.
    if (std::exchange(shownUserId, userId) != userId) lookUp(userId).forget();
}

Task<> RankedPlayerRow::lookUp(std::string userId) {
    userNameLabel->setText(localized("common.retrieval"));
    profilePic->reset();
    const auto player = co_await UserInfoManager::instance()->getName(userId);
    // During the wait the row may have been destroyed or given to another player. isAlive comes
    // first because shownUserId belongs to the row.
    if (!isAlive() || shownUserId != userId) co_return;
    // Trimmed before it is escaped; the other way round, the cut could fall inside an escape
    // sequence.
    userNameLabel->setText(Text::escape(NameUtil::trimToLength(player->name)));
    co_await profilePic->setUserAndImage(*player);
}
