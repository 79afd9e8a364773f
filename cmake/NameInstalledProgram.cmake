# Runs at each installation. The desktop's menu finds only programs on its session's path, so its file is told where this
# one lies. In there a special character wants two backslashes before it, and a percent sign another.
set(program "${CMAKE_INSTALL_PREFIX}/bin/dravelin")
cmake_path(ABSOLUTE_PATH program)
string(REGEX REPLACE "([\"`$])" "\\\\\\\\\\1" program "${program}")
string(REPLACE "%" "%%" program "${program}")
set(file "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share/applications/dravelin.desktop")
file(READ "${file}" entry)
string(REPLACE "Exec=dravelin" "Exec=\"${program}\"" entry "${entry}")
file(WRITE "${file}" "${entry}")
