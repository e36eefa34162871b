#include "game/table/render/loading/AssetSource.h"

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"

namespace {
PerRun<std::shared_ptr<AssetSource>> current;
}

AssetSource& assetSource() {
    if (!*current) *current = std::make_shared<AssetSource>();
    return **current;
}
void setAssetSource(std::shared_ptr<AssetSource> source) { *current = std::move(source); }

std::string AssetSource::constructAssetPath(bool, std::string path) const { return path; }
bool AssetSource::hasBundleFor(const std::string&) const { return false; }
int AssetSource::getManifestId() const { return -1; }

Task<std::shared_ptr<Template>> AssetSource::load(const std::string& assetPath, bool) {
    return resources().loadAsync<Template>(assetPath);
}

Task<Object*> instantiateTemplateAsync(std::string assetPath) {
    const std::shared_ptr<Template> source = co_await assetSource().load(assetPath);
    if (!source) throw Exception("There is no template " + assetPath);
    co_return instantiate(source);
}
