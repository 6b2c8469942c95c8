# The places of the installed files, and the Debian package, which `cpack` creates in the build folder. Debian's rules decide
# where games and their data belong. The program finds its content relative to its own place.
set(CMAKE_SKIP_INSTALL_ALL_DEPENDENCY ON)  # installing needs no tests and tools
install(TARGETS game DESTINATION games)
install(DIRECTORY content/ DESTINATION share/games/iron-night)
install(DIRECTORY package/icons/ DESTINATION share/icons/hicolor)

# Two of these files contain the program's full path, which is only known during the installation. systemd finds units below
# /usr/share, /usr/local/share and ~/.local/share.
install(CODE "set(share \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/share\")
    set(program \"\${CMAKE_INSTALL_PREFIX}/games/iron-night\")
    set(exec \"\${program}\")  # only quoted if necessary, because not all programs that open addresses understand quotes
    if(program MATCHES \" \")
        set(exec \"\\\"\${program}\\\"\")
    endif()
    foreach(file applications/iron-night.desktop systemd/user/iron-night-reminders.service
            systemd/user/iron-night-reminders.timer)
        get_filename_component(name \${file} NAME)
        configure_file(\"${CMAKE_SOURCE_DIR}/package/\${name}\" \"\${share}/\${file}\" @ONLY)
    endforeach()
    file(MAKE_DIRECTORY \"\${share}/systemd/user/timers.target.wants\")
    file(CREATE_LINK ../iron-night-reminders.timer
        \"\${share}/systemd/user/timers.target.wants/iron-night-reminders.timer\" SYMBOLIC)")

# Most of these files contain the version. Debian requires some of them to be packed, always with the same bytes.
function(install_text name folder)
    configure_file(package/${name} ${CMAKE_BINARY_DIR}/package/${name} @ONLY)
    install(FILES ${CMAKE_BINARY_DIR}/package/${name} DESTINATION ${folder})
endfunction()
function(install_packed name folder)
    configure_file(package/${name} ${CMAKE_BINARY_DIR}/package/${name} @ONLY)
    execute_process(COMMAND gzip -9nkf ${CMAKE_BINARY_DIR}/package/${name})
    install(FILES ${CMAKE_BINARY_DIR}/package/${name}.gz DESTINATION ${folder})
endfunction()
install_text(iron-night.metainfo.xml share/metainfo)
install_text(copyright share/doc/iron-night)
install_packed(changelog share/doc/iron-night)
install_packed(iron-night.6 share/man/man6)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME iron-night)
set(CPACK_PACKAGE_CONTACT "the developers of Iron Night, who have no address yet")
set(CPACK_SET_DESTDIR ON)  # so that the installation above knows its place
set(CPACK_INSTALL_PREFIX /usr)
set(CPACK_STRIP_FILES ON)
set(CPACK_INSTALL_DEFAULT_DIRECTORY_PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE GROUP_READ GROUP_EXECUTE
    WORLD_READ WORLD_EXECUTE)
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "collect robots, upgrade them, and let them fight")
set(CPACK_PACKAGE_DESCRIPTION "Robots fight in the cage: through a story, in live events, against the
squads of others, and side by side with an alliance. Its online services
run inside the program, so that it can be played alone.")
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_PRIORITY optional)
set(CPACK_DEBIAN_COMPRESSION_TYPE xz)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# Dependencies that can't be found from the program's libraries: the graphics driver, and the fonts.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libgl1, libegl1, libgl1-mesa-dri, fonts-bebas-neue, fonts-dejavu-core, fonts-inter, \
fonts-materialdesignicons-webfont, fonts-noto-core, fonts-play, fonts-smiley-sans")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "xdg-utils")  # for opening web pages
set(CPACK_DEBIAN_PACKAGE_SUGGESTS "geoclue-2.0")  # for the player's location
include(CPack)
