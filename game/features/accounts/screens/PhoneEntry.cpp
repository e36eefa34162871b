/*
 * Takes a phone number with its country, has a code sent to it, and then uses the code that the
 * player types. The number section hands the service's answer to the code section together with a
 * mode, which decides whether the code secures the account in play, signs in, or finds the
 * number's owner. The sections and the modal are components of one object and reach each other
 * through getComponent. A component can go away while a call to the service is running, so isAlive
 * is asked before the modal is used again.
 */
#include "game/features/accounts/screens/PhoneEntry.h"

#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/Files.h"
#include "engine/data/Folders.h"
#include "engine/types/Json.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/accounts/screens/AccountServices.h"
#include "game/features/accounts/screens/CodeField.h"
#include "game/features/accounts/screens/UIAccountManagementModalController.h"
#include "game/flow/FlowManager.h"
#include "game/flow/login/LoginManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

namespace {

using Number = StartAccountValidationModalController;
using Code = CompleteAccountValidationModalController;
using Modal = UIAccountManagementModalController;
using enum AccountVerificationCode;

// Five typed characters are enough to enable the number's button, while a code needs exactly six,
// blanks not counted.
constexpr std::size_t shortestNumber = 5, codeLength = 6;
constexpr const char* codeLockKey = "COMPLETE_VALIDATION_MODAL_INPUT_LOCK";

// A row owns its country, so it doesn't depend on the list that showCountries builds and drops.
struct CountryListItemModel : LazyGeneralItemModel {
    explicit CountryListItemModel(CountryCodes country)
        : LazyGeneralItemModel("ui_accountManagement_countryCode_btn"), country(std::move(country)) {}
    CountryCodes country;
};

// The English name is the end of the key: "United States" is looked up as "country.United States".
std::string countryText(const std::string& englishName) { return localized("country." + englishName); }

// By name, in the player's language.
std::vector<CountryCodes> allCountries() {
    // Read from the file at each call, so a caller owns the list and may move entries out of it,
    // as showCountries does.
    auto countries = fromJson<std::vector<CountryCodes>>(readFile(contentFolder() + "/Data/country_area_codes.json"));
    // Translated before sorting, because the order goes by the words that the player sees.
    for (CountryCodes& entry : countries) entry.country = countryText(entry.country);
    const auto isBefore = [](const std::string& a, const std::string& b) {
        return Culture::current().compare(a, b) < 0;
    };
    // The culture's comparison is needed because a plain one goes by bytes and would put a name
    // that begins with É after Z.
    std::ranges::sort(countries, isBefore, &CountryCodes::country);
    return countries;
}

// Either status opens the code section. Other answers leave the player without a new code, and the
// callers tell him why.
bool wasCodeSent(const AccountVerificationStatus& answer) {
    return answer.statusCode == IN_PROGRESS || answer.statusCode == ACCOUNT_RECOVERY_IN_PROGRESS;
}

// A call that fails counts as a refusal for no known reason.
Task<AccountVerificationStatus> answerOf(Promise<AccountVerificationStatus> call) try {
    co_return co_await call;
} catch (const Exception&) {
    // Only the status code is given here, so callers look at it before they keep or use the rest
    // of an answer.
    co_return AccountVerificationStatus{UNKNOWN};
}

}  // namespace

// These names must match the keys in country_area_codes.json, or the entries are not filled.
void CountryCodes::describe(TypeDescription<CountryCodes>& type) {
    type.field("country", &CountryCodes::country).field("code", &CountryCodes::code);
}

// ---- the number ----

void StartAccountValidationModalController::describe(TypeDescription<StartAccountValidationModalController>& type) {
    type.name("StartAccountValidationModalController")
        .base<Component>()
        .field("title", &Number::title, required)
        .field("submitInstructions", &Number::submitInstructions, required)
        .field("curCountryText", &Number::curCountryText, required)
        .field("phoneNumberInputField", &Number::phoneNumberInputField, required)
        .field("submitBtn", &Number::submitBtn, required)
        .field("countryScroll", &Number::countryScroll, required)
        .operation("again", &Number::again)
        .operation("showCountries", &Number::showCountries)
        .operation("submit", &Number::submit);
}

