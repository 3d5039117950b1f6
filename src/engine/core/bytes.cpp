/*
 * Turns a record into bytes and back with one walk over its fields. The shared base breaks each
 * kind of field into integers; `Writer` appends them, while `Reader` replaces them with what it
 * takes off the front of its bytes. Both have to walk the same fields in the same order, as the
 * bytes don't tell which field they belong to.
 */
#include "engine/core/bytes.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <iterator>
#include <stdexcept>

namespace Engine {

namespace {

/// Writes or reads: the walk is the same, only `Integer` differs.
class ByteVisitor : public FieldVisitor {
 protected:
  void Bool(bool& value) override {
    std::int64_t number = value;
    Integer(number, 1, false);
    value = number != 0;
  }
  void Floats(float* values, int count) override {
    for (; count > 0; --count, ++values) {
      std::int64_t bits = std::bit_cast<std::uint32_t>(*values);
      // Saves the bit pattern, so a float comes back exactly.
      Integer(bits, 4, false);
      *values = std::bit_cast<float>(static_cast<std::uint32_t>(bits));
      // The comparison is turned round so that it also catches what isn't a number, for which
      // every comparison is false.
      if (!(std::abs(*values) < 1e15f)) Distrust(*values);
    }
  }
  void Enum(int& value, const EnumValues&) override {
    std::int64_t number = value;
    Integer(number, 4, true);
    value = static_cast<int>(number);
  }
  void List(AnyList& list) override {
    std::int64_t size = list.Size();
    Integer(size, 4, true);
    // The size has to be settled before the items are visited. When writing it comes back
    // unchanged, so the list keeps its items.
    list.Resize(Checked(size));
    for (std::size_t i = 0; i < list.Size(); ++i) Field({}, list.Item(i));
  }
  void Text(std::string& text) override {
    auto size = static_cast<std::int64_t>(text.size());
    Integer(size, 4, true);
    text.resize(Checked(size));
    for (char& letter : text) {
      std::int64_t byte = static_cast<unsigned char>(letter);
      Integer(byte, 1, false);
      letter = static_cast<char>(byte);
    }
  }
  // Only the number is saved; the name is left as it is.
  void NamedNumber(std::int32_t& number, std::string&) override { Field({}, number); }
  void Dictionary(AnyList&) override { Refuse(); }
  void Link(void*, void (*)(DataReader&, void*)) override { Refuse(); }

 private:
  /// No place or time is that large, and what isn't a number spreads to all that it touches.
  virtual void Distrust(float&) {}
  virtual std::size_t Checked(std::int64_t listSize) { return static_cast<std::size_t>(listSize); }
  [[noreturn]] static void Refuse() {
    throw std::logic_error("a saved record holds numbers, texts, records and lists only");
  }
};

class Writer final : public ByteVisitor {
 public:
  std::string bytes;

 private:
  void Integer(std::int64_t& value, int size, bool) override {
    // Lowest byte first: 0x0102 in two bytes becomes 02 01.
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * i);
  }
};

class Reader final : public ByteVisitor {
 public:
  explicit Reader(std::string_view bytes) : _bytes(bytes) {}
  bool isDamaged = false;

 private:
  void Integer(std::int64_t& value, int size, bool isSigned) override {
    // Stays 0 when too few bytes are left; that alone doesn't count as damage.
    value = 0;
    if (_bytes.size() < static_cast<std::size_t>(size)) return;
    std::uint64_t bits = 0;
    for (int i = 0; i < size; ++i) bits |= std::uint64_t{static_cast<std::uint8_t>(_bytes[i])} << 8 * i;
    // Shifting up and back down spreads the sign: the single byte 0xFF becomes -1 if signed, 255
    // if not.
    int unused = 64 - 8 * size;
    value = isSigned ? static_cast<std::int64_t>(bits << unused) >> unused : static_cast<std::int64_t>(bits);
    _bytes.remove_prefix(size);
  }
  void Distrust(float& value) override { value = 0, isDamaged = true; }
  /// A damaged length must not fill the memory. What follows it can't be trusted either.
  std::size_t Checked(std::int64_t listSize) override {
    // Dropping the rest makes all later fields read as zero.
    if (listSize < 0 || listSize > std::ssize(_bytes)) _bytes = {}, listSize = 0, isDamaged = true;
    return static_cast<std::size_t>(listSize);
  }

  std::string_view _bytes;
};

}  // namespace

std::string ToBytes(AnyField record) {
  Writer writer;
  record.visit(writer, record.value);
  // A member isn't moved out by a plain return, so this avoids a copy.
  return std::move(writer.bytes);
}

bool FromBytes(std::string_view bytes, AnyField record) {
  Reader reader(bytes);
  // Writes straight into the record, which is therefore changed even when the result is false.
  record.visit(reader, record.value);
  return !reader.isDamaged;
}

}  // namespace Engine
