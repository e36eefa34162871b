// The driver of the lucky shot.
#pragma once
#include "game/table/driver/ITavrixDriver.h"
#include "game/table/driver/ITrapMode.h"

class ITavrixLuckyShotDriver : public virtual ITavrixDriver, public ITrapMode {};