// Can run again on the same section: it clears the number, goes back to the usual country and,
// through onItemSelected, shows the section.
void StartAccountValidationModalController::setup(bool isSignIn) {
    signIn = isSignIn;
    // The start of both keys. For signing in, the title's key becomes
    // "auth.accountManagement.phoneNumber-sigin-title".
    const std::string words =
        signIn ? "auth.accountManagement.phoneNumber-sigin-" : "auth.accountManagement.startValidation.verify-";
    title->setText(localized(words + "title"));
    submitInstructions->setText(localized(words + "instructions"));
    // Without this, each further setup would add one more handler. The field is also emptied
    // before the new one listens, which is why the button is disabled by hand below.
    phoneNumberInputField->onValueChanged.removeCodeListeners();
    phoneNumberInputField->setText("");
    submitBtn->setInteractable(false);
    phoneNumberInputField->onValueChanged.add(
        *this, [this](const std::string& typed) { submitBtn->setInteractable(typed.size() >= shortestNumber); });

    const std::vector<CountryCodes> countries = allCountries();
    // Sought by its translated name, since allCountries has already replaced the English ones.
    const auto usual = std::ranges::find(countries, countryText("United States"), &CountryCodes::country);
    // If the usual country isn't found, the first in the player's order is taken, so the file must
    // hold at least one.
    onItemSelected(usual == countries.end() ? countries.front() : *usual);
}

void StartAccountValidationModalController::showCountries() {
    getComponent<Modal>()->showSection("countries");
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    int chosen = 0;
    for (CountryCodes& country : allCountries()) {
        // Taken before the row is added, so the size is this row's own index: with two rows in the
        // list, the third country gets 2. It must also come before the move, which empties the
        // name. Without a match the list opens at 0.
        if (isSelected(country)) chosen = static_cast<int>(rows.size());
        rows.push_back(std::make_shared<CountryListItemModel>(std::move(country)));
    }
    countryScroll->data.ResetItems(rows);
    countryScroll->ScrollTo(chosen, false, true).done();
}

// Ends a choice from the list as well as setup. The country is copied, because setup passes an
// element of a list that ends with it.
void StartAccountValidationModalController::onItemSelected(const CountryCodes& country) {
    selected = country;
    curCountryText->setText(country.code + "   " + country.country);
    getComponent<Modal>()->showSection("number");
}

Task<> StartAccountValidationModalController::sendCode() {
    Modal& modal = *getComponent<Modal>();
    const InputLock lock = modal.lockInput("START_VALIDATION_MODAL_INPUT_LOCK");
    // Copied before the wait, so that the number reported as already in use is the one that was
    // sent, whatever the field holds by then.
    const std::string country = selected.code, number = phoneNumberInputField->text();
    // Drops a provider that an earlier account swap may have set, which would go on answering with
    // that swap's code.
    if (signIn) sms().setUserCodeProvider({});
    const AccountVerificationStatus answer =
        co_await answerOf(signIn ? sms().initiateSmsAuth(country, number) : sms().startVerification(country, number));
    if (!isAlive()) co_return;
    // The code section gets the whole answer, because it needs the number for sending again and
    // the expiry time for its countdown.
    if (wasCodeSent(answer))
        getComponent<Code>()->setup({answer, signIn ? Code::Mode::SIGNIN : Code::Mode::SECURE});
    else if (answer.statusCode == PHONE_NUMBER_ALREADY_IN_USE)
        co_await modal.phoneNumberAlreadyLinked(country, number);
    else
        FlowManager::instance()->showAccountVerificationError(answer.statusCode);
}

void CountryListItemController::describe(TypeDescription<CountryListItemController>& type) {
    using C = CountryListItemController;
    type.name("CountryListItemController")
        .base<Component>()
        .field("countryName", &C::countryName, required)
        .field("countryCode", &C::countryCode, required)
        .field("mark", &C::mark, required)
        .operation("onSelected", &C::onSelected);
}

void CountryListItemController::setData(LazyGeneralItemModel& model) {
    // The list may hold only CountryListItemModel rows, as the cast throws for another kind.
    data = dynamic_cast<CountryListItemModel&>(model).country;
    countryName->setText(data.country);
    countryCode->setText(data.code);
    mark->setActive(getComponentInParent<Number>()->isSelected(data));
}

// The number's controller also closes the list, by showing its own section.
void CountryListItemController::onSelected() { getComponentInParent<Number>()->onItemSelected(data); }

// ---- the code ----

void CompleteAccountValidationModalController::describe(
    TypeDescription<CompleteAccountValidationModalController>& type) {
    type.name("CompleteAccountValidationModalController")
        .base<Component>()
        .field("title", &Code::title, required)
        .field("submitInstructions", &Code::submitInstructions, required)
        .field("phoneNumberSentTo", &Code::phoneNumberSentTo, required)
        .field("newNumberCountdown", &Code::newNumberCountdown, required)
        .field("timer", &Code::timer, required)
        .field("codeInputField", &Code::codeInputField, required)
        .field("submitBtn", &Code::submitBtn, required)
        .operation("onSubmitClicked", &Code::onSubmitClicked)
        .operation("onNoCodeReceivedClicked", &Code::onNoCodeReceivedClicked)
        .operation("onResendCodeClicked", &Code::onResendCodeClicked);
}

