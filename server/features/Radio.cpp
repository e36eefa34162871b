// The announcer's stream: one programme without end, which every listener hears at the same place.
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/features/SharedFiles.h"

namespace server {

namespace {
constexpr std::size_t bytesPerSecond = 4000;  // as `tools/radio` writes it
}

void addRadio(Routes& routes, const std::string& contentFolder) {
    const auto files = std::make_shared<SharedFiles>();
    routes.page("GET", "/radio.mp3", [files, path = contentFolder + "/radio.mp3"](Transaction& tx, const Query&) {
        auto programme = files->read(path);
        require(programme && !programme->empty(), "NOT_FOUND");
        const std::size_t onAir = static_cast<std::size_t>(tx.now().unixSeconds()) * bytesPerSecond % programme->size();
        return Reply{
            .contentType = "audio/mpeg", .body = {std::move(programme), onAir}, .broadcastRate = bytesPerSecond};
    });
}

}  // namespace server
