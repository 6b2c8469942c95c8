#pragma once

// Where many go the same way others may be faster: whoever waits at the player's place on the map has fallen to them.
bool IsBeatenByOthers();
