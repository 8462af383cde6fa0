/*
 * Decides what happens when a save slot is taken or deleted, weighing the local save against a
 * possible cloud copy. SelectSlotAsync leads to ContinueAsync or StartNewGameAsync, and both enter
 * gameplay through StartGame. DeleteSlotAsync removes the local save first and marks the cloud
 * copy as pending; the mark stays until a deletion succeeds, so RetryPendingCloudDeletionsAsync or
 * the next new game in that slot can finish it. What is known of the cloud and the sign-in comes
 * through the constructor's callbacks.
 */
#include "game/ui/title/SaveSlotMenuController.h"

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/records/PlayerData.h"
#include "game/ui/settings/SettingsDialogPresentation.h"
#include "game/ui/title/GooglePlaySaveSlotReader.h"

SaveSlotMenuController::SaveSlotMenuController(std::string gameplayBootstrapScene, std::function<Shared<PlayerData>(int)> getCloudData,
                                               std::function<bool(int)> hasCloudValue, std::function<std::string(int)> getCloudReadError,
                                               std::function<bool(int)> isCloudReadCompleted, std::function<bool()> isGoogleAuthenticated,
                                               std::function<void()> requestGoogleAuthentication, std::function<void(int)> forgetCloudData,
                                               std::function<void()> refreshView)
    : _gameplayBootstrapScene(std::move(gameplayBootstrapScene)),
      _getCloudData(std::move(getCloudData)),
      _hasCloudValue(std::move(hasCloudValue)),
      _getCloudReadError(std::move(getCloudReadError)),
      _isCloudReadCompleted(std::move(isCloudReadCompleted)),
      _isGoogleAuthenticated(std::move(isGoogleAuthenticated)),
      _requestGoogleAuthentication(std::move(requestGoogleAuthentication)),
      _forgetCloudData(std::move(forgetCloudData)),
      _refreshView(std::move(refreshView)) {}

void SaveSlotMenuController::RequestGoogleAuthentication() const {
    // The callback may be left empty; calling an empty std::function would throw.
    if (_requestGoogleAuthentication) _requestGoogleAuthentication();
}

void SaveSlotMenuController::RefreshView() const {
    if (_refreshView) _refreshView();
}

// Only phones have a store's service whose copies a player may have without being signed in here.
static bool HasGamesService() { return Engine::IsPhone(); }

static Task<DialogResult> Say(std::string title, std::string message, int slotIndex = 0) {
    // Title and message are language keys. Slots count from 0 in the code and from 1 on screen, so
    // index 2 is shown as 3.
    return Dialogs::MessageAsync(Language::Text(title), Format(Language::Text(message), {slotIndex + 1}), Language::Text("OK"));
}

static void Warn(const Text& error) {
    if (error && !IsBlank(*error)) Log::Warning(*error);
}

// --- Taking a slot

Task<> SaveSlotMenuController::SelectSlotAsync(int slotIndex) {
    // A second choice is dropped while the first still waits for a dialog or the cloud; otherwise
    // two runs could start or change slots at once.
    if (_selectionInProgress) co_return;
    // The destructor clears the flag on every way out, an exception included. It refers to a
    // member, so the controller must outlive the coroutine.
    struct Busy {
        bool& flag;
        explicit Busy(bool& flag) : flag(flag) { flag = true; }
        ~Busy() { flag = false; }
    } busy(_selectionInProgress);
    SaveSlotInfo local = SaveSlotService::InspectSlot(slotIndex);
    Shared<PlayerData> copy = GetCloudData(slotIndex);
    bool cloudValuePresent = HasCloudValue(slotIndex, copy);
    // Where a slot may have a copy in the cloud only, an empty one starts a new game only if the
    // player is signed in or the platform has no games service. Otherwise ContinueAsync explains
    // what is still missing.
    bool mayStart = !CanTryCloudOnlySlot(slotIndex) || IsGoogleAuthenticated() || !HasGamesService();
    if (local.Exists || cloudValuePresent || !mayStart) co_await ContinueAsync(local, copy, cloudValuePresent);
    else co_await StartNewGameAsync(local, cloudValuePresent);
}

Task<> SaveSlotMenuController::ContinueAsync(SaveSlotInfo local, Shared<PlayerData> copy, bool cloudValuePresent) {
    // The order of the cases matters: a valid local save starts at once, whatever the cloud says,
    // and the messages about checking and sign-in come only when neither a local save nor a copy
    // settles it.
    if (local.IsValid) {
        StartGame(local.SlotIndex);
    } else if (cloudValuePresent && !copy) {
        // A value without data means that something is stored in the cloud but could not be read,
        // which is not the same as an empty slot.
        Warn(CloudReadError(local.SlotIndex));
        co_await Say("CLOUD SAVE DAMAGED", "CLOUD SAVE DAMAGED MESSAGE");
    } else if (copy) {
        co_await ContinueCloudOnlySaveAsync(local, copy);
    } else if (!local.Exists && !IsCloudReadCompleted(local.SlotIndex)) {
        co_await Say("CHECKING CLOUD", "CHECKING CLOUD MESSAGE");
    } else if (local.IsLegacyCloudSlot() && !local.Exists && !IsGoogleAuthenticated()) {
        RequestGoogleAuthentication();
        co_await Say("GOOGLE PLAY SIGN-IN", "GOOGLE PLAY SIGN-IN MESSAGE");
    } else {
        co_await Say("SAVE UNAVAILABLE", local.Exists ? "SAVE UNREADABLE MESSAGE" : "SAVE SLOT EMPTY MESSAGE");
    }
}

