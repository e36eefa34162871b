/*
 * Tunes glibc's heap so that it grows in one big stretch, then asks the kernel to back that
 * stretch with huge pages. Without glibc it does nothing.
 */
#include "engine/app/LargePages.h"

#include <cstdint>
#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

void useLargePages() {
    constexpr int megabyte = 1 << 20;
    constexpr std::uintptr_t pageSize = 2 * megabyte;
    mallopt(M_MMAP_THRESHOLD, 32 * megabyte);  // the most that it takes: pictures come from the heap too
    mallopt(M_TRIM_THRESHOLD, 512 * megabyte);
    mallopt(M_TOP_PAD, 256 * megabyte);  // addresses only
    void* const first = std::malloc(megabyte);
    // Rounds up to a page boundary: an address at 3 MB becomes 4 MB, one at 4 MB stays.
    const std::uintptr_t begin = (reinterpret_cast<std::uintptr_t>(first) + pageSize - 1) & ~(pageSize - 1);
    const auto end = reinterpret_cast<std::uintptr_t>(sbrk(0));
    std::free(first);
    mallopt(M_TOP_PAD, megabyte);
    if (begin < end) madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
}
#else
void useLargePages() {}
#endif
