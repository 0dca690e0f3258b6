// Families, their wars, and campaigns.
#pragma once

void HandleFamilyMessages();
void HandleCampaignMessages();
