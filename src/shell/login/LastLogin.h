#pragma once

// Keeps the day of this login, and counts players who come back after a long time.
void RememberLogin();
