// The only file that sees the JSON library: it costs seconds in every file that includes it.

#include <algorithm>
#include <iterator>
#include <list>
#include <nlohmann/json.hpp>

#include "engine/assets/data.h"

namespace Engine {

namespace {

/// Hands the text to the library and remembers how far it is: the library does not tell the line of a value.
struct Cursor {
  using iterator_category = std::input_iterator_tag;
  using value_type = char;
  using difference_type = std::ptrdiff_t;
  using pointer = const char*;
  using reference = const char&;

  reference operator*() const { return *(*last = at); }
  Cursor& operator++() { return ++at, *this; }
  Cursor operator++(int) { return {at++, last}; }
  bool operator==(const Cursor& other) const { return at == other.at; }

  const char* at;
  const char** last;
};

class Builder final : public nlohmann::json_sax<nlohmann::json> {
 public:
  Builder(std::string_view text, Data& root) : last(text.data()), _root(root), _counted(text.data()) {}

  const char* last;  // character that was read

  bool null() override { return Add(Data::Kind::Null), true; }
  bool boolean(bool value) override { return Add(Data::Kind::Bool).boolean = value, true; }
  bool number_integer(std::int64_t value) override {
    auto& data = Add(Data::Kind::Integer);
    data.integer = value;
    data.number = static_cast<double>(value);
    return true;
  }
  bool number_unsigned(std::uint64_t value) override {
    return number_integer(static_cast<std::int64_t>(value));
  }
  bool number_float(double value, const std::string&) override {
    return Add(Data::Kind::Number).number = value, true;
  }
  bool string(std::string& value) override { return Add(Data::Kind::Text).text = std::move(value), true; }
  bool binary(binary_t&) override { return false; }

  bool start_object(std::size_t) override { return Open(Data::Kind::Object); }
  bool start_array(std::size_t) override { return Open(Data::Kind::List); }
  bool end_object() override { return _open.pop_back(), true; }
  bool end_array() override { return _open.pop_back(), true; }
  bool key(std::string& name) override {
    if (_open.back()->Find(name)) Fail("\"" + name + "\" is given twice");
    _name = std::move(name);
    return true;
  }
  bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) override {
    std::string_view what = error.what();
    Fail(std::string(what.substr(what.find(": ") + 2)));
  }
  /// Of a list that broke off, the last item that was not whole.
  void DropHalfItem() {
    for (auto i = std::ssize(_open) - 1; i > 0; --i)
      if (auto& holder = *_open[static_cast<std::size_t>(i - 1)]; holder.kind == Data::Kind::List)
        return holder.items.pop_back();
  }

 private:
  int Line() {
    _line += static_cast<int>(std::count(_counted, last, '\n'));
    _counted = last;
    return _line;
  }
  [[noreturn]] void Fail(const std::string& what) {
    throw DataError(_root.name + ":" + std::to_string(Line()) + ": " + what);
  }
  bool Open(Data::Kind kind) {
    constexpr std::size_t deepest = 1000;  // who reads it later, needs a piece of the stack for each
    if (_open.size() >= deepest) Fail("too many brackets are open");
    return _open.push_back(&Add(kind)), true;
  }
  Data& Add(Data::Kind kind) {
    auto& data = _open.empty() ? _root : _open.back()->items.emplace_back();
    if (!_open.empty()) data.name = std::move(_name);
    data.kind = kind;
    data.line = Line();
    return data;
  }

  Data& _root;
  std::vector<Data*> _open;
  std::string _name;
  const char* _counted;
  int _line = 1;
};

/// Only from now on do the values keep their addresses.
void SetParents(Data& data) {
  for (auto& item : data.items) {
    item.parent = &data;
    SetParents(item);
  }
}

}  // namespace

const Data& ParseData(std::string_view text, std::string name, std::string& mistake) {
  static std::list<Data> all;
  auto& root = all.emplace_back();
  root.name = std::move(name);
  Builder builder(text, root);
  Cursor begin{text.data(), &builder.last}, end{text.data() + text.size(), nullptr};
  try {
    nlohmann::json::sax_parse(begin, end, &builder, nlohmann::json::input_format_t::json, true, true);
  } catch (const DataError& error) {
    mistake = error.what();
    builder.DropHalfItem();
  }
  SetParents(root);
  return root;
}

const Data& ParseData(std::string_view text, std::string name) {
  std::string mistake;
  auto& data = ParseData(text, std::move(name), mistake);
  if (!mistake.empty()) throw DataError(mistake);
  return data;
}

}  // namespace Engine
