#pragma once

#include <map>
#include <string>
#include <string_view>

// Exactly one flag is true. Screens read them for pictures and texts of their own.
class LocalizationManager {
 public:
  static LocalizationManager* getInstance();
  std::string localizeString(std::string_view english) const;
  std::string localizeFont(std::string font) const;
  std::string getFilenameExtension() const;  // "-en": between the base name and ".png"

  bool english = false, turkish = false, danish = false, italian = false, french = false, spanish = false, german = false, russian = false,
       portuguese = false, arabic = false;
  std::string code = "en";
  std::map<std::string, std::string, std::less<>> translations;

 private:
  LocalizationManager() { init(); }
  void init();
};
