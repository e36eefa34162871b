/*
 * Shows and edits the properties of a single ball or ring and the rules of the whole layout. The
 * panels work directly on live data, the ball's ChallengeBall and the adapter's
 * currentGameMetaInfo, then refresh themselves and report the change to the view or through
 * onChanged. Values are put into the inputs with the setters that do not notify, so that showing a
 * value is not taken for an edit. init must come before the other methods, since it stores the
 * item, view or adapter they use.
 */
#include "game/features/campaign/editor/EditorPanels.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Dropdown.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"
#include "game/features/campaign/editor/SelectedChallengeLayoutUIView.h"
#include "game/table/hud/BallPips.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/physics/PoolBall.h"

namespace {

using MetaInfo = ChallengeMetaInfo::SerializableData;
using RandomType = ChallengeMetaInfo::RandomType;
// Paired with the randomizers toggles by index, so both must keep the same order and there may be
// no more toggles than flags.
constexpr RandomType randomizerFlags[] = {RandomType::Default, RandomType::FlipOverX, RandomType::FlipOverY,
                                          RandomType::NoRandomization};

// The names of an enum that counts from 0.
template<class E>
std::vector<std::string> namesUpTo(E last) {
    std::vector<std::string> names;
    // The last value is included: a last value of 2 gives three names. Index and enum value agree,
    // which lets the dropdown handlers cast one to the other.
    for (int value = 0; value <= static_cast<int>(last); ++value) names.push_back(enumName(static_cast<E>(value)));
    return names;
}

// A dimmed group also stops taking clicks, so it is disabled and not merely paler.
void dim(CanvasGroup& group, bool isDimmed) {
    group.alpha = isDimmed ? 0.5f : 1;
    group.blocksRaycasts = !isDimmed;
}

}  // namespace

std::string nameOfEditorItem(const Object& item) {
    const PoolBall* const ball = item.getComponent<PoolBall>();
    // Whatever has no PoolBall counts as a ring.
    if (!ball) return localized("editor.ring");
    return ball->isCueBall() ? localized("playerhud.cue-ball")
                             : localized("editor.ball", {{"id", std::to_string(ball->id)}});
}

// ---- BallPropertiesTemplateController ----

using Panel = BallPropertiesTemplateController;

void BallPropertiesTemplateController::describe(TypeDescription<BallPropertiesTemplateController>& type) {
    type.name("BallPropertiesTemplateController")
        .base<Component>()
        .field("ballNameText", &Panel::ballNameText, required)
        .field("roleText", &Panel::roleText, required)
        .field("picture", &Panel::picture, required)
        .field("ballType", &Panel::ballType, required)
        .field("targetOrder", &Panel::targetOrder, required)
        .operation("togglePropertiesContainer", &Panel::togglePropertiesContainer)
        .operation("onChangingBallType", &Panel::onChangingBallType)
        .operation("onChangingTargetOrder", &Panel::onChangingTargetOrder);
}

void BallPropertiesTemplateController::init(Object& ballOrRing, SelectedChallengeLayoutUIView& layoutView) {
    item = &ballOrRing;
    view = &layoutView;
    ballNameText->setText(nameOfEditorItem(*item));
    if (const PoolBall* const ball = item->getComponent<PoolBall>())
        picture->setSprite(BallPipController::spriteOfBall(ball->id));
    // Null for an item without a challenge role. The inputs below then stay unfilled, and
    // showSelection keeps them closed.
    role = item->getComponent<ChallengeBall>();
    if (!role) return;
    // The options come before the value, which is an index into them. ExplodingBall has to be the
    // last type of the enum; a type added behind it would be missing from the dropdown.
    ballType->setOptions(namesUpTo(ChallengeBall::BallType::ExplodingBall));
    ballType->setValueWithoutNotify(static_cast<int>(role->ballType));
    targetOrder->setTextWithoutNotify(std::to_string(role->targetOrder));
}

void BallPropertiesTemplateController::showSelection() {
    const bool isSelected = view->isSelected(*item);
    Looks& looks = *getComponent<Looks>();
    // The details open only for a selected item that has a role, and the order shows only for
    // target balls, so both depend on the role as well as on the selection.
    looks.show("selected", isSelected);
    looks.show("open", isSelected && role);
    looks.show("ordered", role && role->isTargetBall());
    roleText->setText(role ? enumName(role->ballType) : "");
}

void BallPropertiesTemplateController::togglePropertiesContainer() {
    view->isSelected(*item) ? view->deselectItem(*item) : view->selectItem(item.get());
}

void BallPropertiesTemplateController::onChangingBallType(int index) {
    role->ballType = static_cast<ChallengeBall::BallType>(index);
    // The new type may show or hide the order field, so the panel is refreshed before the view
    // hears of the change.
    showSelection();
    view->onChangingRole(*role);
}

void BallPropertiesTemplateController::onChangingTargetOrder(std::string text) {
    // Text that is not a number leaves the former order in place. The check for changes runs
    // either way.
    if (std::int64_t order = 0; parseNumber(text, order)) role->targetOrder = static_cast<int>(order);
    view->checkIfModified();
}

// ---- ChallengeMetaInfoController ----

using Meta = ChallengeMetaInfoController;

