/*
 * Answers where templates come from through one replaceable source object. Unless another has been
 * set, a plain AssetSource is made at the first request and passes questions on to the asset
 * manager. Loading falls back to the resources when there is no manager, and
 * instantiateTemplateAsync turns an absent template into an exception.
 */
#include "game/table/render/loading/AssetSource.h"

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "game/online/assets/AssetManager.h"

namespace {
PerRun<std::shared_ptr<AssetSource>> current;
}

// Setting an empty source makes the next call here create the default one again. The reference
// should not be kept across setAssetSource, which may drop the last owner.
AssetSource& assetSource() {
    if (!*current) *current = std::make_shared<AssetSource>();
    return **current;
}
void setAssetSource(std::shared_ptr<AssetSource> source) { *current = std::move(source); }

std::string AssetSource::constructAssetPath(bool bypassAssetBundles, std::string path) const {
    return AssetManager::constructAssetPath(bypassAssetBundles, path, AssetManager::templateExtension);
}

// Without a manager the answer is false, and the instance is not asked for.
bool AssetSource::hasBundleFor(const std::string& assetPath) const {
    return AssetManager::instanceValid() && AssetManager::instance()->hasBundleFor(assetPath);
}

int AssetSource::getManifestId() const { return AssetManager::getManifestId(); }

Task<std::shared_ptr<Template>> AssetSource::load(const std::string& assetPath, bool bypassBundles) {
    // The resources know nothing of bundles, so bypassBundles has no effect on this way.
    if (AssetManager::instanceInvalid()) return resources().loadAsync<Template>(assetPath);
    return AssetManager::instance()->loadAssetAsync<Template>(assetPath, bypassBundles);
}

Task<Object*> instantiateTemplateAsync(std::string assetPath) {
    const std::shared_ptr<Template> source = co_await assetSource().load(assetPath);
    if (!source) throw Exception("There is no template " + assetPath);
    co_return instantiate(source);
}
