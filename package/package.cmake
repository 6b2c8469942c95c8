# Where everything goes when the game is installed, and the Debian package of it, which `cpack` makes in the build folder.
# Program and content lie as the distribution wants it of games; the program finds its content from where it lies itself.
set(CMAKE_SKIP_INSTALL_ALL_DEPENDENCY ON)  # it needs no tests and tools
install(TARGETS game DESTINATION games)
install(DIRECTORY content/ DESTINATION share/games/iron-night)
install(DIRECTORY package/icons/ DESTINATION share/icons/hicolor)

# These name the program by its whole path, which is known when it is installed. Units below share/ are found under every
# prefix, also in a home folder.
install(CODE "set(share \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/share\")
    set(program \"\${CMAKE_INSTALL_PREFIX}/games/iron-night\")
    set(exec \"\${program}\")  # without marks, since not everybody who opens an address can read them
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

# These name the version. The distribution wants some packed, with the same bytes each time.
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
set(CPACK_SET_DESTDIR ON)  # so that what is installed knows its place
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
# What no library tells: the driver that draws, and the fonts that the game reads.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libgl1, libegl1, libgl1-mesa-dri, fonts-bebas-neue, fonts-dejavu-core, fonts-inter, \
fonts-materialdesignicons-webfont, fonts-noto-core, fonts-play, fonts-smiley-sans")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "xdg-utils")  # opens web pages
set(CPACK_DEBIAN_PACKAGE_SUGGESTS "geoclue-2.0")  # knows the place
include(CPack)
