# The compiler cache and the fast linker, where they are installed. The cache hits across checkouts, since every path it
# sees is relative to the checkout. It remembers the digests of files: else it would read the 100 MB of a precompiled
# header for every source.
find_program(CCACHE ccache)
if(CCACHE)
    set(launcher env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    set(CMAKE_C_COMPILER_LAUNCHER ${launcher})
    set(CMAKE_CXX_COMPILER_LAUNCHER ${launcher})
endif()

find_program(MOLD mold)
if(MOLD)
    # One program in some hundred wouldn't start otherwise ("cannot apply additional memory protection"): its protected
    # part would begin in a page that is missing between code and data.
    add_link_options(-fuse-ld=mold -Wl,-z,separate-code)
endif()
