#pragma once

// Makes the families of this folder known to JSON.
void registerModelTypes();
