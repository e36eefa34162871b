// An offer that fills the screen with a picture in the player's language.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

class Texture;

struct InterstitialItem {
    static void describe(TypeDescription<InterstitialItem>& type);
    static constexpr int supportedVersion = 1;
    // Pure, so that no plain item can be made, yet it still needs a body: the destructor of each
    // derived type calls it.
    virtual ~InterstitialItem() = 0;

    std::string interstitialId, locKey;
    std::string imageUrl;  // "{lang}" in it stands for a language's code
    int version = 0;
    std::string description;

    // Not in JSON.
    std::string result;
    // A shared pointer needs no complete type here, so the forward declaration is enough for
    // whoever includes this header.
    std::shared_ptr<Texture> imageTexture;

    std::string localizedDescription() const;
    bool hasImageUrl() const { return !imageUrl.empty(); }
    // Differs from hasImageUrl: an item can name a picture and still have none until imageTexture
    // is set.
    bool hasLoadedImage() const { return imageTexture != nullptr; }
    std::string getLocalizedImageUrl(const std::string& language) const;
    std::string localizedImageUrl() const;
    std::string englishImageUrl() const { return getLocalizedImageUrl("en"); }
};

// Still abstract, because its own destructor is pure as well.
struct PurchaseableInterstitialItem : InterstitialItem {
    static void describe(TypeDescription<PurchaseableInterstitialItem>& type);
    ~PurchaseableInterstitialItem() override = 0;

    std::string storeItemId;
    // No value means that no time was given, which a default Instant could not tell apart from a
    // real one.
    std::optional<Instant> expirationTime;
    std::vector<std::string> storeItemIds;  // not in JSON
};

// The first type in this chain that can be created: its implicit destructor overrides the pure
// ones.
struct BuyNowInterstitialItem : PurchaseableInterstitialItem {
    static void describe(TypeDescription<BuyNowInterstitialItem>& type);

    std::string title() const;
    std::string interstitialDescription() const;
    std::string promo() const;
};
