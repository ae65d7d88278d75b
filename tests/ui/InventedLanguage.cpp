/*
 * Replaces the German text table with one generated from the ids and English texts, then strips
 * its marks from a given text so that only other wording remains.
 */
#include "InventedLanguage.h"

#include <regex>

#include "data/CSVReader.h"
#include "engine/Content.h"

void InventedLanguage::PutInPlaceOfGerman() {
    // Built on the first call only; later calls put the same table again.
    static const std::string invented = [] {
        std::string table = "ID,Germany\n";
        for (const CSVReader::Row& row : CSVReader::Read(ReadContent("texts/texts.csv"))) {
            const std::string &english = row.at("USA"), &id = row.at("ID");
            table += id + ",«" + id + "»";
            // Id Attack with English "Hit {0}" yields the row Attack,«Attack» {0}.
            for (std::size_t start = 0; (start = english.find('{', start)) != english.npos; ++start)
                if (const std::string hole = english.substr(start, english.find('}', start) + 1 - start); hole.find(':') == hole.npos)  // no forms
                    table += " " + hole;
            table += "\n";
        }
        return table;
    }();
    PutContent("texts/Germany.csv", invented);
}

std::string InventedLanguage::Bare(std::string text) {
    static const std::regex told("«[^»]*»|<[^>]*>"), signs("\\b(Lv|X|K|B|F|G|HP|OK|Ver|Wave)\\b|\\b[xX][0-9]+|\\b[0-9.,]+[KF]\\b|\\?\\?\\?|→|\u00a0"), letters("[A-Za-z\x80-\xff]");
    text = std::regex_replace(std::regex_replace(text, told, " "), signs, " ");
    // "«Attack» Lv. 3" has only a dot and a digit left here, so the result is empty.
    return std::regex_search(text, letters) ? text : "";
}
