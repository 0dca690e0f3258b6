// Roles in the world: who comes and goes, moves, casts, is hit, and what his numbers are.
#pragma once

void HandleAppearanceMessages();
void HandleMovementMessages();
void HandleCombatMessages();
void HandleRoleDataMessages();
void HandleSkillBarMessages(); // what lies under the player's thumbs
void HandleSkillMessages();    // what he has learned, and his titles
