// A piece of the table that has been loaded and placed.
#pragma once
#include <string>

#include "engine/base/Ref.h"
#include "engine/scene/Object.h"
#include "game/table/render/parts/ITableComponent.h"

struct TableComponentHandle {
    Ref<Object> root = {};
    ITableComponent* component = nullptr;  // on the root
    int stage = 0;
    bool isCutdown = false;  // a cloth that makes room for larger pockets
    std::string textureOverride = {};

    bool isValid() const { return component && root; }
};
