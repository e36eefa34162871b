// Downloads what some assets need, behind a bar, and takes no input meanwhile. A failure is told to the player.
#pragma once
#include "engine/motion/Tween.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
struct BundleDownloadProgressInfo;
class Slider;
class Text;

class DownloadBarController : public UIScreen {
public:
    static void describe(TypeDescription<DownloadBarController>& type);

    struct LoadData {
        std::vector<std::string> assets;
        Promise<> downloadDonePromise;  // the opener's; it is settled in any case
        bool showAsHidden = false;      // only until the bar's show step
    };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    Promise<> onBackButton() override { return Promise<>::resolved(); }

private:
    Task<> downloadAndDismiss(LoadData data);
    Task<bool> download(std::vector<std::string> bundles);
    Task<> showErrorModal();
    void downloadProgress(const BundleDownloadProgressInfo& progressInfo);
    void fillTo(float share);
    void showShare(float share);

    Ref<Slider> slider;
    Ref<Text> percentLabel, sizeLabel;
    Ref<AnimationAudioPlayer> downloadStartAudio, downloadCompleteAudio;
    std::int64_t bytesDownloaded = 0, totalBytesToDownload = 0;
    Tween filling;
};
