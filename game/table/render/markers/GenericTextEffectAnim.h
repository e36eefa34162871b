/*
 * Names the kinds of animation that a GenericTextEffect can be given.
 */
#pragma once

enum class GenericTextEffectAnim { DEFAULT, NEGATIVE, EXCITING, SHRINK_IN };
