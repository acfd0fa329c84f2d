# cmake --install build/dev --prefix FOLDER gives one folder that can be moved anywhere: the program
# finds its libraries and resources beside itself.
if(CMAKE_INSTALL_PREFIX_INITIALIZED_TO_DEFAULT)
    set(CMAKE_INSTALL_PREFIX /opt/quorvale-subtitle-editor CACHE PATH "Folder of the program" FORCE)
endif()
set_target_properties(quorvale-subtitle-editor PROPERTIES INSTALL_RPATH $ORIGIN)
install(TARGETS quorvale-subtitle-editor orvane velafx RUNTIME DESTINATION . LIBRARY DESTINATION .)
install(DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/resources DESTINATION .)
