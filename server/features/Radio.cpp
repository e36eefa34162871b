// The announcer's stream: one programme without end, which every listener hears at the same place.
#include "engine/data/Files.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {

namespace {
constexpr std::size_t bytesPerSecond = 4000;  // as `tools/radio` writes it
}

void addRadio(Routes& routes, const std::string& contentFolder) {
    routes.page("GET", "/radio.mp3", [file = contentFolder + "/radio.mp3"](Transaction& tx, const Query&) {
        std::string programme = readFile(file);
        require(!programme.empty(), "NOT_FOUND");
        const std::size_t onAir = static_cast<std::size_t>(tx.now().unixSeconds()) * bytesPerSecond % programme.size();
        std::ranges::rotate(programme, programme.begin() + static_cast<std::ptrdiff_t>(onAir));
        return Reply{.contentType = "audio/mpeg", .body = std::move(programme), .broadcastRate = bytesPerSecond};
    });
}

}  // namespace server
