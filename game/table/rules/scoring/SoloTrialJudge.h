#pragma once
#include "game/table/layouts/ChallengeMetaInfo.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

// Tells a computer whether a trial is good in a mode with roles: a target ball drops where it counts, and neither the
// cue ball nor a ball to keep away from is lost.
class SoloTrialJudge : public RuzuDuzuGameLogicProcessor {
public:
    Trial judgeTrial(const ShotInfo& shot, const ShotSimResults& results) const override;

protected:
    virtual bool isValidPocket(const ShotSimResults& /*results*/, int /*pocketId*/) const { return true; }
};
