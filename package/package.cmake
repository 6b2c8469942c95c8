# Where everything goes when the game is installed, and the Debian package of it, which `cpack` makes in the build folder.
# Program and content lie as the distribution wants it of games; the program finds its content from where it lies itself.
install(TARGETS game DESTINATION games)
install(DIRECTORY content/ DESTINATION share/games/iron-night)
install(DIRECTORY package/icons/ DESTINATION share/icons/hicolor)
install(FILES package/iron-night.desktop DESTINATION share/applications)
install(FILES package/iron-night.metainfo.xml DESTINATION share/metainfo)
# Units below share/ are found under every prefix, also in a home folder.
install(CODE "set(units \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/share/systemd/user\")
    foreach(unit iron-night-reminders.service iron-night-reminders.timer)
        configure_file(\"${CMAKE_SOURCE_DIR}/package/\${unit}\" \"\${units}/\${unit}\" @ONLY)
    endforeach()
    file(MAKE_DIRECTORY \"\${units}/timers.target.wants\")
    file(CREATE_LINK ../iron-night-reminders.timer \"\${units}/timers.target.wants/iron-night-reminders.timer\" SYMBOLIC)")
install(FILES package/copyright DESTINATION share/doc/iron-night)

# The distribution wants these packed, with the same bytes each time.
function(install_packed source name folder)
    execute_process(COMMAND gzip -9nc ${CMAKE_SOURCE_DIR}/package/${source} OUTPUT_FILE ${CMAKE_BINARY_DIR}/${name})
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/package/${source})
    install(FILES ${CMAKE_BINARY_DIR}/${name} DESTINATION ${folder})
endfunction()
install_packed(iron-night.6 iron-night.6.gz share/man/man6)
install_packed(changelog changelog.gz share/doc/iron-night)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME iron-night)
set(CPACK_PACKAGE_CONTACT "Iron Night <iron-night@example.org>")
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
