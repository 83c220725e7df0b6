#include "data/LoadData.h"

#include "data/BadWordFilter.h"
#include "data/Document.h"
#include "data/GameData.h"
#include "data/Localizer.h"
#include "data/ResourceManager.h"

// Whatever comes later may ask for what came before.
Routine LoadData(std::function<void(float)> progress) {
  Utility::ResetMissingResources();
  co_await Localizer::Initialize();
  co_await BadWordFilter::Init();
  co_await GameData::Load();
  co_await ResourceManager::Load(std::move(progress));
}
