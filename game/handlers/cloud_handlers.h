#pragma once

// What the controller of a cloud device orders.
void HandleCloudMessages();
