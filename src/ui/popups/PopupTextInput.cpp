#include "PopupTextInput.h"

#include "ui/fields/MyTextField.h"

PopupTextInput* PopupTextInput::setUp(const std::string& title, const std::string& message, const std::string& buttonText, int maxLength) {
  line_ = {.title = title, .message = message, .button = buttonText, .maxLength = maxLength};
  return this;
}

void PopupTextInput::build() {
  auto* field = lineBody(this, line_, [this](const std::string& text) {
    auto submit = onSubmit;
    close();
    engine::fire(submit, text);
    return false;
  });
  field->asciiFilter = false;
  field->overrun = false;  // cuts a room's password to the same length as the field where it was set
}
