/*
 * Builds the winding path of a level's challenges and scrolls it to the one being visited. The
 * screen turns the challenges into row data, top row first, and hands it to the list; each row
 * then places its node and its dots from the challenge's number. Neighbouring rows never talk to
 * each other: a row works out where the node below stands from the same windings, so both must use
 * the same list.
 */
#include "game/features/campaign/screens/ChallengeSelectUIController.h"

#include <ranges>

#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/screens/CampaignMapWidgets.h"
#include "game/features/campaign/screens/CampaignWords.h"

// ---- ChallengeNodeItem ----

void ChallengeNodeItem::describe(TypeDescription<ChallengeNodeItem>& type) {
    type.name("ChallengeNodeItem")
        .base<ListViewRow>()
        .field("node", &ChallengeNodeItem::node)
        .field("way", &ChallengeNodeItem::way)
        .field("windings", &ChallengeNodeItem::windings);
}

void ChallengeNodeItem::UpdateImmediateData() {
    // A spacer row has no challenge, and no node or way to fill either.
    if (!data->challengeConfig) return;
    const int number = data->challengeConfig->metadata.number;
    node->setData(*data->challengeConfig, data->isVisiting);
    node->onClicked = data->onClicked;
    node->getComponent<RectTransform>()->setAnchoredPosition({sidewaysOf(number), 0});

    way->object().setActive(data->hasNodeBelow);
    // The way counts as ahead while the user has no record of the challenge it leads to.
    way->show("ahead", !campaignService().getCampaignUserChallenge(data->challengeConfig->id));
    // Positions are relative to this row, so the previous node lies one row height below, at its
    // own sideways place.
    layWay({sidewaysOf(number - 1), -getComponent<RectTransform>()->rect().height}, {sidewaysOf(number), 0});
}

// With four windings, challenges 1 and 5 both take the first entry and challenge 6 the second.
// Number 0, asked for below challenge 1, is raised to the first entry. The list must not be empty,
// as its size divides.
float ChallengeNodeItem::sidewaysOf(int number) const {
    return windings.at(static_cast<std::size_t>(std::max(number - 1, 0)) % windings.size());
}

// The dots keep clear of both nodes: rows lie over each other in any order.
void ChallengeNodeItem::layWay(Vec2 from, Vec2 to) {
    constexpr float clearance = 124;
    // The inset is the clearance as a share of the whole way. For nodes 496 apart it is 0.25, and
    // five dots stand at 0.25, 0.375, 0.5, 0.625 and 0.75. The spacing divides by dots - 1, so a
    // way needs at least two.
    const float inset = clearance / distance(from, to);
    const int dots = way->object().childCount();
    for (int dot = 0; dot < dots; ++dot) {
        const float share = inset + (1 - 2 * inset) * static_cast<float>(dot) / static_cast<float>(dots - 1);
        way->object().child(dot)->getComponent<RectTransform>()->setAnchoredPosition(from + (to - from) * share);
    }
}

// ---- ChallengeSelectUIController ----

using Screen = ChallengeSelectUIController;

void ChallengeSelectUIController::describe(TypeDescription<ChallengeSelectUIController>& type) {
    type.name("ChallengeSelectUIController")
        .base<CampaignMapScreen>()
        .field("nodeList", &Screen::nodeList, required)
        .field("nodeScroll", &Screen::nodeScroll, required);
}

// Ids are compared exactly, case included, and an unknown one gives null.
ChallengeSelectUIController::Challenge ChallengeSelectUIController::challengeOfLink(const std::string& id) const {
    const std::vector<Challenge> all = campaignService().getCampaignChallenges();
    const auto found = std::ranges::find(all, id, &CampaignChallengeConfig::id);
    return found == all.end() ? nullptr : *found;
}

// The last one stands at the top, below some room for the player's picture.
void ChallengeSelectUIController::showChallenges(const std::vector<Challenge>& challenges) {
    // Challenges 1, 2 and 3 become the rows blank, 3, 2, 1. The first challenge ends up at the
    // bottom and is the only one with no node below.
    std::vector rows{std::make_shared<ChallengeNodeItemData>()};
    rows.front()->templateName = "ui_pool_challengeSelect_node_blank";
    for (const Challenge& challenge : challenges | std::views::reverse) {
        ChallengeNodeItemData& row = *rows.emplace_back(std::make_shared<ChallengeNodeItemData>());
        row.challengeConfig = challenge;
        row.isVisiting = challenge == visiting;
        row.hasNodeBelow = challenge != challenges.front();
        // The challenge is captured by value, as the click comes long after this loop and must
        // keep its config alive.
        row.onClicked = [this, challenge] { openChallenge(challenge); };
    }
    nodeList->setData(rows, true);

    const auto own = std::ranges::find(rows, true, &ChallengeNodeItemData::isVisiting);
    // Without a visited challenge the bottom row is used, which is the first challenge, or the
    // blank row if there are none. A row of 200 at 600 in a view of 500 scrolls to 600 - 150 =
    // 450, kept within the list's range. The row is held by its shared pointer because the local
    // vector ends with this function.
    const auto centered = [list = nodeScroll.get(), row = own == rows.end() ? rows.back() : *own] {
        return std::clamp(row->position + (row->size() - list->view().rect().height) / 2, 0.f, list->range().y);
    };
    // Before the screen has finished showing, the list jumps almost at once; later it visibly
    // glides.
    nodeScroll->glideTo(centered, doneShowing() ? 0.3f : 0.01f);
}
