#pragma once

#include <string>
#include <vector>

/// The first face of a font file as libass is to be given it.
///
/// libass chooses among all fonts by name. A face of the system, or another one of the same
/// collection, that answers to the same name would take the place of this one whenever it seems
/// nearer to bold or italic. So the face gets a name that no other has. Only a file that is just
/// the regular face of a family keeps its name: the installed bold and italic faces belong to it.
struct FontFile
{
    std::string family;  // to ask libass for; empty: there is no font in the file
    std::vector<char> bytes;

    /// `ownName` consists of ASCII characters.
    static FontFile read(const std::string &path, const std::string &ownName);
};
