// The player's choice by the pointer alone, for keys and scripts.
#pragma once

// Chooses whom the pointer is on, and takes what lies under the player.
void MouseSelectAndPickUpItem();
