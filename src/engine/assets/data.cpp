#include "engine/assets/data.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iterator>
#include <map>

#include "engine/core/log.h"
#include "engine/core/vector.h"

namespace Engine {

namespace {

std::string& AssetsFolder() {
  static std::string folder = "assets";
  return folder;
}

std::string ToText(const Data& data) {
  switch (data.kind) {
    case Data::Kind::Null:
      return "null";
    case Data::Kind::Bool:
      return data.boolean ? "true" : "false";
    case Data::Kind::Integer:
      return std::to_string(data.integer);
    case Data::Kind::Number:
      return std::to_string(data.number);
    case Data::Kind::Text:
      return "\"" + data.text + "\"";
    case Data::Kind::List:
      return "a list";
    case Data::Kind::Object:
      return "an object";
  }
  return {};
}

/// Of a name in "None, Gem, Big", or -1.
int IndexOf(std::string_view name, std::string_view names) {
  for (int index = 0; !names.empty(); ++index)
    if (TakeName(names) == name) return index;
  return -1;
}

/// Those of which somebody was told.
std::set<std::string>& KnownDamage() {
  static std::set<std::string> known;
  return known;
}

/// A drawing that breaks off would be shown as far as it goes, without a word.
bool BreaksOff(const std::string& file, std::string_view bytes) {
  auto ending = file.ends_with(".svg") ? "</svg>" : file.ends_with(".png") ? "IEND" : "";
  return bytes.find(ending) == bytes.npos;
}

}  // namespace

const Data& Data::Root() const {
  return parent ? parent->Root() : *this;
}

const Data* Data::Find(std::string_view member) const {
  for (auto& item : items)
    if (item.name == member) return &item;
  return nullptr;
}

std::string Data::Place() const {
  std::string path;
  auto* data = this;
  for (; data->parent; data = data->parent) {
    auto step =
        data->name.empty() ? "[" + std::to_string(data - data->parent->items.data()) + "]" : data->name;
    if (!path.empty() && path[0] != '[') step += '.';
    path = step + path;
  }
  return data->name + ":" + std::to_string(line) + (path.empty() ? "" : ": ") + path;
}

void SetAssetsFolder(std::string folder) {
  AssetsFolder() = std::move(folder);
}

void TellDamage(const std::string& mistake) {
  if (KnownDamage().insert(mistake).second) LogError("{}", mistake);
}

const Data& LoadData(const std::string& file) {
  static std::map<std::string, const Data*> files;
  auto& data = files[file];
  if (data) return *data;
  auto text = ReadAsset(file);
  if (!DataReader::isForgiving) return *(data = &ParseData(text, file));
  std::string mistake;
  data = &ParseData(text, file, mistake);
  if (!mistake.empty()) TellDamage(mistake);
  return *data;
}

std::string ReadAsset(const std::string& file) {
  std::ifstream stream(AssetsFolder() + "/" + file, std::ios::binary);
  if (!stream) throw DataError(file + ": there is no such file in " + AssetsFolder());
  std::string bytes(std::istreambuf_iterator(stream), {});
  if (BreaksOff(file, bytes)) throw DataError(file + ": this picture breaks off in its middle");
  return bytes;
}

void DataReader::Read(const Data* data, AnyField into) {
  if (data && data->isIncomplete && data->kind == Data::Kind::Null) data = nullptr;  // nothing of it was left
  auto* outer = std::exchange(_data, data);
  into.visit(*this, into.value);
  _data = outer;
}

void DataReader::Finish() {
  for (std::size_t i = 0; i < _afterwards.size(); ++i) _afterwards[i].run();
  _afterwards.clear();
  auto mistakes = std::exchange(_mistakes, {});
  std::string all;
  for (auto& mistake : mistakes)
    if (isForgiving) {
      TellDamage(mistake);
    } else {
      all += (all.empty() ? "" : "\n") + mistake;
    }
  if (!all.empty()) throw DataError(all);
}

/// What it refers to may be missing or damaged itself.
void DataReader::Link(void* link, void (*read)(DataReader&, void*)) {
  auto* outer = std::exchange(_described, nullptr);
  try {
    read(*this, link);
  } catch (const DataError& error) {
    Complain(_data ? *_data : *_record, error);
  }
  if (_described && _described->Root().isIncomplete) BuildsOnDamage();
  _described = outer;
}

void DataReader::BuildsOnDamage() {
  _data->Root().isIncomplete = true;
  for (auto* holder : around) holder->Root().isIncomplete = true;
}

void DataReader::ReadShared(const Data& data, AnyField into) {
  auto* outer = std::exchange(object, nullptr);
  Read(data, into);
  object = outer;
}

const Data* DataReader::Given(Data::Kind kind, std::string_view expected) {
  if (!_data || _data->kind == kind) return _data;
  Expected(expected);
  return nullptr;
}

const Data* DataReader::Described() {
  if (!_data || _data->kind == Data::Kind::Object) return _data;
  if (!Given(Data::Kind::Text, "an object, or the name of a file that holds it")) return nullptr;
  try {
    return _described = &LoadData(_data->text);
  } catch (const DataError& error) {
    Complain(*_data, error);
    BuildsOnDamage();
    return nullptr;
  }
}

void DataReader::Expected(std::string_view what) {
  if (_data) {
    Complain(*_data, "expected " + std::string(what) + ", found " + (_isKey ? _data->name : ToText(*_data)));
  } else {
    Misses(*_record, std::string(_fields.back()) + " is missing, expected " + std::string(what));
  }
}

void DataReader::Complain(const std::string& mistake) {
  if (std::ranges::count(_mistakes, mistake) == 0) _mistakes.push_back(mistake);
}

void DataReader::Complain(const Data& data, const DataError& cause) {
  if (data.line == 0) return Complain(cause.what());  // code has named it
  if (!isForgiving || KnownDamage().insert(cause.what()).second) Complain(data, std::string(cause.what()));
}

void DataReader::Misses(const Data& data, const std::string& what) {
  if (!isForgiving || !data.Root().isIncomplete) Complain(data, what);
}

void DataReader::Bool(bool& value) {
  if (Given(Data::Kind::Bool, "true or false")) value = _data->boolean;
}

void DataReader::Integer(std::int64_t& value, int bytes, bool isSigned) {
  if (_isKey) {
    auto& name = _data->name;
    auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), value);
    if (error != std::errc() || end != name.data() + name.size()) Expected("a whole number");
    return;
  }
  if (!Given(Data::Kind::Integer, "a whole number")) return;
  int bits = 8 * bytes - isSigned;
  auto most = static_cast<std::int64_t>(~0ull >> (64 - std::min(bits, 63)));
  auto least = isSigned ? -most - 1 : 0;
  if (_data->integer < least || _data->integer > most) {
    Expected("a whole number from " + std::to_string(least) + " to " + std::to_string(most));
  } else {
    value = _data->integer;
  }
}

