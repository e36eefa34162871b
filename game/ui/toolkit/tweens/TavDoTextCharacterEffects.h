// Shows and hides a text character by character. On the ON way each effect leads from its value to the plain text, on
// the OFF way from there to its value; punches end where they began. Offsets spread out from the text's middle.
//
//     TavDoTextCharacterEffects  onEffects={fade: {active: true}, scale: {active: true, value: (2, 2, 0)}}
#pragma once
#include "engine/math/Color.h"
#include "game/ui/toolkit/TavTweenComponent.h"

class Sequence;
class Text;
struct TextCharacter;

struct CharacterEffect : TavTweenTiming {
    CharacterEffect(Vec3 value = {});
    static void describe(TypeDescription<CharacterEffect>& type);
    bool active = false, ignoreDelayBetweenCharacters = false;
    Vec3 value;     // scale, offset, or rotation about z in degrees
    Color color;    // of the colour effect
    int loops = 0;  // of the ON way and of punches; below 0 is endless
    LoopType loopType = LoopType::Restart;
    int punchVibrato = 0;
    float punchElasticity = 0;
};

struct CharacterEffects {
    static void describe(TypeDescription<CharacterEffects>& type);
    float startDelay = 0, delayBetweenCharacters = 0.1f;
    CharacterEffect fade, color, scale{{1, 1, 0}}, scalePunch{{1, 1, 0}}, offset, offsetPunch, rotation, rotationPunch;
};

class TavDoTextCharacterEffects : public TavTweenComponent {
public:
    static void describe(TypeDescription<TavDoTextCharacterEffects>& type);
    CharacterEffects onEffects, offEffects;
    Ref<Text> textComponent;  // that of its object unless set
    // For each character, with its middle in the text's rectangle.
    Event<Vec2> onFadeONBegin, onFadeONComplete, onColorONBegin, onColorONComplete, onScaleONBegin, onScaleONComplete,
        onOffsetONBegin, onOffsetONComplete, onRotationONBegin, onRotationONComplete;
    Event<Vec2> onFadeOFFBegin, onFadeOFFComplete, onColorOFFBegin, onColorOFFComplete, onScaleOFFBegin,
        onScaleOFFComplete, onOffsetOFFBegin, onOffsetOFFComplete, onRotationOFFBegin, onRotationOFFComplete;

    void TweenOn() override;
    void TweenOff() override;
    void SetOn() override;
    void SetOff() override;

protected:
    void CheckReferences() override;
    void onFirstFrame() override;
    void onLate() override;

private:
    // The text forgets changes to its characters whenever it is laid out, so they are kept here.
    struct Pose {
        float alpha = 1;
        Color color;
        Vec3 scale = Vec3::one(), offset, rotation;
    };
    class Timeline;
    void GetFreshTextInfo();
    void PrepareForTweenOn();
    Vec3 spread(Vec3 offset, int index) const;
    void showPoses();
    void DoCharacterLocationEvent(int index, Event<Vec2>& event);

    std::vector<Pose> poses;
    bool isPrepared = false;
};
