/*
 * Names the prefabs of the account and privacy modals as compile-time constants in the shared
 * TemplatePaths namespace; the strings have to match the assets letter for letter, since the
 * compiler can't check them.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path LoginScreen = "Prefabs/Modals/ui_modal_accountManagement";
constexpr Path AccountSecurityModal = "Prefabs/Modals/ui_pool_modal_accountSecurity";
constexpr Path AccountRecoveryModal = "Prefabs/Modals/ui_pool_modal_accountRecovery";
constexpr Path ConfirmAccountDeleteModal = "Prefabs/Modals/ui_pool_modal_deleteAccount";
constexpr Path FBConnectModal = "Prefabs/Modals/ui_pool_modal_fbConnect";
constexpr Path PrivacyPolicyModal = "Prefabs/Modals/ui_pool_modal_privacyPolicy";
constexpr Path TargetedAdsModal = "Prefabs/Modals/ui_pool_modal_targetedAds";
constexpr Path AppTrackingScreen = "Prefabs/Modals/ui_pool_modal_trackingAlert";

}  // namespace TemplatePaths
