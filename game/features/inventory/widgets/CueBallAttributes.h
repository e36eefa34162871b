// What a cue ball can do: the panel inventory/CueBallPanel with its turning ball and six gauges, and a short form.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "engine/motion/Tween.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/inventory/widgets/CueBallItemController.h"

class Image;
class Looks;
class RadialProgressBar;
class Slider;
class UIBall3D;
class UIBallMeshController;

// The gauge of one aim line, and that line on the panel's cloth.
class CueBallAttributeController : public Component {
public:
    static void describe(TypeDescription<CueBallAttributeController>& type);
    static constexpr int MAXIMUM_UI_PREVIEW_LINE_IN_INCHES = 24, MAXIMUM_POSSIBLE_UI_PREVIEW_LINE_IN_UNITS = 600;

    void setData(const CueBallProgressionItem& cueBall, CueBallAttributes attribute);  // nothing for what is no line
    void updateRadialProgress(float maxLineLengthInFeet, int lineLengthPercent);
    void updateHighLowProgress(int attributeStat, int highestAttributeStat);

private:
    Ref<RadialProgressBar> radialProgressBar;
    Ref<Text> radialProgressBarLabel;
    Ref<Slider> slider;  // as wide as the longest line that fits
    Tween drawing;
};

class CueBallAttributesController : public CueBallFace {
public:
    static void describe(TypeDescription<CueBallAttributesController>& type);

    // Without `update3DCueBall` its picture stands in, until `update3DBall`.
    void setData(std::shared_ptr<CueBallProgressionItem> item, bool update3DCueBall);
    void update3DBall();
    // Explains that attribute; the same one again, or none, ends that.
    void updateState(std::optional<CueBallAttributes> attribute);
    void explain(CueBallAttributes attribute);
    void onEquip();
    void onFavorite(bool on);
    void toggleFavorite() { onFavorite(!isFavorite()); }

protected:
    void onWake() override;
    void onPurchased() override { updateUI(); }

private:
    bool isFavorite() const;
    void updateUI();
    Task<> set3DBall(std::string cueBallId);

    Ref<Looks> looks;  // spinner, favorite, curved, and one named as each attribute
    Ref<Text> statDescriptionLabel;
    Ref<CueBallAttributeController> cueBallAttribute, targetBallAttribute, kickShotAttribute, bankShotAttribute,
        comboShotAttribute, caramShotAttribute;
    Ref<UIBallMeshController> uiCueBallMeshController;
    Ref<UIBall3D> turningBall;
    Ref<WebImage> ballOnCloth;
    Event<> onEquipEvent, onLoadBall;

    std::string current3DCueBall, current3DCueBallFetching;
    std::optional<CueBallAttributes> explained;
};

// Three attributes with their rank among all cue balls. A row of the lowest rank is left out.
class BallAttributesController : public Component {
public:
    static void describe(TypeDescription<BallAttributesController>& type);
    enum class AttributeDescriptionFormat { SHORT, LONG };
    friend void describe(EnumDescription<AttributeDescriptionFormat>& type);

    void setCueBallProgressionItem(std::shared_ptr<CueBallProgressionItem> item);
    void refreshUI();

private:
    int setAttribute(CueBallAttributes attribute, Object* row);  // gives its rank
    std::string getLabelForAttribute(CueBallAttributes attribute) const;

    AttributeDescriptionFormat descriptionFormat = AttributeDescriptionFormat::LONG;
    Ref<Object> attributesContainer;
    Ref<Object> windAttributeContainer, spinAttributeContainer, powerAttributeContainer;  // each a text and an image
    std::shared_ptr<CueBallProgressionItem> cueBall;
};

void describe(EnumDescription<CueBallAttributes>& type);