void CompleteAccountValidationModalController::setup(LoadData data) {
    loadData = std::move(data);
    // Taking over a number shows the same words as securing does, although submit treats its code
    // differently.
    const bool isSignIn = loadData.mode == Mode::SIGNIN;
    title->setText(localized(isSignIn ? "auth.complete-signin-title" : "auth.completeVerification.title"));
    submitInstructions->setText(
        localized(isSignIn ? "auth.verification.recover-instructions" : "auth.verification.verify-instructions"));
    expectCode(*codeInputField, *submitBtn, codeLength);
    getComponent<Modal>()->showSection("code");
}

Task<> CompleteAccountValidationModalController::submit() {
    const std::string code = codeInputField->text();
    // Must come before the promise is resolved below, because securing resolves it only once the
    // code is accepted.
    if (loadData.mode == Mode::SECURE) co_return co_await secure(code);
    if (loadData.promise) loadData.promise->resolve();
    if (loadData.mode == Mode::SWAP_ACCOUNT) {
        // The provider holds its own copy of the code and answers at once, so the lookup that
        // follows can get it without asking the player again.
        sms().setUserCodeProvider([code] { return Promise<std::string>::resolved(code); });
        co_await getComponent<Modal>()->lookUpOwnerOfNumber();
    } else if (co_await LoginManager::instance()->loginWithPhoneNumber(code) && isAlive()) {
        getComponent<Modal>()->closeForSignIn();
    }
}

Task<> CompleteAccountValidationModalController::secure(std::string code) {
    InputLock lock = getComponent<Modal>()->lockInput(codeLockKey);
    const AccountVerificationStatus answer = co_await answerOf(sms().completeVerification(code));
    // Released by hand, because the lock would otherwise last through the celebration that is
    // awaited below.
    lock.release();
    if (!answer.isVerified()) co_return FlowManager::instance()->showAccountVerificationError(answer.statusCode);
    if (loadData.promise) loadData.promise->resolve();
    if (isAlive()) co_await getComponent<Modal>()->celebrateSecuredAccount();
}

// ---- when none has come ----

void CompleteAccountValidationModalController::onNoCodeReceivedClicked() {
    phoneNumberSentTo->setText(Text::escape('(' + loadData.status.countryCode + ") " + loadData.status.phoneNumber));
    getComponent<Modal>()->showSection("code waiting");
    // No second that is shown equals -1, so the next update writes both texts even if the same
    // second was shown before.
    shownSeconds = -1;
    updateTimer();
}

void CompleteAccountValidationModalController::onFrame() {
    // Only while the timer is visible. Otherwise an expired code would pull the player out of
    // whichever section he is in.
    if (timer->isActiveAndEnabled()) updateTimer();
}

void CompleteAccountValidationModalController::updateTimer() {
    const Duration left = loadData.status.expireTime - TimeUtil::now();
    // The fraction is cut off, so with 0.9 seconds left this is 0 and the code already counts as
    // expired.
    const auto seconds = static_cast<std::int64_t>(left.totalSeconds());
    if (seconds < 1) return getComponent<Modal>()->showSection("code expired");
    // Stores the new second and compares the old one, so the texts change once a second and not at
    // every frame.
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    timer->setText(TimeUtilFormatter::timeRemainingFormatMMS(left));
    // Whole minutes plus one: 59 seconds give 1, 60 give 2 and 125 give 3.
    newNumberCountdown->setText(
        localized("auth.verification.wrong-number", {{"time", localizedNumber(seconds / 60 + 1)}}));
}

// The code that takes a number over is one for signing in.
Task<> CompleteAccountValidationModalController::resend() {
    InputLock lock = getComponent<Modal>()->lockInput(codeLockKey);
    const AccountVerificationStatus sent = loadData.status;
    const AccountVerificationStatus answer =
        co_await answerOf(loadData.mode == Mode::SECURE ? sms().startVerification(sent.countryCode, sent.phoneNumber)
                                                        : sms().initiateSmsAuth(sent.countryCode, sent.phoneNumber));
    if (!isAlive()) co_return;
    if (wasCodeSent(answer)) {
        // Brings the new expiry time, from which the countdown goes on. After a refusal the old
        // status stays, so its number can be tried again.
        loadData.status = answer;
        tellPlayer("auth.verification.resent-body", "auth.verification.resent-title").done();
    } else {
        FlowManager::instance()->showAccountVerificationError(answer.statusCode);
        getComponent<Modal>()->showSection("code expired");
    }
}
