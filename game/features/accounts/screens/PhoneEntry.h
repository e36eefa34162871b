// The account modal's two sections for a phone: the number with its country, and the code that was sent to it.
#pragma once
#include "engine/async/Task.h"
#include "game/online/accounts/SmsCodeServiceApi.h"
#include "game/ui/framework/lists/LazyRows.h"

class InputField;
class Looks;
class TavButton;
class TavGeneralScrollAdapter;
class Text;
class UIAccountManagementModalController;

struct CountryCodes {
    static void describe(TypeDescription<CountryCodes>& type);
    // The name is English in the file and translated in the lists that allCountries returns.
    std::string country, code;
};

class StartAccountValidationModalController : public Component {
public:
    static void describe(TypeDescription<StartAccountValidationModalController>& type);

    void setup(bool isSignIn);  // else it secures the account
    // Keeps the purpose of the last setup, so the player can enter another number for it.
    void again() { setup(signIn); }
    void submit() { sendCode().forget(); }
    void onItemSelected(const CountryCodes& country);
    // Compared by name, because countries can share a code: the United States and Canada both have
    // 1.
    bool isSelected(const CountryCodes& country) const { return country.country == selected.country; }

private:
    void showCountries();
    Task<> sendCode();

    Ref<Text> title, submitInstructions, curCountryText;
    Ref<InputField> phoneNumberInputField;
    Ref<TavButton> submitBtn;
    Ref<TavGeneralScrollAdapter> countryScroll;
    // Its code goes to the service with the number, and its translated name marks the row in the
    // list.
    CountryCodes selected;
    bool signIn = false;
};

class CountryListItemController : public LazyGeneralItem {
public:
    static void describe(TypeDescription<CountryListItemController>& type);
    void setData(LazyGeneralItemModel& model) override;
    void onSelected();

private:
    Ref<Text> countryName, countryCode;
    Ref<Object> mark;
    CountryCodes data;
};

// Call setup first: the other methods take the number, the expiry time and the purpose of the code
// from what it stores.
class CompleteAccountValidationModalController : public Component {
public:
    static void describe(TypeDescription<CompleteAccountValidationModalController>& type);
    enum class Mode { SIGNIN, SECURE, SWAP_ACCOUNT };
    struct LoadData {
        // Replaced whenever a code is sent again, so it describes the latest one.
        AccountVerificationStatus status;
        // Without a choice this is SIGNIN, the first of the modes.
        Mode mode{};
        std::optional<Promise<>> promise = {};  // resolved when the code has been given, or for SECURE accepted
    };

    void setup(LoadData data);
    void onSubmitClicked() { submit().forget(); }
    void onNoCodeReceivedClicked();
    void onResendCodeClicked() { resend().forget(); }

protected:
    void onFrame() override;

private:
    Task<> submit();
    Task<> secure(std::string code);
    Task<> resend();
    void updateTimer();

    Ref<Text> title, submitInstructions, phoneNumberSentTo, newNumberCountdown, timer;
    Ref<InputField> codeInputField;
    Ref<TavButton> submitBtn;
    LoadData loadData;
    // The second that the timer shows now. Shown values are at least 1, so -1 forces a fresh text.
    std::int64_t shownSeconds = -1;
};
