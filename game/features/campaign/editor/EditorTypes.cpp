/*
 * Registers the component types of the layout editor in one call, from the mode controller to the
 * tips. registerType is given each class itself, hence the headers above. A new editor component
 * needs its own line here to be registered with the others.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/editor/BallsLayoutUIGroupController.h"
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"
#include "game/features/campaign/editor/ChallengeEditorModeController.h"
#include "game/features/campaign/editor/EditorPanels.h"
#include "game/features/campaign/editor/RingInputControl.h"
#include "game/features/campaign/editor/SelectedChallengeLayoutUIView.h"

void registerEditorTypes() {
    registerType<ChallengeEditorModeController>();
    registerType<ChallengeEditorAdapter>();
    registerType<RingInputControl>();
    registerType<BallsLayoutUIGroupController>();
    registerType<BallsLayoutListItemTemplate>();
    registerType<SaveAsTemplate>();
    registerType<SelectedChallengeLayoutUIView>();
    registerType<BallPropertiesTemplateController>();
    registerType<ChallengeMetaInfoController>();
    registerType<PopOverBasic>();
}
