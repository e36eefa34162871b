// Which topics the help shows. Without load data, the general ones.
#pragma once

struct HelpLoadData {
    enum class HelpType { MODE, LIVE, GENERIC } helpType = HelpType::GENERIC;
};
