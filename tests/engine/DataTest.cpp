/*
 * Exercises the data layer: files and saved preferences, dates, counting of text, compression and
 * binary encodings, JSON and ids. Where the disk is touched, a Play comes first and paths are
 * relative to Files::Folder(). Preferences live in memory and in preferences.json, so their tests
 * set, Flush and then Forget, which makes the next read come from the file. The conversions run
 * both ways where they can, followed by damaged input that has to be refused.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "engine/data/DateTime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "engine/data/Guid.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "tests/support/Play.h"

TEST(Files, KeepTheOldFileWhenANewOneFails) {
    Play play;
    Files::CreateFolder("a/b");
    Files::Write("a/b/zażółć.txt", "old");
    // Write creates no folders on its way, so the missing one makes it throw.
    EXPECT_THROW(Files::Write("a/missing/file", "x"), FileError);
    Files::Write("new", "new");
    // Move and CopyNew refuse a target that exists, and the read below shows that neither touched
    // it. Replace overwrites it and uses up its source: "new" is gone, and deleting it again gives
    // false.
    EXPECT_THROW(Files::Move("new", "a/b/zażółć.txt"), FileError);
    EXPECT_THROW(Files::CopyNew("new", "a/b/zażółć.txt"), FileError);
    EXPECT_EQ(Files::Read("a/b/zażółć.txt"), "old");
    Files::Replace("new", "a/b/zażółć.txt");
    EXPECT_EQ(Files::Read("a/b/zażółć.txt"), "new");
    EXPECT_FALSE(Files::Exists("new"));
    EXPECT_FALSE(Files::Delete("new"));
    Files::Write("a/b/other.json", "");
    // List gives bare names without the folder.
    EXPECT_EQ(Files::List("a/b", "*.txt"), std::vector<std::string>{"zażółć.txt"});
    EXPECT_LT(DateTime::FromUnix(std::time(nullptr)) - Files::LastWriteTimeUtc("a/b/other.json"), TimeSpan::FromMinutes(1));
}

// Whoever opened it would wait for ever.
TEST(Files, APipeIsNone) {
    Play play;
    // A FIFO takes the very name of the preferences file. Reading has to fall back to the default
    // 3, and Flush has to store the 4 under that name all the same.
    ASSERT_EQ(mkfifo((Files::Folder() + "/preferences.json").c_str(), 0600), 0);
    EXPECT_TRUE(Files::List("").empty());
    Preferences::Forget();
    EXPECT_EQ(Preferences::GetInt("volume", 3), 3);
    Preferences::SetInt("volume", 4);
    Preferences::Flush();
    Preferences::Forget();
    EXPECT_EQ(Preferences::GetInt("volume", 3), 4) << "and one takes its place";
}

TEST(Files, BelongToOneCopyOfTheProgram) {
    Play play;
    const int closing = open((Files::Folder() + "/lock").c_str(), O_RDWR | O_CREAT, 0644);   // the copy before, which still saves
    // A flock belongs to the open file and not to the process, so this descriptor can stand in for
    // another copy of the program.
    ASSERT_EQ(flock(closing, LOCK_EX), 0);
    // Closing the descriptor drops the lock after 200 ms. ClaimFolder is called meanwhile, so it
    // must wait for the lock instead of giving up at once.
    std::thread end([closing] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        close(closing);
    });
    EXPECT_TRUE(Files::ClaimFolder());
    end.join();
    // The first claim is still held, and it counts against the same process too.
    EXPECT_FALSE(Files::ClaimFolder());
}

TEST(Preferences, SurviveARestartAndKeepABrokenFileAside) {
    Play play;
    EXPECT_EQ(Preferences::GetInt("Level", 3), 3);
    // A stored 0 must not be taken for a missing value, which would read as the default 3.
    Preferences::SetInt("Level", 0);
    Preferences::SetFloat("Music", 1);
    // This is 2^31, one more than a 32-bit int holds, so a whole float must not pass through int
    // on its way.
    Preferences::SetFloat("Far", 2147483648.0f);
    Preferences::SetString("Name", "Ł\"x\"\n");
    Preferences::Flush();
    // Not flushed, so Forget drops it and Level reads 0 below, not 9.
    Preferences::SetInt("Level", 9);
    Preferences::Forget();
    EXPECT_TRUE(Preferences::Has("Level"));
    EXPECT_EQ(Preferences::GetInt("Level", 3), 0);
    EXPECT_EQ(Preferences::GetFloat("Music"), 1);
    EXPECT_EQ(Preferences::GetFloat("Far"), 2147483648.0f);
    EXPECT_EQ(Preferences::GetString("Name"), "Ł\"x\"\n");

    // JSON that breaks off after the colon. Reading gives defaults, and the damaged text is kept
    // unchanged under a name of its own when new values are saved.
    Files::Write("preferences.json", "{\"Level\": ");
    Preferences::Forget();
    EXPECT_EQ(Preferences::GetInt("Level", 3), 3);
    Preferences::SetInt("Level", 1);
    Preferences::Flush();
    auto kept = Files::List("", "preferences.json.corrupt-*");
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(Files::Read(kept[0]), "{\"Level\": ");
    play.log.clear();
}

TEST(DateTime, ReadsWhatItWritesAndWhatPeopleWrite) {
    // Iso keeps the fraction with seven digits, while Text and Format drop it. That is why the
    // parsed Text equals WholeSeconds() and not the moment itself.
    DateTime moment = DateTime(2026, 3, 7, 14, 5, 9) + TimeSpan::FromSeconds(0.75);
    EXPECT_EQ(moment.Text(), "03/07/2026 14:05:09");
    EXPECT_EQ(moment.Iso(), "2026-03-07T14:05:09.7500000Z");
    EXPECT_EQ(moment.Format("yyyyMMdd-HHmmss"), "20260307-140509");
    EXPECT_EQ(DateTime::Parse(moment.Text()), moment.WholeSeconds());
    // Three spellings of one moment: 15:05 at +01:00 is 14:05 UTC, and so is 2:05 PM.
    for (const char* text : {"2026-03-07T14:05:09.75Z", "2026-03-07T15:05:09.7500000+01:00", " 3/7/2026 2:05:09.75 PM "}) {
        EXPECT_EQ(DateTime::Parse(text), moment) << text;
    }
    EXPECT_EQ(DateTime::Parse("12/31/2026"), DateTime(2026, 12, 31));
    // The month comes first, so 13/01 is no date. Impossible days and hours give an empty result
    // and don't roll over into the next day.
    for (const char* text : {"", "soon", "13/01/2026", "02/30/2026 00:00:00", "01/01/2026 24:00:00", "01/01/2026 x"}) {
        EXPECT_FALSE(DateTime::Parse(text)) << text;
    }
    // 951782400 / 86400 = 11016 days; 2000 begins at day 10957, and 59 days later it is February
    // 29.
    EXPECT_EQ(DateTime::FromUnix(951782400), DateTime(2000, 2, 29));
}

TEST(Text, CountsWhatOldSavesAndPeopleCount) {
    const std::string family = "👨‍👩‍👧", flags = "🇵🇱🇫🇷", accent = "e\u0301";
    // The two letters take one unit each. The family is three faces of two units and two joiners
    // of one: 3 * 2 + 2 = 8.
    EXPECT_EQ(Utf16Length("aż" + family), 2u + 8u);
    EXPECT_EQ(ToUtf16("ż👨"), u"ż👨");
    // Bytes that form no UTF-8 count as one unit each.
    EXPECT_EQ(Utf16Length("a\xff\xc5"), 3u);
    // One family, two flags, one accented letter and the x make 5, however many code points each
    // is built from.
    EXPECT_EQ(CountCharacters(family + flags + accent + "x"), 5u);
    EXPECT_EQ(FirstCharacters(accent + accent + "x", 2), accent + accent);
    EXPECT_EQ(Trim("\u00a0\t ab c \u3000"), "ab c");
    EXPECT_TRUE(IsBlank(" \n\u2003"));
    EXPECT_EQ(WithoutControls("a\tb\u0085ż"), "abż");
}

TEST(Encoding, UnpacksWhatItPackedAndRefusesDamage) {
    std::string data;
    // The arithmetic is unsigned: from i = 65536 on the product wraps, which is well defined and
    // gives the same bytes in each run.
    for (uint32_t i = 0; i < 100000; ++i) data += static_cast<char>(i * i >> 5);
    std::string packed = Gzip(data);
    EXPECT_EQ(Gunzip(packed), data);
    EXPECT_THROW(Gunzip(packed.substr(0, packed.size() / 2)), std::runtime_error);
    // The second argument limits the unpacked size; 100000 bytes don't fit into 1000.
    EXPECT_THROW(Gunzip(packed, 1000), std::runtime_error);
    EXPECT_THROW(Gunzip("plain"), std::runtime_error);

    // The lengths 1, 2 and 3 cover both paddings. The bytes fb ff split into 62, 63 and 60, which
    // gives the two special signs + and / and then 8.
    for (auto [plain, text] : {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xfb\xff", "+/8="}}) {
        EXPECT_EQ(ToBase64(plain), text);
        EXPECT_EQ(FromBase64(text), plain);
    }
    for (const char* bad : {"Zg=", "Z===", "Zg==Zg==", "Z*g="}) EXPECT_THROW(FromBase64(bad), std::runtime_error) << bad;

    BinaryWriter writer;
    writer.Int(-2);
    writer.Float(1.5f);
    std::string bytes = writer.Take();
    // The lowest byte comes first: 1.5f is 3fc00000. The length 8 is needed because the literal
    // contains zero bytes.
    EXPECT_EQ(bytes, std::string("\xfe\xff\xff\xff\0\0\xc0\x3f", 8));
    BinaryReader reader(bytes);
    EXPECT_EQ(reader.Int(), -2);
    EXPECT_EQ(reader.Float(), 1.5f);
    EXPECT_THROW(reader.Byte(), std::runtime_error);
}

TEST(Json, ReadsEveryNumberAsItStands) {
    struct Case {
        const char* text;
        double value;
    };
    // Beyond the range of a double a number becomes infinite, below it 0. 9223372036854775808 is
    // 2^63, one more than a signed 64-bit integer holds.
    for (const Case& one : {Case{"0", 0}, {"-12", -12}, {"0.1", 0.1}, {"1E-05", 1e-5}, {"0e54", 0}, {"2e308", Infinity}, {"-22038e306", -Infinity}, {"3e-400", 0},
                            {"9223372036854775808", 9223372036854775808.0}, {"123456789012345678", 123456789012345678.0}}) {
        // The 7 behind the number shows that reading stopped exactly at its end.
        JsonText text = JsonText::Parse(std::string("[") + one.text + ", 7]", "numbers");
        EXPECT_EQ(text.Top().At(0).AsDouble(), one.value) << one.text;
        EXPECT_EQ(text.Top().At(1).AsInt(), 7) << one.text;
    }
}

TEST(Json, ComparesTreesWithoutOneKey) {
    auto same = [](const char* a, const char* b) {
        JsonText one = JsonText::Parse(a, "a"), other = JsonText::Parse(b, "b");
        return SameTree(one.Top(), other.Top(), "Kroki");
    };
    EXPECT_TRUE(same(R"({"Kroki": 1, "a": [1, {"x": null}], "b": 1.0})", R"({"b": 1, "a": [1, {"x": null}], "Kroki": 2})"));
    EXPECT_FALSE(same(R"({"a": [1, 2]})", R"({"a": [2, 1]})"));
    // The key is left out at the top of the tree only; further down it counts.
    EXPECT_FALSE(same(R"({"a": {"Kroki": 1}})", R"({"a": {"Kroki": 2}})"));
    EXPECT_FALSE(same(R"({"a": 1})", R"({"a": 1, "b": 1})"));
    EXPECT_FALSE(same(R"({"a": 1, "b": 1})", R"({"a": 1})"));
    // A missing key is not the same as one that holds null.
    EXPECT_FALSE(same(R"({"a": null})", R"({"b": null})"));
}

TEST(Guid, NeverComesTwice) {
    Play play;
    std::string first = Guid::New();
    EXPECT_EQ(first.size(), 32u);
    EXPECT_EQ(first.find_first_not_of("0123456789abcdef"), std::string::npos);
    EXPECT_NE(first, Guid::New());
}
