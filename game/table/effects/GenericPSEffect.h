// A burst of particles with all that may go with it: animators, a text, a camera of its own. It ends by itself and then
// says so.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Animator;
class Camera;
class ClipPlayer;
class ParticleSystem;
class Renderer;
class ScreenDimmer;
class Text;
class VirtualCamera;

class GenericPSEffect : public Component {
public:
    static void describe(TypeDescription<GenericPSEffect>& type);
    static constexpr float FADE_TWEEN_DURATION = 0.5f;
    using OnStop = std::function<void()>;
    using Place = std::optional<Vec3>;

    // A new call takes the place of the running one, whose callback comes at once.
    void activate(bool enable, Place position = {}, Place forward = {}, OnStop onStop = {});
    // With a colour; when it fades, it comes and goes over half a second.
    void activate(bool enable, Place position, Place forward, Color startColor, bool fade);
    // With a text of this play alone; an empty one keeps that of the template.
    void activate(bool enable, bool disableText, Place position, Place forward, OnStop onStop,
                  const std::string& displayText);
    void deActivate();
    bool isPlaying() const;

    void setPosition(Place position);
    void setRotation(Place forward);  // level, unless it looks straight up

protected:
    void onWake() override;
    void onDestroy() override;

private:
    struct Message {
        Ref<Text> field;
        std::string original;
    };
    void playAllParticleSystems();
    void stopAllParticleSystems();
    void onStoppingPS();
    void takeCamera(bool take);
    void showTexts(bool shown);
    void fadeTo(Color tint, std::function<void()> then);
    Color tint() const;
    void setTint(Color tint);

    std::string fadePropertyName = "_TintColor";
    float effectDuration = 0;  // 0: that of `main`
    Ref<Renderer> psRenderer;
    Ref<Animator> textAnimator;
    std::vector<Ref<Animator>> allAnimators;
    std::vector<Ref<ClipPlayer>> allLegacyAnimators;
    Ref<ParticleSystem> main;
    std::vector<Ref<ParticleSystem>> allParticles;  // none: `main` with its children
    Ref<ScreenDimmer> screenDimmer;

    OnStop onStopCallback;
    Tween stopping, fading;
    bool isFadingIn = false;
    Color defaultTintColor, fadeTintColor;
    std::vector<Message> textMessageFields;
    Ref<VirtualCamera> virtualCamera;
    std::optional<float> origBlendTime;  // while the camera is taken
};
