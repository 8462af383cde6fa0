#include "game/ui/title/SaveSlotMenuController.h"

#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/save/PlayerData.h"
#include "game/ui/title/GooglePlaySaveSlotReader.h"

using CloudCopy = GooglePlaySaveSlotReader::CloudCopy;

Task<bool> SaveSlotMenuController::Say(std::string title, std::string message, int slotIndex) {
    co_await Dialogs::MessageAsync(Language::Text(title), Format(Language::Text(message), {slotIndex + 1}), Language::Text("OK"));
    co_return true;
}

bool SaveSlotMenuController::HasCloudValue(int slotIndex) const {
    CloudCopy copy = cloud.State(slotIndex);
    return copy == CloudCopy::Readable || copy == CloudCopy::Unreadable;
}

static void AskToSignIn() {
    if (MyGooglePlayServices::instance) MyGooglePlayServices::instance->AuthAllways();
}

// --- Taking a slot

Task<> SaveSlotMenuController::SelectSlotAsync(int slotIndex) {
    if (_selectionInProgress) co_return;
    struct Busy {
        bool& flag;
        explicit Busy(bool& flag) : flag(flag) { flag = true; }
        ~Busy() { flag = false; }
    } busy(_selectionInProgress);
    SaveSlotInfo local = SaveSlotService::InspectSlot(slotIndex);
    if (local.Exists || HasCloudValue(slotIndex)) co_await ContinueAsync(local);
    else co_await StartNewGameAsync(local);
}

Task<> SaveSlotMenuController::ContinueAsync(SaveSlotInfo local) {
    if (local.IsValid) {
        co_await StartGame(local.SlotIndex);
    } else if (Shared<PlayerData> copy = cloud.GetCloudData(local.SlotIndex)) {
        co_await ContinueCloudOnlySaveAsync(local, copy);
    } else if (cloud.State(local.SlotIndex) == CloudCopy::Unreadable) {
        co_await Say("CLOUD SAVE DAMAGED", "CLOUD SAVE DAMAGED MESSAGE");
    } else {
        co_await Say("SAVE UNAVAILABLE", "SAVE UNREADABLE MESSAGE");
    }
}

Task<> SaveSlotMenuController::ContinueCloudOnlySaveAsync(SaveSlotInfo local, Shared<PlayerData> copy) {
    if (local.Exists) {
        co_await Say("LOCAL SAVE PROTECTED", "LOCAL SAVE PROTECTED MESSAGE");
        co_return;
    }
    Text error;
    if (SaveSlotService::TryCreateLocalSlotFromCloud(local.SlotIndex, copy, error)) {
        co_await StartGame(local.SlotIndex);
        co_return;
    }
    if (error && !error->empty()) Log::Warning(*error);
    co_await Say("CLOUD SAVE NOT STARTED", "CLOUD SAVE NOT STARTED MESSAGE");
}

Task<> SaveSlotMenuController::StartNewGameAsync(SaveSlotInfo local) {
    int slot = local.SlotIndex;
    if (SaveSlotService::IsCloudDeletionPending(slot)) {
        if (!co_await TryDeleteCloudSnapshotAsync(slot)) {
            AskToSignIn();
            co_await Say("CLOUD DELETE PENDING", "CLOUD DELETE PENDING MESSAGE");
            co_return;
        }
        cloud.ForgetSlot(slot);
        SaveSlotService::ClearCloudDeletionPending(slot);
    }
    if (cloud.IsReadPending(slot)) {
        co_await Say("CHECKING CLOUD", "CHECKING CLOUD MESSAGE");
        co_return;
    }
    // Perhaps there is a copy that nobody has seen: then the first upload looks before it writes.
    if (cloud.State(slot) == CloudCopy::Unknown) SaveSlotService::MarkCloudUnseen(slot);
    co_await StartGame(slot);
}

