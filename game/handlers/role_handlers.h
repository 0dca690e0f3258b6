// Roles in the world: who comes and goes, moves, casts, is hit, and what his numbers are.
#pragma once

void HandleAppearanceMessages();
void HandleMovementMessages();
void HandleCombatMessages();
void HandleRoleDataMessages();
void HandleSkillMessages(); // of the player's own, and his titles
