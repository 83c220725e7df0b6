#pragma once

// Loads the game tables from the content folder. Without them, the servers go by the little that they know.
void LoadTables();
