#!/bin/sh
# Runs the compiler through ccache, so that compiling anew what hasn't changed costs nothing.

# It must look past the precompiled headers, which are made anew after any change, even of a comment: the compiler
# compares the files.
export CCACHE_COMMENTS=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

# Paths inside the project count from its root, so that another clone of it finds all that this one compiled.
export CCACHE_BASEDIR="${0%/tools/*}" CCACHE_NOHASHDIR=1

# A precompiled header must not be there while it is made: it would be taken for one of its own sources.
for word; do
    case $word in *.gch) rm -f "$word" ;; esac
done

# Where it can't write, as after a build as root, ccache would fail.
for kind in cache_dir temporary_dir; do
    folder=$(ccache --get-config $kind)
    { mkdir -p "$folder" && [ -w "$folder" ]; } 2>/dev/null || export CCACHE_DISABLE=1
done
exec ccache "$@"
