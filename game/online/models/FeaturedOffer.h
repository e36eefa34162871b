// A banner of the home screen that leads to items of the store.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/math/Color.h"
#include "engine/types/Described.h"

struct FeaturedOffer {
    static void describe(TypeDescription<FeaturedOffer>& type);

    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        struct Tag {
            static void describe(TypeDescription<Tag>& type);
            std::string id, color;
        };
        std::string imageUrl;
        bool sale = false;
        std::optional<Tag> tag;
    };

    std::string id;
    std::vector<std::string> storeItemIds;
    std::string link;  // opened by a tap
    std::optional<Instant> startTime, endTime;
    MetaData metadata;
    bool isSeasonPass = false;  // not in JSON

    const std::string& imageUrl() const { return metadata.imageUrl; }
    bool isSale() const { return metadata.sale; }
    bool featuredTagExists() const { return metadata.tag.has_value(); }
    std::string getFeaturedTagName() const;  // at most 12 characters
    Color getFeaturedTagColor() const;
};
