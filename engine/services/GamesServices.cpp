/*
 * Imitates a games account on this device: saved games are files in a cloud folder, achievements
 * and scores lie in Preferences. A request reads Status and does its work at once; only its answer
 * is put off, through Answer and Answers::Later. SignIn differs: it changes signedIn on delivery,
 * so a request made in the same frame still sees the old state. With Silent the other requests do
 * their work all the same, and just the answer stays out.
 */
#include "engine/services/GamesServices.h"

#include "engine/Engine.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/data/Preferences.h"
#include "engine/services/Web.h"

namespace {

// One file a saved game: its description in the first line, then its bytes.
std::string Folder() { return Files::Folder() + "/cloud"; }
// Escaping turns a slash in the name into %2F, so each name stays a single file in the folder.
std::string FileOf(const std::string& name) { return Folder() + "/" + Web::Escape(name) + ".snapshot"; }

std::string Text(const std::string& file, size_t& end) {
    std::string text = Files::Read(file);
    // Without a line break the whole file is the description. If the first line is "Level 3", end
    // is 7 and the saved bytes start at 8; later line breaks belong to them.
    end = std::min(text.find('\n'), text.size());
    return text;
}

Snapshot Describe(const std::string& name) {
    Snapshot snapshot{name, "", {}};
    std::string file = FileOf(name);
    if (!Files::Exists(file)) return snapshot;
    size_t end;
    snapshot.description = Text(file, end).substr(0, end);
    snapshot.saved = Files::LastWriteTimeUtc(file);
    return snapshot;
}

constexpr const char *Achievement = "Services.Achievement.", *Score = "Services.Score.";

// type_identity_t keeps the values out of deduction, so that A comes from the function alone and a
// plain std::nullopt can stand for an optional. The values are copied into the call, as it runs
// after the request has returned.
template <class... A>
void Answer(const std::function<void(A...)>& answer, std::type_identity_t<A>... values) {
    if (answer && GamesServices::standIn != StandIn::Silent) Answers::Later([=] { answer(values...); });
}

}

std::string_view NameOf(ServiceStatus status) {
    switch (status) {
        case ServiceStatus::Success: return "Success";
        case ServiceStatus::NotSignedIn: return "NotSignedIn";
        case ServiceStatus::Failed: return "Failed";
    }
    return "";
}

ServiceStatus GamesServices::Status() {
    // Fails wins over the sign-in state; Refuses ends up as NotSignedIn, through SignedIn.
    return standIn == StandIn::Fails ? ServiceStatus::Failed : SignedIn() ? ServiceStatus::Success : ServiceStatus::NotSignedIn;
}

void GamesServices::SignIn(bool mayAsk, std::function<void(ServiceStatus)> answer) {
    if (standIn == StandIn::Silent) return;
    Answers::Later([answer] {
        signedIn = standIn == StandIn::Works;
        if (answer) answer(Status());
    });
}

bool GamesServices::SignedIn() { return signedIn && standIn != StandIn::Refuses; }

std::string GamesServices::AccountId() { return SignedIn() ? "local-player" : ""; }

void GamesServices::OpenSnapshot(const std::string& name, std::function<void(ServiceStatus, std::optional<Snapshot>)> answer) {
    ServiceStatus status = Status();
    std::optional<Snapshot> snapshot;
    if (status == ServiceStatus::Success) snapshot = Describe(name);
    Answer(answer, status, snapshot);
}

void GamesServices::ReadSnapshot(const Snapshot& snapshot, std::function<void(ServiceStatus, std::string)> answer) {
    ServiceStatus status = Status();
    std::string bytes, file = FileOf(snapshot.name);
    if (status == ServiceStatus::Success && Files::Exists(file)) {
        size_t end;
        bytes = Text(file, end);
        bytes.erase(0, end + 1);
    }
    Answer(answer, status, bytes);
}

void GamesServices::CommitSnapshot(const Snapshot& snapshot, std::string bytes, std::function<void(ServiceStatus)> answer) {
    ServiceStatus status = Status();
    if (status == ServiceStatus::Success) {
        std::string head = snapshot.description;
        // A line break in the description would end the first line early and push the rest into
        // the saved bytes.
        std::replace(head.begin(), head.end(), '\n', ' ');
        std::string file = FileOf(snapshot.name);
        try {
            Files::CreateFolder(Folder());
            // Written beside the old copy and put in its place when complete, so a failed write
            // leaves the old one as it was. A leftover .new file doesn't match the pattern of
            // ListSnapshots.
            Files::Write(file + ".new", head + "\n" + bytes);
            Files::Replace(file + ".new", file);
        } catch (const FileError& error) {
            Log::Error(std::string("the cloud copy wasn't written: ") + error.what());
            status = ServiceStatus::Failed;
        }
    }
    Answer(answer, status);
}

void GamesServices::ListSnapshots(std::function<void(ServiceStatus, std::vector<Snapshot>)> answer) {
    ServiceStatus status = Status();
    std::vector<Snapshot> found;
    if (status == ServiceStatus::Success) {
        Files::CreateFolder(Folder());
        for (const std::string& file : Files::List(Folder(), "*.snapshot")) {
            // Goes back to the plain name, since Describe escapes it again: Level%201.snapshot
            // becomes "Level 1".
            found.push_back(Describe(Web::Unescape(file.substr(0, file.size() - std::string_view(".snapshot").size()))));
        }
    }
    Answer(answer, status, found);
}

void GamesServices::DeleteSnapshot(const Snapshot& snapshot) {
    if (Status() == ServiceStatus::Success) Files::Delete(FileOf(snapshot.name));
}

void GamesServices::Unlock(const std::string& achievement, std::function<void(bool)> answer) {
    SetStepsAtLeast(achievement, 1, std::move(answer));
}

void GamesServices::SetStepsAtLeast(const std::string& achievement, int steps, std::function<void(bool)> answer) {
    bool accepted = Status() == ServiceStatus::Success;
    std::string key = Achievement + achievement;
    // Steps never go down: after 5, an Unlock asks for 1, is accepted and changes nothing.
    if (accepted && steps > Preferences::GetInt(key)) {
        Preferences::SetInt(key, steps);
        Log::Message("achievement " + achievement + ": " + std::to_string(steps));
    }
    Answer(answer, accepted);
}

void GamesServices::SubmitScore(const std::string& board, int64_t score, std::function<void(bool)> answer) {
    bool accepted = Status() == ServiceStatus::Success;
    std::string key = Score + board;
    // The -1 stands in for a board without a score, so a first score of 0 is kept. One that
    // doesn't beat the best is accepted but not stored.
    if (accepted && score > std::atoll(Preferences::GetString(key, "-1").c_str())) {
        Preferences::SetString(key, std::to_string(score));
        Log::Message("score on " + board + ": " + std::to_string(score));
    }
    Answer(answer, accepted);
}

void GamesServices::LoadRank(const std::string&, std::function<void(std::optional<int64_t>)> answer) {
    Answer(answer, std::nullopt);   // nobody else plays here
}

void GamesServices::ShowAchievements() { Log::Message("achievements are shown by the games service"); }
void GamesServices::ShowLeaderboards() { Log::Message("leaderboards are shown by the games service"); }

static const EngineHook clear(Engine::Moment::ClearState, [] {
    GamesServices::standIn = StandIn::Works;
    GamesServices::SignOut();
});
