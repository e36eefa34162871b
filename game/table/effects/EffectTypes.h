#pragma once

// Makes the components of this folder known by name.
void registerTableEffectTypes();
