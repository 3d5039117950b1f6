/*
 * Loads asset files and reads their parsed data into the program's fields. ReadAsset fetches the
 * bytes, LoadData keeps the parsed tree, and ReadData sends a DataReader through it. Each field's
 * visit function calls back the method for its type, which takes its value from _data, the piece
 * being read; Read puts the outer piece back after each nested one. Mistakes are gathered rather
 * than thrown at once, until Finish has run the postponed steps and then throws them or, when
 * forgiving, logs them.
 */
#include "engine/assets/data.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <span>

#include "engine/core/log.h"
#include "engine/core/vector.h"

namespace Engine {

namespace {

std::string& AssetsFolder() {
  static std::string folder = "assets";
  return folder;
}

// Only for messages: lists and objects are named, not written out.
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

/// A drawing that breaks off would be shown as far as it goes, without a word.
bool BreaksOff(const std::string& file, std::string_view bytes) {
  // The ending may stand anywhere in the bytes, as a line break or a checksum can follow it.
  auto ending = file.ends_with(".svg") ? "</svg>" : file.ends_with(".png") ? "IEND" : "";
  return bytes.find(ending) == bytes.npos;
}

}  // namespace

// The first of several members with the same name wins. Null means that it is missing, which Field
// passes on to Read.
const Data* Data::Find(std::string_view member) const {
  for (auto& item : items)
    if (item.name == member) return &item;
  return nullptr;
}

std::string Data::Place() const {
  std::string path;
  auto* data = this;
  for (; data->parent; data = data->parent) {
    // A list item has no name, so its index comes from its address. That works only for data that
    // lies in its parent's items, not for a copy.
    auto step =
        data->name.empty() ? "[" + std::to_string(data - data->parent->items.data()) + "]" : data->name;
    if (!path.empty() && path[0] != '[') step += '.';
    path = step + path;
  }
  return data->name + ":" + std::to_string(line) + (path.empty() ? "" : ": ") + path;
}

// LoadData keeps files by name alone, so those already loaded are not read again from the new
// folder.
void SetAssetsFolder(std::string folder) {
  AssetsFolder() = std::move(folder);
}

std::vector<std::string> AssetsIn(const std::string& folder) {
  std::vector<std::string> files;
  // With an error code, a folder that can't be opened gives an empty list instead of an exception.
  std::error_code error;
  for (auto& file : std::filesystem::directory_iterator(AssetsFolder() + "/" + folder, error))
    files.push_back(folder + "/" + file.path().filename().string());
  // The file system promises no order.
  std::ranges::sort(files);
  return files;
}

const Data& LoadData(const std::string& file) {
  static std::map<std::string, const Data*> files;
  auto& data = files[file];
  // If reading or parsing throws, the entry stays null and the next call tries again. What has
  // been loaded stays for good, so references to it remain valid.
  if (!data) data = &ParseData(ReadAsset(file), file);
  return *data;
}

std::string ReadAsset(const std::string& file) {
  auto path = AssetsFolder() + "/" + file;
  std::error_code error;
  std::ifstream stream(path, std::ios::binary);
  // On some systems a folder can be opened like a file, so its kind is asked as well.
  if (!stream || !std::filesystem::is_regular_file(path, error))
    throw DataError(file + ": there is no such file in " + AssetsFolder());
  std::string bytes(std::filesystem::file_size(path), '\0');
  stream.read(bytes.data(), std::ssize(bytes));
  if (BreaksOff(file, bytes)) throw DataError(file + ": this picture breaks off in its middle");
  return bytes;
}

// Null data stands for a missing field. It is visited all the same, so that the method for its
// type can keep the default or report that something is missing.
void DataReader::Read(const Data* data, AnyField into) {
  auto* outer = std::exchange(_data, data);
  _into = into.value;
  into.visit(*this, into.value);
  _data = outer;
}

void TellDamage(const std::string& damage, const std::string& place) {
  static std::set<std::string> told;
  // Compares the damage without its place, so a broken file that is used in many places is logged
  // once.
  if (told.insert(damage).second) LogError("{}{}", place, damage);
}

void ReadData(const std::string& file, AnyField into) {
  auto read = [&](const Data& data) {
    DataReader reader;
    reader.Read(data, into);
    reader.Finish();
  };
  try {
    return read(LoadData(file));
  } catch (const DataError& error) {
    if (!DataReader::isForgiving) throw;
    TellDamage(error.what());
  }
  // A second try, with whatever can still be parsed. It bypasses LoadData, so the partial tree
  // isn't kept there. If nothing is left, the fields stay as they are; the damage has already been
  // told.
  try {
    std::string mistake;
    auto& rest = ParseData(ReadAsset(file), file, mistake);
    if (rest.kind != Data::Kind::Null) read(rest);
  } catch (const DataError&) {  // there is no such file
  }
}

void DataReader::Finish() {
  // Counting by index also reaches steps that are added by a step. They run before the mistakes
  // are judged, as they can complain too.
  for (std::size_t i = 0; i < _afterwards.size(); ++i) _afterwards[i].run();
  _afterwards.clear();
  if (_lacksFile) _mistakes.clear();
  if (_mistakes.empty()) return;
  // Emptied before throwing, so that the reader doesn't report them twice.
  auto mistakes = std::exchange(_mistakes, {});
  if (!isForgiving) throw DataError(mistakes);
  TellDamage(mistakes);
}

/// A missing or damaged file is reported alone: most other mistakes only follow from that.
void DataReader::DoWithout(const Data& place, const std::string& damage) {
  if (!isForgiving) return Complain(place, damage);
  Lack(place);
  TellDamage(damage, place.line > 0 ? place.Place() + ": " : "");  // or else code has named it
}
void DataReader::Lack(const Data& place) {
  _lacksFile = true;
  // The marks stay in the kept tree. When another file later refers to this one, Described sees
  // the mark on its root and passes the lack on.
  for (auto* data = &place; data; data = data->parent) data->lacksFile = true;
}

void DataReader::Link(void* link, void (*read)(DataReader&, void*)) {
  try {
    read(*this, link);
  } catch (const DataError& error) {
    // Without data there is no place of its own to name, so the surrounding record stands in.
    DoWithout(_data ? *_data : *_record, error.what());
  }
}

void DataReader::ReadShared(const Data& data, AnyField into) {
  auto* outer = std::exchange(object, nullptr);
  Read(data, into);
  object = outer;
}

// Returns null for missing data without a word, and for the wrong kind with a complaint. Callers
// leave their value alone in both cases, which is how defaults survive.
const Data* DataReader::Given(Data::Kind kind, std::string_view expected) {
  if (!_data || _data->kind == kind) return _data;
  Expected(expected);
  return nullptr;
}

// An object can stand in place or be named by its file. The named one comes from LoadData, so all
// who name it read the same tree.
const Data* DataReader::Described() {
  if (!_data || _data->kind == Data::Kind::Object) return _data;
  if (!Given(Data::Kind::Text, "an object, or the name of a file that holds it")) return nullptr;
  try {
    auto& described = LoadData(_data->text);
    if (described.lacksFile) Lack(*_data);
    return &described;
  } catch (const DataError& error) {
    DoWithout(*_data, error.what());
    return nullptr;
  }
}

void DataReader::Expected(std::string_view what) {
  if (_data) {
    Complain(*_data, "expected " + std::string(what) + ", found " + (_isKey ? _data->name : ToText(*_data)));
  } else {
    // Field puts its name on _fields before reading, so the last name is that of the missing
    // field.
    Complain(*_record, std::string(_fields.back()) + " is missing, expected " + std::string(what));
  }
}

void DataReader::Drop(const Engine::Component& component) {
  std::erase_if(_afterwards, [&](auto& later) { return later.component == &component; });
}

void DataReader::Complain(const Data& data, const std::string& mistake) {
  Complain(data.Place() + ": " + mistake);
}
void DataReader::Complain(const std::string& mistake) {
  // One mistake per line; one that is already there isn't added again.
  if (_mistakes.find(mistake) == _mistakes.npos) _mistakes += (_mistakes.empty() ? "" : "\n") + mistake;
}

void DataReader::Bool(bool& value) {
  if (Given(Data::Kind::Bool, "true or false")) value = _data->boolean;
}

void DataReader::Integer(std::int64_t& value, int bytes, bool isSigned) {
  if (_isKey) {
    auto& name = _data->name;
    // The whole name must be a number: "12a" stops before its end and is refused.
    auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), value);
    if (error != std::errc() || end != name.data() + name.size()) Expected("a whole number");
    return;
  }
  if (!Given(Data::Kind::Integer, "a whole number")) return;
  // One signed byte leaves 7 bits, so -128 to 127; one unsigned byte has 8, so 0 to 255. Eight
  // unsigned bytes are limited to 63 bits, as the parsed number is itself a signed 64-bit one.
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
  if (!_data) return;
  // A whole number may stand for a float. Its value is taken from `number` too, so the parser has
  // to fill that for both kinds.
  auto isNumber = [](const Data& data) {
    return data.kind == Data::Kind::Number || data.kind == Data::Kind::Integer;
  };
  // What is as large as this is damaged, and would take shapes and views with it.
  auto read = [this](const Data& data, float& value) {
    // This comparison is also false for a number that is not one, so that is refused as well.
    if (std::abs(data.number) < 1e9)
      value = static_cast<float>(data.number);
    else
      Complain(data, "expected a smaller number");
  };
  if (count == 1 && isNumber(*_data)) {
    read(*_data, *values);
  } else if (count > 1 && _data->kind == Data::Kind::List && std::ssize(_data->items) == count &&
             std::ranges::all_of(_data->items, isNumber)) {
    // An item that is refused keeps its old value, while the others are still taken.
    for (auto& item : _data->items) read(item, *values++);
  } else {
    Expected(count == 1 ? "a number" : "a list of " + std::to_string(count) + " numbers");
  }
}

