#pragma once

// Makes the components and records of this folder known by name, and names the layers of the table's scenes.
void registerTablePhysicsTypes();
