// Whom the player knows and travels with. Nothing of it is left when his role leaves the world, or for another role.
#pragma once

void ForgetCompany();
