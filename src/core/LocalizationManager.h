#pragma once

#include <map>
#include <string>
#include <string_view>

using Translations = std::map<std::string, std::string, std::less<>>;  // by the English text
Translations translationsTo(std::string_view code);                    // "de"; none for a language that the game doesn't have

// The player's language and its translations. Exactly one flag is true: screens read them for pictures and texts of their own.
class LocalizationManager {
 public:
  static LocalizationManager* getInstance();
  std::string localizeString(std::string_view english) const;
  std::string localizeFont(std::string font) const;
  std::string getFilenameExtension() const;  // "-en": between the base name and ".png"

  bool english = false;
  bool turkish = false;
  bool danish = false;
  bool italian = false;
  bool french = false;
  bool spanish = false;
  bool german = false;
  bool russian = false;
  bool portuguese = false;
  bool arabic = false;
  std::string code = "en";
  Translations translations;

 private:
  LocalizationManager() { init(); }
  void init();
};
