// The JSON library's own sources, compiled here once: Debian ships its headers with the rest, its binary apart.
#include <boost/json/src.hpp>
