#pragma once
#include "core/LazyLoad.h"
#include "engine/base/Math.h"

// A copy of what a game table names, from the pool; null when there is no such template, or `most` are in use.
Node* TakePooled(const LazyLoad<Node>& name, Node* parent, Vec2 position = {}, int most = 1 << 20);

// An effect on the field that goes by itself after some seconds. Nothing comes while power is saved.
void ShowEffect(const LazyLoad<Node>& name, Vec2 position, float seconds);

void ShakeCamera(float strength, float seconds, float delay);  // 0 seconds: as long as usual
