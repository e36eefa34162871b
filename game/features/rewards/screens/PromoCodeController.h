// The field in which a promo code or a friend's code is redeemed, on the screen of free rewards and in a modal.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class InputField;
class TavButton;
class Text;
struct RedeemPromoCodeResponse;

class PromoCodeController : public Component {
public:
    static void describe(TypeDescription<PromoCodeController>& type);
    static constexpr const char* redeemLockKey = "REDEEM_PROMO_CODE_INPUT_LOCK";

    // Why the code was refused, in the player's words; none when it was accepted.
    static std::optional<std::string> refusalText(const RedeemPromoCodeResponse& response);

    Event<> onSetOn, onLoading, onFriendCodeInvalid, onFriendCodeValid;

    void onInputChange();
    void paste();
    void submit();

protected:
    void onFirstFrame() override;

private:
    Task<> redeem(std::string promoCode);
    void handlePromoCodeResponse(const RedeemPromoCodeResponse& response, const std::string& promoCode);
    void handleInvalidCode(std::string message);
    void handleValidCode(const std::string& key);

    Ref<InputField> inputField;
    Ref<TavButton> submitButton;
    Ref<Text> messageField;
};
