// Compiles the sources of Boost.JSON into the game, so that it needs only the library's headers.
#include <boost/json/src.hpp>
