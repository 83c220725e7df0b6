#pragma once
// What game data asks of the player who is signed in. Nobody meets it before the first login.
#include <vector>

struct AddItem;
struct HUDContentsButtonParam;
struct HUDContentsButtonValidator;
class MyPlayer;
struct ResourceBase;

bool IsValidByLevel(const AddItem& line, const MyPlayer* player);  // the line of a reward is for such a player

// --- Buttons on the lobby
bool IsValid(const HUDContentsButtonValidator& condition);
bool IsVisible(const HUDContentsButtonParam& button);
std::vector<const ResourceBase*> GetNoticeTargetResources(const HUDContentsButtonParam& button);  // see Notices.h
