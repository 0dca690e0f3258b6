// Handing the running role over to a cloud device, which plays on in its place. The phone shows an icon above the game;
// what it asks and answers comes from there. Main thread only.
#pragma once

// Listens to the phone.
void HandleCloudPlayCalls();
// The role has entered the game: where cloud play is offered, the icon appears.
void OfferCloudPlay();
