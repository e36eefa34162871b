// Counts what happens in scenes, so that whoever derives something from them sees whether anything has changed.
#pragma once

struct SceneChanges {
    unsigned tree = 0;        // objects and components came, went, were switched or changed their place in the tree
    unsigned transforms = 0;  // something moved
};
inline constinit SceneChanges sceneChanges;
