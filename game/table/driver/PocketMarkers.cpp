// The part of PoolEngineManager that keeps the markers of the pockets.
#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/core/text/LocManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/PocketRingController.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"

namespace {

// NONE gives an empty string. The switch has no default, which lets a compiler warn when a new
// type is added without a text.
std::string textOf(PocketCongratulateType type) {
    switch (type) {
        case PocketCongratulateType::KICK:
            return localized("gameplay.praise.kick");
        case PocketCongratulateType::BANK:
            return localized("gameplay.praise.bank");
        case PocketCongratulateType::COMBO:
            return localized("gameplay.praise.combo");
        case PocketCongratulateType::CAROM:
            return localized("gameplay.praise.carom");
        case PocketCongratulateType::NONE:
            break;
    }
    return {};
}

// Empty refs are skipped, and the list is cleared afterwards. The initialize methods that build
// only into an empty list depend on that to make new markers later.
template<class T>
void destroyAll(std::vector<Ref<T>>& markers) {
    for (const Ref<T>& marker : markers)
        if (marker) destroy(&marker->object());
    markers.clear();
}

// Null when the pocket has no effect, which the callers take as nothing to play. Pockets are
// matched by id, not by address.
GenericTextEffect* effectOf(const std::vector<Ref<GenericTextEffect>>& effects, const PocketListener& pocket) {
    const auto effect = std::ranges::find_if(
        effects, [&](const Ref<GenericTextEffect>& one) { return one && one->pocketListener->id == pocket.id; });
    return effect == effects.end() ? nullptr : effect->get();
}

}  // namespace

// ---- called pockets ----

PoolEngineManager::Markers PoolEngineManager::initializeCallPocketVisuals(
    const std::vector<Ref<PocketListener>>& pocketListeners) {
    // The markers are returned and not stored, so a caller can keep a set apart from
    // callPocketControllers and hand it to the methods below as controllers.
    Markers markers;
    for (const Ref<PocketListener>& pocket : pocketListeners)
        markers.emplace_back(
            &instantiate(templates.callPocket)->getComponent<CallPocketController>()->init(*pocket, *this));
    return markers;
}

Promise<int> PoolEngineManager::enableCallPocketVisuals() {
    // Every marker's callback holds a copy of this one promise, so a tap on whichever pocket
    // resolves what the caller waits for. The markers are not switched off here;
    // disableCallPocketVisuals does that.
    const Promise<int> called(*this);
    for (const Ref<CallPocketController>& marker : callPocketControllers)
        marker->activate(true, [called](int pocketId) { called.resolve(pocketId); });
    return called;
}

// Asks the markers themselves, so there is no separate flag to keep in step with them.
bool PoolEngineManager::waitsForPocket() const {
    return std::ranges::any_of(callPocketControllers, [](const auto& marker) { return marker->takesTaps(); });
}

void PoolEngineManager::enableCallPocketVisual(int pocketId, bool enable, const Markers* controllers) {
    // A null controllers means the table's own markers. The search stops at the first marker with
    // the id, and an unknown id changes nothing.
    for (const Ref<CallPocketController>& marker : controllers ? *controllers : callPocketControllers)
        if (marker->id() == pocketId) return marker->activate(enable);
}

void PoolEngineManager::disableCallPocketVisuals(int excludePocketId, const Markers* controllers) {
    // Sets every marker rather than just switching some off: with 3 excluded, marker 3 is
    // activated even if it was off, and the rest go dark. An id that no marker has turns them all
    // off.
    for (const Ref<CallPocketController>& marker : controllers ? *controllers : callPocketControllers)
        marker->activate(marker->id() == excludePocketId);
}

void PoolEngineManager::highLightValidPockets(const std::vector<int>* validPocketIds, bool highLight,
                                              const Markers* controllers) {
    // Null means that there is no list of valid pockets, and the markers stay as they are.
    if (!validPocketIds) return;
    for (const int id : *validPocketIds) enableCallPocketVisual(id, highLight, controllers);
}

// ---- texts and rings ----

const std::vector<Ref<PocketTextController>>& PoolEngineManager::initializePocketTexts() {
    // Built on the first call and reused after that. The reference returned is to the member
    // itself, so destroyPocketTexts empties it for its holders too.
    if (pocketTexts.empty()) pocketTexts = initializePocketTexts(physicsManager->pocketListeners);
    return pocketTexts;
}

