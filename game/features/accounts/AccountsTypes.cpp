/*
 * Registers the accounts feature's screens, list items and widgets with the engine's type
 * descriptions. The call names just the class; its name, base and fields stand in its own
 * describe(), as with the account previews. A new described class of this feature needs its line
 * here as well.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/accounts/screens/AccountPreviews.h"
#include "game/features/accounts/screens/PhoneEntry.h"
#include "game/features/accounts/screens/SignInChoices.h"
#include "game/features/accounts/screens/UIAccountManagementModalController.h"
#include "game/features/accounts/widgets/AccountWidgets.h"

void registerAccountsTypes() {
    registerType<UIAccountManagementModalController>();
    registerType<StartAccountValidationModalController>();
    registerType<CountryListItemController>();
    registerType<CompleteAccountValidationModalController>();
    registerType<UILoginModalController>();
    registerType<RecoverAccountController>();
    registerType<RecoveryCodeModalController>();
    registerType<AccountAlreadyLinkedController>();
    registerType<AccountSelectModalController>();
    registerType<AccountItemController>();
    registerType<ConfirmAccountDeleteModalController>();
    registerType<UserNameController>();
    registerType<CustomerSupportUIWidget>();
}
