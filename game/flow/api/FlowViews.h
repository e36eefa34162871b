// Views of features, as the screen flow sees them.
#pragma once
#include <memory>

#include "engine/async/Promise.h"
#include "game/online/accounts/SmsCodeServiceApi.h"

class UIView;
struct CueSchoolRewardGrant;

// The bars around the menus.
class IFrontEndHud {
public:
    virtual ~IFrontEndHud() = default;
    // Tells bars that were loaded together with a screen which one that is.
    virtual void handleViewLoaded(UIView& screen) = 0;
};

struct RateUsLoadData {
    enum class ChoiceType { NO_THANKS, MAYBE_LATER, RATE_NOW };
    Promise<ChoiceType> answer = {};
};

struct CueSchoolFeatureUnlockedLoadData {
    std::shared_ptr<CueSchoolRewardGrant> grant;
};

// What the account modal is opened with when it is to ask for the code that was sent.
struct CompleteAccountValidationLoadData {
    enum class Mode { SECURE, SIGNIN };
    AccountVerificationStatus status;
    Mode mode;
    Promise<> verified = {};  // the modal settles it
};