void DataReader::Floats(float* values, int count) {
  auto isNumber = [](const Data& data) {
    return data.kind == Data::Kind::Number || data.kind == Data::Kind::Integer;
  };
  if (!_data) return;
  if (count == 1 && isNumber(*_data)) {
    *values = static_cast<float>(_data->number);
  } else if (count > 1 && _data->kind == Data::Kind::List && std::ssize(_data->items) == count &&
             std::ranges::all_of(_data->items, isNumber)) {
    for (auto& item : _data->items) *values++ = static_cast<float>(item.number);
  } else {
    Expected(count == 1 ? "a number" : "a list of " + std::to_string(count) + " numbers");
  }
}

void DataReader::Color(float* rgba) {
  if (!_data || _data->kind != Data::Kind::Text) return Floats(rgba, 4);
  Engine::Color color;
  if (!ParseColor(_data->text, color)) return Expected("a colour like \"#ff8800\" or \"#ff8800cc\"");
  std::copy_n(&color.r, 4, rgba);
}

void DataReader::Text(std::string& value) {
  if (_isKey) {
    value = _data->name;
  } else if (Given(Data::Kind::Text, "a text")) {
    value = _data->text;
  }
}

void DataReader::Enum(int& value, const EnumValues& values) {
  if (!_data) return;
  int number = 0;
  std::string_view text = _isKey ? _data->name : _data->text;
  for (bool isLast = false; !isLast;) {
    auto end = values.areFlags ? text.find(" + ") : text.npos;
    isLast = end == text.npos;
    auto index = IndexOf(text.substr(0, end), values.names);
    if (index < 0) return Expected("one of " + std::string(values.names));
    number |= values.at(index);
    if (!isLast) text.remove_prefix(end + 3);
  }
  value = number;
}

void DataReader::List(AnyList& list) {
  if (!Given(Data::Kind::List, "a list")) return;
  list.Resize(0);  // nothing is left of a template's
  list.Resize(_data->items.size());
  for (std::size_t i = 0; i < list.Size(); ++i) Read(_data->items[i], list.Item(i));
}

void DataReader::Dictionary(AnyList& dictionary) {
  if (!Given(Data::Kind::Object, "an object")) return;
  dictionary.Resize(0);
  dictionary.Resize(_data->items.size());
  for (std::size_t i = 0; i < dictionary.Size(); ++i) {
    _isKey = true;
    Read(_data->items[i], dictionary.Key(i));
    _isKey = false;
    Read(_data->items[i], dictionary.Item(i));
  }
}

void DataReader::Record(AnyRecord record) {
  if (!Given(Data::Kind::Object, "an object")) return;
  auto* outerRecord = std::exchange(_record, _data);
  auto outerFields = std::exchange(_fields, {});
  record.visitFields(*this, record.value);
  for (auto& item : _data->items)
    if (std::ranges::find(_fields, item.name) == _fields.end()) {
      std::string names;
      for (auto& field : _fields) names += (names.empty() ? "" : ", ") + std::string(field);
      Misses(item, "unknown field, expected one of " + names);  // a template may have had it
    }
  _record = outerRecord;
  _fields = std::move(outerFields);
}

void DataReader::Field(std::string_view name, AnyField field) {
  _fields.push_back(name);
  Read(_record->Find(name), field);
}

}  // namespace Engine
