#pragma once
// How a dead player comes back: on the spot with a ticket, else in the town from which the road begins.

class EdgePlayer;

void AwaitRespawn(EdgePlayer& me);  // has just died; who asks for nothing wakes up in town after a while
