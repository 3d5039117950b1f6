#pragma once

#include <any>
#include <functional>
#include <set>
#include <stdexcept>

#include "engine/core/fields.h"

namespace Engine {

class Component;
class SceneObject;

/// A value of a data file, with its place for messages and the members of an object in the order of the file.
/// It stays until the program ends.
struct Data {
  enum class Kind { Null, Bool, Integer, Number, Text, List, Object };

  Kind kind = Kind::Null;
  bool boolean = false;
  std::int64_t integer = 0;
  double number = 0;  // also of an integer
  std::string text;
  std::vector<Data> items;

  std::string name;  // of a member of an object; the root has the name of its file
  int line = 0;
  const Data* parent = nullptr;
  mutable std::any made;           // of it, for all who read it
  mutable bool lacksFile = false;  // a file that it names is damaged, or names such a one itself

  const Data* Find(std::string_view member) const;
  std::string Place() const;  // "pin.json:12: children[0].position"
};

/// Lists all mistakes, one per line: file, line, place in the data, and what was expected there.
class DataError : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// JSON with comments, from a file below the assets folder or from a text.
const Data& LoadData(const std::string& file);
const Data& ParseData(std::string_view text, std::string name);
/// The part before the first mistake, which is returned instead of thrown.
const Data& ParseData(std::string_view text, std::string name, std::string& mistake);
void SetAssetsFolder(std::string folder);
/// The names of the files in a folder of them: "levels/boat.json".
std::vector<std::string> AssetsIn(const std::string& folder);
/// The bytes of a picture, a font or a sound below the assets folder. Throws a `DataError` when there is no
/// such file, or a picture breaks off in its middle.
std::string ReadAsset(const std::string& file);
/// Logs what is wrong with a file, but only once, however often it is used.
void TellDamage(const std::string& damage, const std::string& place = "");

/// Fills fields from data; what the data leaves out keeps its value. Mistakes do not stop it: it collects
/// them all.
class DataReader final : public FieldVisitor {
 public:
  void Read(const Data& data, AnyField into) { Read(&data, into); }
  /// Runs what had to wait until all is read, then throws a `DataError` if there was a mistake.
  void Finish();
  /// Players go on with what could be read: then mistakes are only logged, each once.
  static inline bool isForgiving = false;

  SceneObject* object = nullptr;  // whose components are read; none inside an `Asset`, which many share
  std::size_t inherited = 0;      // how many of them come from a template
  /// Whose fields are read, and out of what.
  struct Component {
    const Engine::Component* component = nullptr;
    const Data* data = nullptr;
  };
  Component current;
  std::vector<Component> described;  // all so far

  std::vector<const Data*> around;  // objects that hold the current one

  // For links: the current data, or nothing when the file leaves the field out.
  const Data* Given() const { return _data; }
  const Data* Given(Data::Kind kind, std::string_view expected);
  /// Braces describe a thing in place, a text names the file that does.
  const Data* Described();
  const Data* RecordData() const { return _record; }  // around the current field
  std::string_view FieldName() const { return _fields.empty() ? std::string_view() : _fields.back(); }
  /// References that data has named, tied by now or afterwards.
  std::set<void*>* Tied() { return &_tied; }
  void ReadShared(const Data& data, AnyField into);
  void Afterwards(std::function<void()> run) {
    _afterwards.push_back({_lists, current.component, std::move(run)});
  }
  /// For a component that must stay invisible to others.
  void Drop(const Engine::Component& component);

  void Expected(std::string_view what);
  void Complain(const Data& data, const std::string& mistake);
  void Complain(const std::string& mistake);

 private:
  struct Later {
    std::vector<void*> lists;  // that hold what it fills
    const Engine::Component* component;
    std::function<void()> run;
  };

  void Read(const Data* data, AnyField into);
  void ReadItems(AnyList& list, bool hasKeys);
  void DoWithout(const Data& place, const std::string& damage);
  void Lack(const Data& place);

  void Bool(bool& value) override;
  void Integer(std::int64_t& value, int bytes, bool isSigned) override;
  void Floats(float* values, int count) override;
  void Color(float* rgba) override;
  void Text(std::string& value) override;
  void Enum(int& value, const EnumValues& values) override;
  void List(AnyList& list) override;
  void Dictionary(AnyList& dictionary) override;
  void Record(AnyRecord record) override;
  void Field(std::string_view name, AnyField field) override;
  void Link(void* link, void (*read)(DataReader&, void*)) override;

  const Data* _data = nullptr;
  bool _isKey = false;                    // the name of the data is read, not its value
  const Data* _record = nullptr;          // around the field
  std::vector<std::string_view> _fields;  // of all records around, up to this one
  void* _into = nullptr;                  // the value that is read
  std::vector<void*> _lists;              // around it
  std::vector<Later> _afterwards;
  std::set<void*> _tied;
  std::string _mistakes;
  bool _lacksFile = false;
};

/// Fills fields from a file. Players go on with what could be read of it.
void ReadData(const std::string& file, AnyField into);

/// Settings and the like. All who read the same place of the same file share them, so never change them. Left
/// out of the data, they have their defaults. Described in place over those of a template, they need only say
/// what differs.
template <class T>
class Asset {
 public:
  const T& operator*() const { return _value ? *_value : Defaults(); }
  const T* operator->() const { return &**this; }

  friend void Visit(FieldVisitor& visitor, Asset& asset) {
    visitor.Link(&asset, [](DataReader& reader, void* link) { static_cast<Asset*>(link)->Read(reader); });
  }

 private:
  void Read(DataReader& reader) {
    auto* data = reader.Described();
    if (!data) return;
    if (!data->made.has_value()) {
      bool isInPlace = data == reader.Given();
      reader.ReadShared(*data, data->made.emplace<T>(isInPlace ? **this : T()));
    }
    _value = std::any_cast<T>(&data->made);
    if (!_value) reader.Complain(*reader.Given(), "elsewhere this is read as something else");
  }
  static const T& Defaults() {
    static const T& defaults = *new T;
    return defaults;
  }

  const T* _value = nullptr;
};

}  // namespace Engine