Task<> SaveSlotMenuController::ContinueCloudOnlySaveAsync(SaveSlotInfo local, Shared<PlayerData> copy) {
    // The caller has already started any valid save, so a local one found here is unreadable. It
    // is kept and not overwritten with the copy.
    if (local.Exists) {
        co_await Say("LOCAL SAVE PROTECTED", "LOCAL SAVE PROTECTED MESSAGE");
        co_return;
    }
    Text error;
    // The copy has to be in the local slot before the start, because StartGame passes on just the
    // slot's index.
    if (SaveSlotService::TryCreateLocalSlotFromCloud(local.SlotIndex, copy, error)) {
        Log::Message(Format("Cloud save copied safely to local slot {0} before loading gameplay. Level={1}, Stage={2}, Revision={3}",
                            {local.SlotIndex + 1, copy->Level, copy->Stage, copy->Kroki}));
        StartGame(local.SlotIndex);
        co_return;
    }
    Warn(error);
    co_await Say("CLOUD SAVE NOT STARTED", "CLOUD SAVE NOT STARTED MESSAGE");
}

Task<> SaveSlotMenuController::StartNewGameAsync(SaveSlotInfo local, bool cloudValuePresent) {
    int slot = local.SlotIndex;
    // An old deletion must be finished before a new game starts; if the mark stayed, a later retry
    // would delete the new game's copy.
    if (SaveSlotService::IsCloudDeletionPending(slot)) {
        if (!co_await TryDeleteCloudSnapshotAsync(slot)) {
            RequestGoogleAuthentication();
            co_await Say("CLOUD DELETE PENDING", "CLOUD DELETE PENDING MESSAGE");
            co_return;
        }
        FinishCloudDeletion(slot);
    }
    // While the read is still running, a missing copy proves nothing, so the player is asked to
    // wait instead of starting over it.
    if (!local.Exists && IsGoogleAuthenticated() && !IsCloudReadCompleted(slot)) {
        co_await Say("CHECKING CLOUD", "CHECKING CLOUD MESSAGE");
    } else if (cloudValuePresent) {
        co_await Say("CLOUD SLOT PROTECTED", "CLOUD SLOT PROTECTED MESSAGE", slot);
    } else if (local.Exists) {
        if (local.IsLegacyCloudSlot()) co_await Say("CLOUD SLOT PROTECTED", "LEGACY CLOUD SLOT PROTECTED MESSAGE");
        else co_await Say("SLOT OCCUPIED", "SLOT OCCUPIED MESSAGE", slot);
    } else {
        // Perhaps there is a copy that nobody has seen: then the first upload looks before it writes.
        if (!IsGoogleAuthenticated() || !IsBlank(CloudReadError(slot))) SaveSlotService::MarkCloudUnseen(slot);
        StartGame(slot);
    }
}

void SaveSlotMenuController::StartGame(int slotIndex) {
    std::string scene = GameLaunchFlow::ResolveGameplayScene(_gameplayBootstrapScene);
    // Checked before the slot is selected, so a missing scene leaves the selection as it was. If
    // selecting fails, the player stays on the menu.
    if (!Scenes::CanLoad(scene)) {
        Dialogs::Message("SCENE NOT AVAILABLE", "Add the scene '" + scene + "' to the scene list before starting the game.");
    } else if (SaveSlotService::TrySelectSlot(slotIndex)) {
        GameLaunchFlow::StartSelectedSlot(scene);
    }
}

// --- Deleting one

bool SaveSlotMenuController::MayHaveCopy(int slotIndex) const {
    // Answers whether a copy is possible, not whether one is known. On a phone it is true even
    // when signed out, so a deletion there also reaches for the cloud.
    return HasGamesService() || IsGoogleAuthenticated() || HasCloudValue(slotIndex, GetCloudData(slotIndex));
}

Shared<DialogRequest> SaveSlotMenuController::BuildLegacyDeleteDialog(int slotIndex) {
    return Dialogs::Create("delete_save_slot")
        .Title(Language::Text("DELETE SAVE"))
        .Text(Format(Language::Text("DELETE SAVE CONFIRMATION"), {slotIndex + 1}))
        .Button("delete", Language::Text("DELETE"), {}, DialogButtonStyle::Danger)
        .Button("cancel", Language::Text("CANCEL"), {}, DialogButtonStyle::Cancel)
        .DefaultButton("cancel")
        .CancelButton("cancel")
        .Build();
}

