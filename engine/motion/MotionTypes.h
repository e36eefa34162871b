#pragma once

// Makes the components and resources of this folder known by name.
void registerMotionTypes();