std::vector<Ref<PocketTextController>> PoolEngineManager::initializePocketTexts(
    const std::vector<Ref<PocketListener>>& pockets) {
    // Leaves the member pocketTexts alone; the caller keeps this list and has to see to its
    // removal.
    std::vector<Ref<PocketTextController>> texts;
    for (const Ref<PocketListener>& pocket : pockets)
        texts.emplace_back(&instantiate(templates.pocketText)->getComponent<PocketTextController>()->init(*pocket));
    return texts;
}

void PoolEngineManager::initializePocketRings() {
    // A second call must not put another ring on each pocket.
    if (!pocketRings.empty()) return;
    for (const Ref<PocketListener>& pocket : physicsManager->pocketListeners) {
        auto* const ring =
            instantiate(templates.pocketRing, &pocket->object(), true)->getComponent<PocketRingController>();
        ring->setPocketData(*pocket);
        // Has to run before the ring is added: the list is still empty for the first pocket only,
        // so with six pockets one call gets true and five get false.
        ring->animateOn(pocketRings.empty());  // one sound is enough
        pocketRings.emplace_back(ring);
    }
}

// Makes a new set on every call. Praise and other pocket texts each keep their own, so one does
// not take over the effect that the other is playing.
std::vector<Ref<GenericTextEffect>> PoolEngineManager::initializeGenericTextEffects() {
    std::vector<Ref<GenericTextEffect>> effects;
    for (const Ref<PocketListener>& pocket : physicsManager->pocketListeners) {
        auto* const effect =
            instantiate(templates.textEffect, &pocket->object(), true)->getComponent<GenericTextEffect>();
        effect->setPocketData(*pocket);
        effects.emplace_back(effect);
    }
    return effects;
}

void PoolEngineManager::initializePocketCongratulateTexts() {
    if (pocketCongratulateTexts.empty()) pocketCongratulateTexts = initializeGenericTextEffects();
}
void PoolEngineManager::initializePocketTextEffects() {
    if (pocketTextEffects.empty()) pocketTextEffects = initializeGenericTextEffects();
}

// Destroying a list that is already empty is harmless, so these six need no check before the call.
void PoolEngineManager::destroyCallPocketVisuals() { destroyAll(callPocketControllers); }
void PoolEngineManager::destroyRailHighlighters() { destroyAll(railHighlighters); }
void PoolEngineManager::destroyPocketRings() { destroyAll(pocketRings); }
void PoolEngineManager::destroyPocketTexts() { destroyAll(pocketTexts); }
void PoolEngineManager::destroyPocketCongratulateTexts() { destroyAll(pocketCongratulateTexts); }
void PoolEngineManager::destroyPocketTextEffects() { destroyAll(pocketTextEffects); }

// The texts stay in the list, ready for use again; destroyPocketTexts is what removes them. The
// player makes no difference here.
void PoolEngineManager::turnOffPocketTextAnimation(const Player&) {
    for (const Ref<PocketTextController>& text : pocketTexts) text->animateOff(false);
}

void PoolEngineManager::turnOffTableBonuses(const Player& player) {
    turnOffPocketTextAnimation(player);
    turnOffFeltBonus(player, false);
}

void PoolEngineManager::playPocketCongratulation(const PocketListener& pocket, PocketCongratulateType type,
                                                 float startDelay) {
    // The effect is looked up now and not after the delay. A pocket without one gets no praise,
    // for instance before initializePocketCongratulateTexts has run.
    if (GenericTextEffect* const effect = effectOf(pocketCongratulateTexts, pocket))
        delayedCall(*effect, startDelay,
                    [effect, type] { effect->startAnimation(textOf(type), GenericTextEffectAnim::SHRINK_IN).done(); });
}

Promise<> PoolEngineManager::playPocketTextEffect(const PocketListener& pocket, const std::string& text,
                                                  GenericTextEffectAnim anim) {
    GenericTextEffect* const effect = effectOf(pocketTextEffects, pocket);
    // The continuation drops the result of the animation, leaving a promise that only tells when
    // it is over. Without an effect it is resolved at once, so a caller that waits is not held up.
    return effect ? effect->startAnimation(text, anim).continueWith(*this, [] {}) : Promise<>::resolved();
}

// Plays at a free position with the one shared effect, instead of looking for that of a pocket.
Promise<> PoolEngineManager::playGenericTextEffect(const std::string& text, Vec3 position, GenericTextEffectAnim anim) {
    if (!genericTextEffect) return Promise<>::resolved();
    return genericTextEffect->startAnimation(text, position, anim).continueWith(*this, [] {});
}
