#include "toolkit/date_time.h"

#include <ctime>

#include "engine/core/bytes.h"

namespace Vadirivu {

namespace {

/// In the middle of Europe: two hours ahead of Greenwich in summer, one in winter.
struct DateTimeTest : testing::Test {
  DateTimeTest() { Travel("CET-1CEST,M3.5.0,M10.5.0/3"); }
  ~DateTimeTest() override {
    DateTime::Clock = nullptr;
    unsetenv("TZ");
    tzset();
  }
  static void Travel(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }
  static DateTime At(double seconds) {
    DateTime::Clock = [=] { return seconds; };
    return DateTime::Now();
  }
  static constexpr double summer = 1719828000,
                          winter = 1733047200;  // 1 July and 1 December 2024, 10:00 in Greenwich
};

}  // namespace

TEST_F(DateTimeTest, IsWhatTheClockShows) {
  EXPECT_EQ(At(summer) - At(summer).Date(), 12 * DateTime::Hour);
  EXPECT_EQ(At(winter) - At(winter).Date(), 11 * DateTime::Hour);
  EXPECT_EQ(At(winter + 42).Seconds(), 42);
}

struct Record {
  DateTime end;
  FIELDS(end)
};

TEST_F(DateTimeTest, IsSavedAsTheMomentThatItWas) {
  Record record{At(summer)}, read;
  // 638554248000000000 ticks, and the highest bit for a local time
  EXPECT_EQ(Engine::ToBytes(record), std::string("\x00\x50\xdb\x91\xb4\x99\xdc\x88", 8));

  DateTime::Clock = [] { return winter; };  // its own season's rules still hold
  Engine::FromBytes(Engine::ToBytes(record), read);
  EXPECT_EQ(read.end, record.end);
  auto bytes = Engine::ToBytes(record);
  Travel("EST5");
  Engine::FromBytes(bytes, read);
  EXPECT_EQ(record.end - read.end, 7 * DateTime::Hour);
}

TEST_F(DateTimeTest, NoTimeStaysNone) {
  EXPECT_EQ(DateTime().ToBinary(), 0);
  constexpr auto farFuture = std::int64_t{7} << 59;
  EXPECT_EQ(DateTime::FromBinary(farFuture), DateTime());
}

}  // namespace Vadirivu
