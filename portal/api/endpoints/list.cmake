# Writes the source OUT with the function allEndpoints(), from the rows in the headers of FOLDER.
file(GLOB headers RELATIVE ${FOLDER} ${FOLDER}/*.h)
set(includes "#include \"portal/api/endpoints/all.h\"\n")
set(rows "")
foreach(header ${headers})
    file(STRINGS ${FOLDER}/${header} lines REGEX "^inline constexpr Endpoint<")
    if(lines)
        string(APPEND includes "#include \"portal/api/endpoints/${header}\"\n")
    endif()
    foreach(line ${lines})
        if(NOT line MATCHES "> ([A-Za-z0-9_]+){")
            message(FATAL_ERROR "${header}: the name of this endpoint must stand in the row's first line: ${line}")
        endif()
        string(APPEND rows "        ep::${CMAKE_MATCH_1},\n")
    endforeach()
endforeach()
file(WRITE ${OUT} "${includes}
namespace portal {

const std::vector<AnyEndpoint>& allEndpoints()
{
    static const std::vector<AnyEndpoint> all{
${rows}    };
    return all;
}

} // namespace portal
")
