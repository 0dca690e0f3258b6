// Talk with people, questions of the server, its forms, and its calls of script functions.
#pragma once

void HandleDialogMessages();
