#pragma once

// A dark screen takes the place of the game, which goes on unseen and unheard until a finger rests on it, a connection
// is lost or the scene ends. Meanwhile playState.powerSaving is set.
void EnablePowerSaving();