void ChallengeMetaInfoController::describe(TypeDescription<ChallengeMetaInfoController>& type) {
    type.name("ChallengeMetaInfoController")
        .base<Component>()
        .field("onChanged", &Meta::onChanged)
        .field("pocketRuleSection", &Meta::pocketRuleSection, required)
        .field("invalidatePocketOnSinkingBall", &Meta::invalidatePocketOnSinkingBall, required)
        .field("useSameNumberOfPockets", &Meta::useSameNumberOfPockets, required)
        .field("pockets", &Meta::pockets)
        .field("randomizers", &Meta::randomizers)
        .field("pocketOptions", &Meta::pocketOptions, required)
        .field("pocketVariationOptions", &Meta::pocketVariationOptions, required)
        .field("randomCueballMovementRadius", &Meta::randomCueballMovementRadius, required)
        .field("radiusText", &Meta::radiusText, required);
}

void ChallengeMetaInfoController::init(ChallengeEditorAdapter& editorAdapter) {
    // exchange returns the former adapter, which is null only the first time. A later init swaps
    // the adapter without listening again; otherwise each change would be handled twice.
    if (!std::exchange(adapter, &editorAdapter)) listen();
    show();
}

template<class Change>
auto ChallengeMetaInfoController::edit(Change change) {
    // Wraps a change into a handler; auto lets the same wrapper take the bool, int or float of the
    // different inputs. The data changes first, because the table and the panel are both drawn
    // from it, and listeners hear last. The adapter is looked up at each call, so the handlers
    // follow a swapped one.
    return [this, change](auto value) {
        change(adapter->currentGameMetaInfo, value);
        adapter->showMetaInfo();
        show();
        onChanged.raise();
    };
}

void ChallengeMetaInfoController::listen() {
    const auto bind = [this](Toggle& toggle, bool MetaInfo::* flag) {
        toggle.onValueChanged.add(*this, edit([flag](MetaInfo& info, bool on) { info.*flag = on; }));
    };
    bind(*pocketRuleSection, &MetaInfo::usePocketRule);
    bind(*invalidatePocketOnSinkingBall, &MetaInfo::invalidatePocketOnSinkingBall);
    bind(*useSameNumberOfPockets, &MetaInfo::useSameNumberOfPockets);
    for (const Ref<Toggle>& pocket : pockets)
        pocket->onValueChanged.add(*this, edit([this](MetaInfo& info, bool) {
            // The list is built anew from all toggles, not just the one that changed. Without a
            // list every pocket counts as valid, so the first click has to write out the rest:
            // with six toggles on, switching off number 2 leaves 0, 1, 3, 4, 5.
            info.validPocketIds.emplace();
            for (int id = 0; id < std::ssize(pockets); ++id)
                if (pockets[id]->isOn()) info.validPocketIds->push_back(id);
        }));
    for (std::size_t index = 0; index < randomizers.size(); ++index)
        randomizers[index]->onValueChanged.add(*this, edit([index](MetaInfo& info, bool on) {
            // Goes through withRandomizer because one choice can push out others; the refresh
            // afterwards corrects the other toggles.
            info.randomType = ChallengeEditorAdapter::withRandomizer(info.randomType, randomizerFlags[index], on);
        }));
    // Random has to be the last value of the enum. init calls show only after this, so the options
    // are there when the value is set.
    pocketVariationOptions->setOptions(namesUpTo(ChallengeMetaInfo::PocketVariation::Random));
    pocketVariationOptions->onValueChanged.add(*this, edit([](MetaInfo& info, int index) {
        info.pocketVariation = static_cast<ChallengeMetaInfo::PocketVariation>(index);
    }));
    randomCueballMovementRadius->onValueChanged.add(
        *this, edit([](MetaInfo& info, float radius) { info.cueballRadiusOfMovement = radius; }));
}

void ChallengeMetaInfoController::show() {
    const MetaInfo& info = adapter->currentGameMetaInfo;
    pocketRuleSection->setIsOnWithoutNotify(info.usePocketRule);
    invalidatePocketOnSinkingBall->setIsOnWithoutNotify(info.invalidatePocketOnSinkingBall);
    useSameNumberOfPockets->setIsOnWithoutNotify(info.useSameNumberOfPockets);
    // A missing list shows each pocket as on, while an empty list shows none.
    for (int id = 0; id < std::ssize(pockets); ++id)
        pockets[id]->setIsOnWithoutNotify(!info.validPocketIds || std::ranges::count(*info.validPocketIds, id) > 0);
    pocketVariationOptions->setValueWithoutNotify(static_cast<int>(info.pocketVariation));
    dim(*pocketOptions, !info.usePocketRule);

    // Only the two flips go together; any other choice has to be taken back first.
    const bool flips = hasFlag(info.randomType, RandomType::FlipOverXAndY);
    for (std::size_t index = 0; index < randomizers.size(); ++index) {
        const RandomType flag = randomizerFlags[index];
        const bool isOn = hasFlag(info.randomType, flag);
        randomizers[index]->setIsOnWithoutNotify(isOn);
        // With None, each toggle is open. With Default on, Default itself stays bright so that it
        // can be taken back, and the other three are dimmed.
        const bool fits = info.randomType == RandomType::None || (flips && hasFlag(flag, RandomType::FlipOverXAndY));
        dim(*randomizers[index]->getComponent<CanvasGroup>(), !isOn && !fits);
    }
    randomCueballMovementRadius->setValueWithoutNotify(info.cueballRadiusOfMovement);
    // Always two decimals, so 0.5 reads 0.50; the stored radius keeps its full precision.
    radiusText->setText(formatText("{0:0.00}", info.cueballRadiusOfMovement));
}

// ---- PopOverBasic ----

void PopOverBasic::describe(TypeDescription<PopOverBasic>& type) {
    type.name("PopOverBasic").base<Component>().field("element", &PopOverBasic::element, required);
}
