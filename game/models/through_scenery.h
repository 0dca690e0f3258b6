// How someone who stands behind scenery is drawn: with the shaders' see-through twins, over what hides him.
#pragma once

class Avatar;

// The skinned parts of a body look otherwise than what it wears, and than mounts.
void ShowThroughScenery(const Avatar& avatar, bool isBody, bool on);
