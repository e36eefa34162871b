// Words for the first scene, which is there before the LocManager.
#pragma once

// Templates read the built-in texts, in the language that the LocManager will choose.
void lendBuiltInTexts();
