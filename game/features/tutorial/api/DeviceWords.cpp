/*
 * Falls back to the plain key when touch is supported or no mouse text has been translated.
 */
#include "game/features/tutorial/api/DeviceWords.h"

#include "engine/input/Input.h"
#include "game/core/text/LocManager.h"

std::string wordsForDevice(const std::string& key) {
    const bool isForMouse = !gameInput().touchSupported() && LocManager::instance()->hasTranslation(key + "-mouse");
    return localized(isForMouse ? key + "-mouse" : key);
}
