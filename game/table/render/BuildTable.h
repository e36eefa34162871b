// A whole table in one call, without the loader and its parts.
#pragma once
#include <string>

class Object;

struct TableLook {
    std::string cloth = "cloth-blue-green", wood = "walnut", leather = "leather-brown", sights = "pearl";
};
const TableLook walnutLook = {}, blackLook = {"cloth-tournament-blue", "black-ash", "leather-black", "brass"};

// 7, 8 or 9 feet long, with its cloth at height 0. Also sets what the shaders need to know of it.
Object& buildTable(int feet, const TableLook& look = walnutLook, Object* parent = nullptr);
// Floor and walls, a little out of focus.
Object& buildRoom(Object* parent = nullptr);
