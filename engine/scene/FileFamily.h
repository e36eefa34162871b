// One text that stands for many near-equal files of the content. Its name ends in .family:
//
//     each level = 0 1 2                  # a list of values; each goes to all names of the list
//     each size feet                      # a list of rows; - is an empty value
//       -      7
//       8Foot  8
//     file Oak<size>/Frame_<level>.txt    # one file for each choice from the lists that its path names
//       object Frame
//         TableModel  feet=<feet>  level=<level>
//
// Paths begin in the folder of the family. A line that begins with # at the left edge is a comment.
#pragma once
#include <string>
#include <string_view>
#include <vector>

struct FamilyMember {
    std::string path, text;
};

// Throws an Exception that names the line of a mistake.
std::vector<FamilyMember> membersOfFamily(std::string_view text, const std::string& file);