Shared<DialogRequest> SaveSlotMenuController::BuildDeleteDialog(int slotIndex) const {
    // Without that settings page the plain dialog is used, which has no cloud warning. Both must
    // keep the button id "delete", since DeleteSlotAsync tests for it.
    if (!SettingsDialogPresentation::HasPage("delete_save_slot")) return BuildLegacyDeleteDialog(slotIndex);
    std::string text = Format(Language::Text("Save slot local delete warning"), {slotIndex + 1});
    if (MayHaveCopy(slotIndex)) text += "\n\n" + Language::Text("Save slot cloud delete warning");
    DialogBuilder dialog = Dialogs::Create("delete_save_slot");
    dialog.Title(Language::Text("DELETE SAVE"))
        .Text(text)
        .Button("cancel", Language::Text("CANCEL"), {}, DialogButtonStyle::Cancel)
        .Button("delete", Language::Text("DELETE"), {}, DialogButtonStyle::Danger)
        .DefaultButton("cancel")
        .CancelButton("cancel")
        .CloseButton()
        .CloseOnEscape()
        .CloseOnBackdrop(false);
    // Must come before Build, which makes the request from what the builder holds.
    SettingsDialogPresentation::Apply(dialog);
    return dialog.Build();
}

Task<> SaveSlotMenuController::DeleteSlotAsync(int slotIndex) {
    SaveSlotInfo local = SaveSlotService::InspectSlot(slotIndex);
    bool copy = MayHaveCopy(slotIndex);
    // Nothing to delete. MayHaveCopy would be too broad a test here: on a phone it would open the
    // dialog for each empty slot.
    if (!local.Exists && !HasCloudValue(slotIndex, GetCloudData(slotIndex)) && !SaveSlotService::IsCloudDeletionPending(slotIndex))
        co_return;
    DialogResult answer = co_await Dialogs::ShowAsync(BuildDeleteDialog(slotIndex));
    if (!answer.Is("delete")) co_return;
    Text error;
    // The local save goes first; if that fails, the cloud copy is neither marked nor touched.
    if (!SaveSlotService::TryDeleteLocalSlot(slotIndex, error)) {
        Warn(error);
        co_await Say("SAVE NOT DELETED", "LOCAL SAVE DELETE FAILED");
        RefreshView();
        co_return;
    }
    if (copy) SaveSlotService::MarkCloudDeletionPending(slotIndex);   // it goes on after a restart
    RefreshView();
    if (!copy) co_return;
    if (co_await TryDeleteCloudSnapshotAsync(slotIndex)) {
        FinishCloudDeletion(slotIndex);
    } else {
        // The mark stays set here, so signing in later lets the retry finish the work.
        RequestGoogleAuthentication();
        co_await Say("CLOUD DELETE PENDING", "CLOUD DELETE LATER MESSAGE");
    }
    RefreshView();
}

void SaveSlotMenuController::FinishCloudDeletion(int slotIndex) {
    // The copy read earlier is dropped along with the mark, so that the menu does not go on
    // offering a deleted save.
    if (_forgetCloudData) _forgetCloudData(slotIndex);
    SaveSlotService::ClearCloudDeletionPending(slotIndex);
}

Task<> SaveSlotMenuController::RetryPendingCloudDeletionsAsync() {
    if (!IsGoogleAuthenticated()) co_return;
    for (int slot = 0; slot < SaveSlotService::SlotCount; ++slot) {
        // The pending test comes first, so other slots cause no request. A failure keeps that
        // slot's mark and the loop goes on; slots are handled one after another, each waiting up
        // to the timeout.
        if (SaveSlotService::IsCloudDeletionPending(slot) && co_await TryDeleteCloudSnapshotAsync(slot)) FinishCloudDeletion(slot);
    }
    RefreshView();
}

Task<bool> SaveSlotMenuController::TryDeleteCloudSnapshotAsync(int slotIndex) {
    // False means "not done yet", so callers keep the deletion pending.
    if (!MyGooglePlayServices::instance || !IsGoogleAuthenticated()) co_return false;
    enum class Answer { None, Deleted, Failed };
    // Shared with the callbacks because one may arrive after the timeout, when this coroutine and
    // its locals are gone.
    auto answer = std::make_shared<Answer>(Answer::None);
    std::string slot = "Google Play slot " + std::to_string(slotIndex + 1);
    MyGooglePlayServices::instance->DeleteSnapshot(
        SaveSlotService::GetGooglePlaySnapshotName(slotIndex), [answer] { *answer = Answer::Deleted; },
        [answer, slot](const std::string& error) {
            Log::Warning(slot + " delete: " + error);
            *answer = Answer::Failed;
        });
    // Polled once a frame until an answer or the deadline. A timeout counts as failure even if the
    // service deletes the snapshot later; the mark then leads to another try.
    double deadline = Time::RealNow() + GooglePlaySaveSlotReader::ReadTimeoutSeconds;
    while (*answer == Answer::None && Time::RealNow() < deadline) co_await NextFrame();
    if (*answer == Answer::None) Log::Warning(slot + " delete timed out.");
    co_return *answer == Answer::Deleted;
}
