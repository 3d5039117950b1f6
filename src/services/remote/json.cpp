/*
 * Reads and writes JSON for anything whose fields can be visited. FromJson parses the text into a
 * tree of Data, then Reader walks the value and the tree side by side, and one mismatch clears its
 * isOk for good. Writer walks a value alone and appends to a single string. The last ToJson prints
 * a tree directly, calling itself for the items.
 */
#include "services/remote/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "engine/assets/data.h"

namespace Vadirivu {

namespace {

using Engine::AnyField, Engine::AnyList, Engine::AnyRecord, Engine::Data;

// Byte by byte, so names of different length never match. The bytes come in as unsigned char
// because std::tolower is undefined for negative numbers.
bool IsSameName(std::string_view a, std::string_view b) {
  return std::ranges::equal(
      a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

class Reader final : public Engine::FieldVisitor {
 public:
  explicit Reader(const Data& data) : _data(&data) {}
  bool isOk = true;

 private:
  bool Is(Data::Kind kind) {
    bool is = _data->kind == kind;
    isOk &= is;
    return is;
  }
  // Steps into a child and back out again, so that the next sibling is looked up in the parent.
  void Read(const Data& data, AnyField field) {
    auto* outer = std::exchange(_data, &data);
    field.visit(*this, field.value);
    _data = outer;
  }

  void Bool(bool& value) override {
    if (Is(Data::Kind::Bool)) value = _data->boolean;
  }
  void Integer(std::int64_t& value, int bytes, bool) override {
    if (!Is(Data::Kind::Integer)) return;
    auto most =
        bytes < 8 ? (std::int64_t{1} << (8 * bytes - 1)) - 1 : std::numeric_limits<std::int64_t>::max();
    // With two bytes the largest is 32767, so -32768 to 32767 pass. A mismatch anywhere earlier
    // also keeps the number from being stored.
    isOk &= _data->integer <= most && _data->integer >= -most - 1;
    if (isOk) value = _data->integer;
  }
  void Floats(float* values, int count) override {
    // A whole number is accepted for a float. More than one component is refused by the count
    // below.
    if (_data->kind == Data::Kind::Integer || _data->kind == Data::Kind::Number) {
      *values = static_cast<float>(_data->number);
    } else {
      isOk = false;
    }
    isOk &= count == 1;
  }
  void Text(std::string& value) override {
    if (Is(Data::Kind::Text)) value = _data->text;
  }
  void List(AnyList& list) override {
    // null counts as an empty list, not as a mismatch.
    if (_data->kind == Data::Kind::Null) return list.Resize(0);
    if (!Is(Data::Kind::List)) return;
    list.Resize(0);  // what an item leaves out is not that of an older item
    list.Resize(_data->items.size());
    for (std::size_t i = 0; i < list.Size(); ++i) Read(_data->items[i], list.Item(i));
  }
  void Record(AnyRecord record) override {
    if (Is(Data::Kind::Object)) record.visitFields(*this, record.value);
  }
  void Field(std::string_view name, AnyField field) override {
    // Of several matching names the first one wins. A name that isn't found leaves isOk as it was.
    for (auto& item : _data->items)
      if (IsSameName(item.name, name)) return Read(item, field);
  }

  const Data* _data;
};

std::string Quote(std::string_view value) {
  std::string text = "\"";
  for (char c : value) {
    if (c == '"' || c == '\\') {
      text += {'\\', c};
    } else if (static_cast<unsigned char>(c) < ' ') {
      text += fmt::format("\\u{:04x}", c);
    } else {
      text += c;
    }
  }
  return text + '"';
}

class Writer final : public Engine::FieldVisitor {
 public:
  std::string text;

 private:
  void Bool(bool& value) override { text += value ? "true" : "false"; }
  void Integer(std::int64_t& value, int, bool) override { text += std::to_string(value); }
  void Floats(float* values, int) override {
    auto number = fmt::format("{}", *values);
    // A whole float stays recognizable as one: 3 is written as 3.0, while 0.5 stays as it is.
    text += number + (number.find_first_of(".e") == number.npos ? ".0" : "");
  }
  void Text(std::string& value) override { text += Quote(value); }
  void List(AnyList& list) override {
    Open('[');
    for (std::size_t i = 0; i < list.Size(); ++i) {
      NextLine();
      auto item = list.Item(i);
      item.visit(*this, item.value);
    }
    Close(']');
  }
  void Record(AnyRecord record) override {
    Open('{');
    record.visitFields(*this, record.value);
    Close('}');
  }
  void Field(std::string_view name, AnyField field) override {
    NextLine();
    text += fmt::format("\"{}\": ", name);
    field.visit(*this, field.value);
  }

  void Open(char bracket) {
    text += bracket;
    _indent += 2;
  }
  void NextLine() {
    // No comma before the first entry. A text that ends in a bracket isn't mistaken for one,
    // because its closing quote comes last.
    if (text.back() != '[' && text.back() != '{') text += ',';
    text += '\n' + std::string(_indent, ' ');
  }
  void Close(char bracket) {
    _indent -= 2;
    if (text.back() != '[' && text.back() != '{') text += '\n' + std::string(_indent, ' ');
    text += bracket;
  }

  std::size_t _indent = 0;
};

}  // namespace

bool FromJson(const std::string& text, AnyField value) {
  try {
    Reader reader(Engine::ParseData(text, "JSON"));
    value.visit(reader, value.value);
    return reader.isOk;
  } catch (const Engine::DataError&) {
    return false;
  }
}

std::string ToJson(AnyField value) {
  Writer writer;
  value.visit(writer, value.value);
  return writer.text;
}

std::string ToJson(const Data& data) {
  using enum Data::Kind;
  if (data.kind == Null) return "null";
  if (data.kind == Bool) return data.boolean ? "true" : "false";
  if (data.kind == Integer) return std::to_string(data.integer);
  if (data.kind == Number) return fmt::format("{}", data.number);
  if (data.kind == Text) return Quote(data.text);
  std::string text;
  for (auto& item : data.items) {
    // An item never prints as an empty string, so empty means that this is the first.
    if (!text.empty()) text += ", ";
    if (data.kind == Object) text += Quote(item.name) + ": ";
    text += ToJson(item);
  }
  return data.kind == Object ? "{" + text + "}" : "[" + text + "]";
}

}  // namespace Vadirivu
