#include "shell/GameManager.h"
#include "shell/items/ItemRules.h"
#include "shell/player/MyPlayer.h"
