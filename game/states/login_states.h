#pragma once

// The screen has another size: where roles are chosen or made, that window opens anew over its stage.
void ReopenRoleWindow();
