// How the records of this folder look in JSON.
#include "game/online/assets/BundleManifest.h"
#include "game/online/config/BootConfig.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/config/MaintenanceStatus.h"
#include "game/online/config/RuntimeConfig.h"
#include "game/online/config/UpdatedGlobalDataRequest.h"
#include "game/online/config/VantelConfig.h"

// The strings are the names in the JSON, and the first starts with a capital, unlike the other
// two. A member can be renamed freely, but a changed string no longer matches the file.
void RuntimeConfig::describe(TypeDescription<RuntimeConfig>& type) {
    type.field("GameServerURL", &RuntimeConfig::gameServerURL)
        .field("manifest", &RuntimeConfig::manifest)
        .field("inMaintenanceMode", &RuntimeConfig::inMaintenanceMode);
}

void AuthConfig::describe(TypeDescription<AuthConfig>& type) {
    type.field("secondaryFacebookAuthEnabled", &AuthConfig::secondaryFacebookAuthEnabled)
        .field("dontAllowCreationForNewFacebookUser", &AuthConfig::dontAllowCreationForNewFacebookUser);
}

// Here a key and its member differ: "customBootScreen" fills `customBootBackgroundScreen`, while
// the foreground keeps its full name.
void BootConfig::describe(TypeDescription<BootConfig>& type) {
    type.field("authConfig", &BootConfig::authConfig)
        .field("customBootScreen", &BootConfig::customBootBackgroundScreen)
        .field("customBootForegroundScreen", &BootConfig::customBootForegroundScreen);
}

// The key "environment" fills `serverEnvironment`; the other keys match their members.
void GetBuildVersionsResult::describe(TypeDescription<GetBuildVersionsResult>& type) {
    type.field("gitHash", &GetBuildVersionsResult::gitHash)
        .field("buildNumber", &GetBuildVersionsResult::buildNumber)
        .field("serverMajorVersion", &GetBuildVersionsResult::serverMajorVersion)
        .field("serverMinorVersion", &GetBuildVersionsResult::serverMinorVersion)
        .field("environment", &GetBuildVersionsResult::serverEnvironment);
}

// The four value fields stand side by side under keys of their own, so the key tells which kind of
// value is meant.
void VantelConfig::describe(TypeDescription<VantelConfig>& type) {
    type.field("key", &VantelConfig::key)
        .field("boolVal", &VantelConfig::boolVal)
        .field("stringVal", &VantelConfig::stringVal)
        .field("floatVal", &VantelConfig::floatVal)
        .field("intVal", &VantelConfig::intVal)
        .field("channels", &VantelConfig::channels)
        .field("subConfigs", &VantelConfig::subConfigs);
}

void BannerData::describe(TypeDescription<BannerData>& type) {
    type.field("imageUrl", &BannerData::imageUrl).field("linkUrl", &BannerData::linkUrl);
}

void BannerConfig::describe(TypeDescription<BannerConfig>& type) { type.field("divisions", &BannerConfig::divisions); }

// Being a variant of `ApplicationMessage`, it can be handed around as its base and cast down by
// the topic that knows it, as `MaintenanceTopic` does with its own message.
void VantelConfigUpdatedMessage::describe(TypeDescription<VantelConfigUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("VantelConfigUpdatedMessage")
        .field("vantelConfigs", &VantelConfigUpdatedMessage::vantelConfigs);
}

// Each state is tied to a text, so the order of the enumerators can change without touching the
// JSON.
void describe(EnumDescription<MaintenanceState>& type) {
    using enum MaintenanceState;
    type.value("SCHEDULED", SCHEDULED).value("LIMITED", LIMITED).value("STRICT", STRICT);
}

void MaintenanceStatus::describe(TypeDescription<MaintenanceStatus>& type) {
    type.field("state", &MaintenanceStatus::state);
}

// The two flags travel beside the status and not inside it, so they can be given even when no
// status is.
void MaintenanceStatusUpdatedMessage::describe(TypeDescription<MaintenanceStatusUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("MaintenanceStatusUpdatedMessage")
        .field("maintenanceStatus", &MaintenanceStatusUpdatedMessage::maintenanceStatus)
        .field("windowMismatch", &MaintenanceStatusUpdatedMessage::windowMismatch)
        .field("passthroughUser", &MaintenanceStatusUpdatedMessage::passthroughUser);
}

// The content stays raw JSON: `DataSnapshot::merge` files it under the part's key, next to the
// hash, and `DataSnapshot::toGameData` parses it later.
void DataPart::describe(TypeDescription<DataPart>& type) {
    type.field("shaHash", &DataPart::shaHash).field("jsonData", &DataPart::jsonData);
}

// `GlobalDataService::refresh` fills this from the snapshot's hashes. An empty map names no part
// as held.
void UpdatedGlobalDataParams::describe(TypeDescription<UpdatedGlobalDataParams>& type) {
    type.field("shaHashes", &UpdatedGlobalDataParams::shaHashes);
}

// Both members can be unset, which is not the same as empty: `DataSnapshot::merge` throws when
// either is unset but accepts empty ones.
void UpdatedGlobalDataResult::describe(TypeDescription<UpdatedGlobalDataResult>& type) {
    type.field("dataParts", &UpdatedGlobalDataResult::dataParts)
        .field("invalidKeys", &UpdatedGlobalDataResult::invalidKeys);
}
