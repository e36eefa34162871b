# Outside libraries, all from Debian's packages. Heavy ones stay inside the sources that wrap them.
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(date REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(OUTSIDE REQUIRED IMPORTED_TARGET
  sdl2 x11 epoxy freetype2 libpng libjpeg harfbuzz fribidi icu-uc icu-i18n openal sndfile libmpg123 libcurl openssl zlib sqlite3 dbus-1)
set(OUTSIDE_INCLUDES ${OUTSIDE_INCLUDE_DIRS})

add_library(outside-libraries INTERFACE)
target_link_libraries(outside-libraries INTERFACE PkgConfig::OUTSIDE Threads::Threads date::date-tz)
