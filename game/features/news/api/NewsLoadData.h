// What the popups of messages of the day are opened with.
#pragma once
#include <memory>
#include <vector>

struct MOTDMessageItem;

// A slide for each; there must be one.
struct MOTDLoadData {
    std::vector<std::shared_ptr<MOTDMessageItem>> motds;
};

struct ProgressiveRewardsLoadData {
    std::shared_ptr<MOTDMessageItem> motd;
};
