#!/usr/bin/env bash
# render-art.sh DRAWING.svg TARGET: writes TARGET.256.png, .512 and .1024, named by their longer side, and .2048 for
# drawings that are large themselves. The build calls it; work trees share what was rendered once.
set -euo pipefail
cache=${XDG_CACHE_HOME:-$HOME/.cache}/corvane-art/$(sha1sum <"$1" | cut -c1-40)
read -r _ _ width height < <(grep -o -m1 'viewBox="[^"]*' "$1" | head -1)
sizes="1024 512 256"
[ "${width%.*}" -le 512 ] && [ "${height%.*}" -le 512 ] || sizes="2048 $sizes"
mkdir -p "${cache%/*}" "${2%/*}"
for size in $sizes; do
    if [ ! -f "$cache.$size" ]; then
        rsvg-convert --keep-aspect-ratio -w "$size" -h "$size" "$1" -o "$cache.$size.$$"
        mv "$cache.$size.$$" "$cache.$size"
    fi
    cp "$cache.$size" "$2.$size.png"
done
