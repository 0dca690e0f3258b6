// What the pointer alone has the player do, for keys and scripts.
#pragma once

// Chooses whom the pointer is on, and takes what lies under the player.
void MouseSelectAndPickUpItem();

// While it is on, he runs towards the pointer whenever nothing else moves him. Off when he enters the world.
void SetKeepRunning(bool on);
bool GetKeepRunning();
