#pragma once
// What one sees at a glance in a picture and misses among a thousand: a line for each mistake, with its path.
#include <string>
#include <vector>

// Texts on the screen in front that are cut, lie on others, on their card's frame or under the phone's edge, leave what
// they stand on, are too small to read, faded or only the name of a text; pictures that are stretched or lie across
// another landscape; buttons that a thumb misses in their corners, or that a price fills. Also what a plate beside it
// covers, what an edge cuts where nothing shows that it scrolls, cards without anything on them, what stands out of the
// screen, and prices that one has to scroll to. Where the last frame was drawn, also words whose colour can't be told
// from their ground.
std::vector<std::string> LayoutFaults();
