// Where the templates of tables, cues and balls come from, by their resource path. The asset manager gives them, built
// in or downloaded; where there is none, as in the tools, the folder content/templates/ does.
#pragma once
#include <memory>
#include <string>

#include "engine/async/Task.h"

class Object;
class Template;

class AssetSource {
public:
    virtual ~AssetSource() = default;
    // What is built in keeps its path; a download gives that of its bundle.
    virtual std::string constructAssetPath(bool bypassAssetBundles, std::string path) const;
    virtual bool hasBundleFor(const std::string& assetPath) const;
    virtual int getManifestId() const;
    // Ends with none when it can't be loaded.
    virtual Task<std::shared_ptr<Template>> load(const std::string& assetPath, bool bypassBundles = false);
};

// The source of the running application.
AssetSource& assetSource();
void setAssetSource(std::shared_ptr<AssetSource> source);

// Fails when it can't be loaded.
Task<Object*> instantiateTemplateAsync(std::string assetPath);