Task<> SaveSlotMenuController::StartGame(int slotIndex) {
    std::string scene = GameLaunchFlow::ResolveGameplayScene(_gameplayBootstrapScene);
    if (!Scenes::CanLoad(scene)) {
        co_await Dialogs::MessageAsync("SCENE NOT AVAILABLE", "Add the scene '" + scene + "' to the scene list before starting the game.");
    } else if (SaveSlotService::TrySelectSlot(slotIndex)) {
        GameLaunchFlow::StartSelectedSlot(scene);
    }
}

// --- Deleting one

Task<> SaveSlotMenuController::DeleteSlotAsync(int slotIndex) {
    SaveSlotInfo local = SaveSlotService::InspectSlot(slotIndex);
    bool copy = HasCloudValue(slotIndex);
    if (!local.Exists && !copy && !SaveSlotService::IsCloudDeletionPending(slotIndex)) co_return;
    std::string text = Format(Language::Text("Save slot local delete warning"), {slotIndex + 1});
    if (cloud.IsAuthenticated) text += "\n\n" + Language::Text("Save slot cloud delete warning");
    DialogResult answer = co_await Dialogs::Create("delete_save_slot")
                              .Title(Language::Text("DELETE SAVE"))
                              .Text(text)
                              .Button("cancel", Language::Text("CANCEL"), {}, DialogButtonStyle::Cancel)
                              .Button("delete", Language::Text("DELETE"), {}, DialogButtonStyle::Danger)
                              .DefaultButton("cancel")
                              .CancelButton("cancel")
                              .ShowAsync();
    if (!answer.Is("delete")) co_return;
    Text error;
    if (!SaveSlotService::TryDeleteLocalSlot(slotIndex, error)) {
        if (error && !error->empty()) Log::Warning(*error);
        co_await Say("SAVE NOT DELETED", "LOCAL SAVE DELETE FAILED");
        _refreshView();
        co_return;
    }
    // Where nobody is signed in there is no copy that anybody knows of.
    if (cloud.IsAuthenticated || copy) {
        SaveSlotService::MarkCloudDeletionPending(slotIndex);   // it goes on after a restart
        _refreshView();
        if (co_await TryDeleteCloudSnapshotAsync(slotIndex)) {
            cloud.ForgetSlot(slotIndex);
            SaveSlotService::ClearCloudDeletionPending(slotIndex);
        } else {
            co_await Say("CLOUD DELETE PENDING", "CLOUD DELETE LATER MESSAGE");
        }
    }
    _refreshView();
}

Task<> SaveSlotMenuController::RetryPendingCloudDeletionsAsync() {
    if (!cloud.IsAuthenticated) co_return;
    for (int slot = 0; slot < SaveSlotService::SlotCount; ++slot) {
        if (!SaveSlotService::IsCloudDeletionPending(slot) || !co_await TryDeleteCloudSnapshotAsync(slot)) continue;
        cloud.ForgetSlot(slot);
        SaveSlotService::ClearCloudDeletionPending(slot);
    }
    _refreshView();
}

Task<bool> SaveSlotMenuController::TryDeleteCloudSnapshotAsync(int slotIndex) {
    if (!MyGooglePlayServices::instance || !cloud.IsAuthenticated) co_return false;
    enum class Answer { None, Deleted, Failed };
    auto answer = std::make_shared<Answer>(Answer::None);
    std::string slot = "Google Play slot " + std::to_string(slotIndex + 1);
    MyGooglePlayServices::instance->DeleteSnapshot(
        SaveSlotService::GetGooglePlaySnapshotName(slotIndex), [answer] { *answer = Answer::Deleted; },
        [answer, slot](const std::string& error) {
            Log::Warning(slot + " delete: " + error);
            *answer = Answer::Failed;
        });
    double deadline = Time::RealNow() + GooglePlaySaveSlotReader::ReadTimeoutSeconds;
    while (*answer == Answer::None && Time::RealNow() < deadline) co_await NextFrame();
    if (*answer == Answer::None) Log::Warning(slot + " delete timed out.");
    co_return *answer == Answer::Deleted;
}
