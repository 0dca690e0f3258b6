// The music before the world, as the scripts name it. What plays already goes on.
#pragma once

void PlayTitleMusic();      // while a server is chosen and during the login
void PlayChooseRoleMusic(); // while a role is chosen
void StopTitleMusic();      // the world has its own