void DataReader::Color(float* rgba) {
  if (!_data || _data->kind != Data::Kind::Text) return Floats(rgba, 4);
  // Parsed into a colour of its own first, so a text that can't be read leaves the field
  // untouched.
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
  // Flags are joined by " + ": names for 1 and 4 give 5. Other enums take the whole text as one
  // name. The value is written only after the last name, so an unknown one changes nothing.
  for (bool isLast = false; !isLast;) {
    auto end = values.areFlags ? text.find(" + ") : text.npos;
    isLast = end == text.npos;
    auto found = values.Find(text.substr(0, end));
    if (!found) return Expected("one of " + values.Names());
    number |= *found;
    if (!isLast) text.remove_prefix(end + 3);
  }
  value = number;
}

void DataReader::List(AnyList& list) {
  if (Given(Data::Kind::List, "a list")) ReadItems(list, false);
}
void DataReader::Dictionary(AnyList& dictionary) {
  if (Given(Data::Kind::Object, "an object")) ReadItems(dictionary, true);
}

void DataReader::ReadItems(AnyList& list, bool hasKeys) {
  // Reading the items overwrites _into, so the list's own address is kept here.
  auto* own = _into;
  // It takes the place of a template's list, whose items may be gone before anything is tied.
  if (list.Size() > 0)
    std::erase_if(_afterwards, [=](auto& later) { return std::ranges::count(later.lists, own) > 0; });
  // Emptied first so that each item starts from its defaults, not from what the template's item
  // held.
  list.Resize(0);
  list.Resize(_data->items.size());
  _lists.push_back(own);
  for (std::size_t i = 0; i < list.Size(); ++i) {
    if (hasKeys) {
      // Makes Integer, Text and Enum take the item's name instead of its content. It must be off
      // again before the item itself is read.
      _isKey = true;
      Read(_data->items[i], list.Key(i));
      _isKey = false;
    }
    Read(_data->items[i], list.Item(i));
  }
  _lists.pop_back();
}

void DataReader::Record(AnyRecord record) {
  if (!Given(Data::Kind::Object, "an object")) return;
  auto* outerRecord = std::exchange(_record, _data);
  // Nested records share _fields as a stack. If the outer one has noted 3 names and this one adds
  // 2, only the last 2 are checked against the data, and the resize at the end goes back to 3.
  auto outer = _fields.size();
  record.visitFields(*this, record.value);
  // Taken only after the visit, as adding names can move the vector's memory.
  std::span fields(_fields.begin() + static_cast<std::ptrdiff_t>(outer), _fields.end());
  for (auto& item : _data->items)
    if (std::ranges::find(fields, item.name) == fields.end()) {
      std::string names;
      for (auto& field : fields) names += (names.empty() ? "" : ", ") + std::string(field);
      Complain(item, "unknown field, expected one of " + names);
    }
  _record = outerRecord;
  _fields.resize(outer);
}

void DataReader::Field(std::string_view name, AnyField field) {
  _fields.push_back(name);
  Read(_record->Find(name), field);
}

}  // namespace Engine
