#pragma once

// What a finger or the mouse does to the table: `Press` comes in every frame in which it is held.
enum class MouseState { Down, Press, Up };
