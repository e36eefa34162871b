/*
 * Wraps the UIManager's views and popups in free functions. Text goes through wordsOf, which
 * translates a key and leaves other words as they are; questions and messages then end in
 * openGenericPopup, while screens, modals and toasts go straight to loadViewIntoLayer. What
 * reaches the UI does so through ui(), which throws when the scene isn't loaded.
 */
#include "game/ui/framework/Dialogs.h"

#include "engine/base/Log.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/text/LocManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/Notifications.h"
#include "game/ui/framework/views/UIScreen.h"

using enum GenericModalData::EntryMood;

namespace {

UIManager& ui() {
    if (UIManager::instanceInvalid()) throw Exception("The UI scene isn't loaded");
    return *UIManager::instance();
}

bool isKey(const std::string& text) {
    return LocManager::instanceValid() && LocManager::instance()->hasTranslation(text);
}

std::string wordsOf(const std::string& wordsOrKey) { return isKey(wordsOrKey) ? localized(wordsOrKey) : wordsOrKey; }

Promise<> tell(const std::string& message, const std::string& title, GenericModalData::EntryMood mood) {
    // Without a title the popup gets no cross, just the OK button. `all` drops the answer, as the
    // caller only needs to know that the popup is gone.
    return all(ui().openGenericPopup(wordsOf(title), wordsOf(message), !title.empty(), mood, true));
}

}  // namespace

void openScreen(const std::string& path, Box data) {
    ui().loadViewIntoLayer(path, LayerType::Screen, std::move(data)).done();
}

void openModal(const std::string& path, Box data) {
    ui().loadViewIntoLayer(path, LayerType::Popups, std::move(data)).done();
}

void dismissIfOpen(const Ref<UIView>& screen) {
    if (auto* const open = dynamic_cast<UIScreen*>(screen.get())) open->dismiss();
}

// The parameters are taken by value because a coroutine keeps its own copies of those; references
// could dangle after the first wait.
Task<Box> runModal(std::string path, Box data) {
    try {
        const Ref<UIView> modal = co_await ui().loadViewIntoLayer(path, LayerType::Popups, std::move(data));
        if (modal) co_return co_await modal->closed();
    } catch (const CancelledException&) {  // it was closed before it had loaded
    }
    co_return Box();
}

Task<> untilPopupsAreClosed(CancellationToken token) {
    const auto isOpen = [](const Ref<UIView>& view) { return view->loadState() <= UIView::LoadState::DONE_LOADING; };
    // All of them: below one that is closing there may be another.
    const auto areClosed = [=] { return std::ranges::none_of(ui().getUILayer(LayerType::Popups)->views(), isOpen); };
    // Looking first spares the wait when no popup is open.
    if (!areClosed()) co_await until(areClosed, token);
}

Promise<bool> askPlayer(const PlayerQuestion& question) {
    GenericModalData data{wordsOf(question.title), wordsOf(question.message), true, Neutral};
    data.addRejectButton(wordsOf(question.no));
    data.addButton("yes", wordsOf(question.yes));
    return ui().openGenericPopup(std::move(data)).then(ui(), [](const std::optional<std::string>& answer) {
        // Any answer at all means yes, whatever its text. That is why "no" must be a reject
        // button: a second addButton would count as consent too.
        return answer.has_value();
    });
}

Promise<bool> askPlayer(const std::string& message, const std::string& title) {
    return askPlayer(PlayerQuestion{title, message});
}

Promise<> tellPlayer(const std::string& message, const std::string& title) { return tell(message, title, Neutral); }

Promise<> showProblem(const Exception& problem) {
    // Must come before tell, which would throw without a UI and hide the problem that was to be
    // shown.
    if (dynamic_cast<const CancelledException*>(&problem) || UIManager::instanceInvalid()) return Promise<>::resolved();
    logWarning("The player is told of a problem: " + problem.message());
    const auto* const refusal = dynamic_cast<const ServiceApiException*>(&problem);
    // A refusal with the code "full" looks for "errors.full"; if that has no translation, the
    // general text is shown.
    const std::string key = "errors." + (refusal ? refusal->errorCode : problem.message());
    return tell(isKey(key) ? key : "common.something-went-wrong", "common.alert", Sad);
}

void showToast(const std::string& text) {
    ui().loadViewIntoLayer(TemplatePaths::AutoDismissNotification, LayerType::Notification,
                           AutoDismissNotification::LoadData{wordsOf(text)})
        .done();
}
