// Gives the renderer beside it the box, the lid or the contents of a case. The box is 1 wide and stands on the origin
// with its front towards -z; the lid has its hinge there.
#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

struct CaseStyle {
    static void describe(TypeDescription<CaseStyle>& type);
    Color body, metal, lining, gem;
    int rank = 0;        // from 0, planks and a keyhole, to 4, with gems and a crown
    int badgeSides = 0;  // of the plate behind its ball
    bool isStar = false;
};

class CaseMesh : public Component {
public:
    static void describe(TypeDescription<CaseMesh>& type);
    enum class Piece { box, lid, treasure };
    friend void describe(EnumDescription<Piece>& type);

protected:
    void onTemplateLoaded() override;

private:
    Piece piece = Piece::box;
    CaseStyle style;
};
