// For headers whose types describe themselves: the description itself stands in the source.
#pragma once

template<class T>
class TypeDescription;
template<class E>
class EnumDescription;
