#include "Libass.h"

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <new>

ASS_Library *newAssLibrary()
{
    ASS_Library *library = ass_library_init();
    if (library)
        ass_set_message_cb(
            library, [](int, const char *, va_list, void *) {}, nullptr);
    return library;
}

void setAssString(char *&place, const std::string &value)
{
    char *copy = strdup(value.c_str());
    if (!copy)
        throw std::bad_alloc();
    free(place);
    place = copy;
}

Rectangle boundsOf(const ASS_Image *maps)
{
    Rectangle area = {INFINITY, INFINITY, -INFINITY, -INFINITY};
    for (const ASS_Image *map = maps; map; map = map->next) {
        area.unite({double(map->dst_x), double(map->dst_y), double(map->dst_x + map->w),
                    double(map->dst_y + map->h)});
    }
    return area;
}
