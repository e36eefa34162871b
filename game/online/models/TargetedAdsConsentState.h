// Whether the player lets ads be chosen for him, and which law asks for his answer.
#pragma once
#include <optional>

#include "engine/types/Described.h"

enum class TargetedAdsConsentCode { None, Basic, TargetedAds, TargetedAdsCCPA };
void describe(EnumDescription<TargetedAdsConsentCode>& type);

struct TargetedAdsConsentState {
    static void describe(TypeDescription<TargetedAdsConsentState>& type);
    std::optional<bool> allow;  // none until he has answered
    bool requiresCCPAPolicy = false, requiresGDPRPolicy = false, requiresGDPRModal = false;
    TargetedAdsConsentCode targetedAdsConsentCode{};

    bool needToShowPrivacyPolicy() const { return !allow.has_value(); }
    bool targetedAdsOptionRequired() const { return requiresGDPRPolicy || requiresCCPAPolicy; }
    bool canShowTargetedAdsOption() const { return requiresCCPAPolicy || (requiresGDPRPolicy && !requiresGDPRModal); }
    bool consentedToTargetedAds() const;
};
