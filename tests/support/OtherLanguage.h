// Tests read the screen in English. With PICTURE_LANGUAGE=de the texts on their pictures are German all the same, and
// with PICTURE_LANGUAGE=all there is a picture in each language: while one of these lives, every text whose English
// words are known has those of that language.
#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/base/Ref.h"

class Text;

class OtherLanguage {
public:
    static std::set<std::string> all();     // their codes
    static std::set<std::string> wanted();  // for pictures

    explicit OtherLanguage(const std::string& code);
    ~OtherLanguage();

private:
    struct Before {
        Ref<Text> text;
        std::string words, key;
    };
    std::vector<Before> changed;
};
