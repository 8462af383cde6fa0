// The saved games on the title screen: three cards, and what happens when they are tapped.
#include <utility>

#include "engine/language/Language.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/interface/Themes.h"
#include "game/save/records/PlayerData.h"
#include "game/ui/title/MainMenuParallaxView.h"
#include "game/ui/title/MenuVisuals.h"
#include "game/ui/title/SaveSlotMenuController.h"
#include "game/ui/title/SaveSlotMenuPresenter.h"
#include "game/ui/title/SaveSlotRenameDialog.h"

namespace {

constexpr const char* EmptySlotTerm = "NEW GAME";
constexpr const char* EmptySlotSubtitleTerm = "TAP TO START A NEW ADVENTURE";
constexpr const char* BackTerm = "Back";
// Measured from a card's left edge outward: the gap of 12, the bin of 96, then 30 more to the edge
// of the screen, 138 in all. ConfigureSlotDeleteButton places the bin by the first two and
// ApplySlotScreenLayout sums all three, so a change here moves both.
constexpr float BinSize = 96, BinGap = 12, EdgeGap = 30;   // canvas units

constexpr Color Bytes(int r, int g, int b) {
    return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255};
}

// Null when the path leads nowhere or has no label below it, so a prefab may lack a text; ShowCard
// checks for that before it writes.
Ref<Label> FindSlotText(const Object& slot, const char* path) {
    Ref<Object> place = slot.FindChild(path);
    return place ? place->GetBelow<Label>(true) : nullptr;
}

// The control's picture, which its own visual brightens.
Ref<Button> MakeButton(const Ref<Picture>& frame, std::function<void()> onClick) {
    // A button the prefab already carries is used again. Handlers are cleared before the new one
    // is added, so that one click runs onClick once.
    Ref<Button> button = frame->object->GetOrAdd<Button>();
    button->SetTarget(frame);
    button->SetTransition(Control::Transition::None);
    button->clicked.RemoveAllCode();
    button->clicked.Add(std::move(onClick));
    return button;
}

}

// --- What it is made of

void MainMenuParallaxView::BuildSlotScreenContents() {
    Ref<RectTransform> veil = CreateRect("Veil", _slotGroup->object);   // the cards stand out from the picture
    veil->Stretch();
    Ref<Picture> dark = veil->object->Add<Picture>();
    dark->SetColor(Bytes(18, 13, 51).WithAlpha(0.66f));
    // It is stretched over the whole group, so it must not take the pointer from what lies around
    // it.
    dark->pointerTarget = false;

    _slotTitle = CreateRect("Header", _slotGroup->object);
    Ref<RectTransform> text = CreateRect("Label", _slotTitle->object);
    text->Stretch();
    _slotTitleLabel = text->object->Add<Label>();
    _slotTitleLabel->SetColor(Bytes(239, 230, 255));
    _slotTitleLabel->SetCharacterSpacing(18);
    _slotTitleLabel->SetMaterial(Assets::Find<Material>("Materials/Headline"));
    _slotTitleLabel->SetWrap(false);
    _slotTitleLabel->pointerTarget = false;
    ConfigureLocalizedText(_slotTitleLabel, "SELECT SLOT");

    _slotList = CreateRect("SlotList", _slotGroup->object);
    _slotLayout = _slotList->object->Add<ColumnLayout>();
    _slotLayout->SetChildAlignment(Alignment::Center);
    // The layout spreads the cards across its width only; their height comes from the
    // LayoutElement of each card, which ApplySlotScreenLayout fills in.
    _slotLayout->SetExpands(true, false);
    for (int i = 0; i < static_cast<int>(_slots.size()); ++i) CreateSaveSlot(i);
    ConfigureBackButton();
}

// Without a prefab the card is a bare rectangle that still gets a frame, a click handler and a
// layout element. Its texts and small buttons then stay null, and ShowCard passes over it.
void MainMenuParallaxView::CreateSaveSlot(int index) {
    SlotCard& card = _slots[static_cast<size_t>(index)];
    card.object = saveSlotPrefab ? Copy(saveSlotPrefab->object, _slotList->object) : CreateRect("", _slotList->object)->object;
    // Counted from 1 in the name but from 0 everywhere else: index 0 becomes Slot_01.
    card.object->name = Format("Slot_{0:00}", {index + 1});
    Ref<Picture> frame = card.object->GetOrAdd<Picture>();
    frame->SetSprite(_slotArtwork.GetSlotFrameSprite(false));
    frame->SetMode(Picture::Mode::Sliced);
    // The index is captured by value, so the handler looks the slot up anew at each click. The
    // task it starts is not awaited here.
    card.button = MakeButton(frame, [this, index] { HandleSaveSlotVisualClick(index); });
    card.object->GetOrAdd<MainMenuSlotVisual>()->Initialize(frame, PlaySelectionSound());
    card.layoutElement = card.object->GetOrAdd<LayoutElement>();

    card.title = FindSlotText(*card.object, "Title");
    card.subtitle = FindSlotText(*card.object, "Subtitle");
    card.icon = FindSlotText(*card.object, "IconFrame/QuestionMark");
    for (const Ref<Label>& label : {card.title, card.subtitle, card.icon}) ConfigureLocalizedFont(label);
    if (card.title) {
        // The title is shown as plain text, so that markup characters in it stay visible
        // characters.
        card.title->SetRichText(false);
        card.title->SetUpperCase(true);
        card.title->SetEllipsis(true);
    }
    if (Ref<Object> picture = card.object->FindChild("Picture")) card.picture = picture->Get<Picture>();
    ConfigureSlotMoreButton(card, index);
    ConfigureSlotDeleteButton(card, index);
}

// One frame serves three purposes: a plus on an empty card, dots on a saved one, a pencil on the
// armed one. The handler stays the same, and HandleSlotMoreClick tells the cases apart by the
// state at the time of the click.
void MainMenuParallaxView::ConfigureSlotMoreButton(SlotCard& card, int index) {
    Ref<Object> place = card.object->FindChild("IconFrame");
    card.moreFrame = place ? place->Get<Picture>() : nullptr;
    if (!card.moreFrame) return;
    card.moreFrame->pointerTarget = true;
    card.more = MakeButton(card.moreFrame, [this, index] { HandleSlotMoreClick(index); });
    place->GetOrAdd<MainMenuSlotVisual>()->Initialize(card.moreFrame, PlaySelectionSound());
}

// Just outside the card's left edge.
void MainMenuParallaxView::ConfigureSlotDeleteButton(SlotCard& card, int index) {
    Ref<Object> place = card.object->FindChild("DeleteButton");
    Ref<Picture> picture = place ? place->Get<Picture>() : nullptr;
    if (!picture) return;
    picture->SetSprite(_slotArtwork.GetSlotDeleteSprite());
    picture->SetKeepsAspect(true);
    card.remove = MakeButton(picture, [this, index] { HandleDeleteSaveSlotClick(index); });
    // MakeButton turns the transition off, so the tint has to be chosen after it. Factors above 1
    // brighten the bin when it is highlighted, 0.8 darkens it when pressed.
    card.remove->SetTransition(Control::Transition::Tint);
    ControlColors colors = card.remove->Colors();
    colors.normal = Color::White;
    colors.highlighted = colors.selected = {1.12f, 1.12f, 1.12f};
    colors.pressed = {0.8f, 0.8f, 0.8f};
    card.remove->SetColors(colors);
    RectTransform& rect = picture->Rectangle();
    rect.SetAnchors({0, 0.5f});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta({BinSize, BinSize});
    // Anchored to the middle of the card's left edge with its pivot in its own centre: -12 - 48 =
    // -60, so the bin reaches from 108 to 12 units left of the card.
    rect.SetAnchoredPosition({-BinGap - BinSize / 2, 0});
    place->GetOrAdd<MainMenuSlotVisual>()->Initialize(picture, PlaySelectionSound());
    // Hidden until ShowCard finds this card armed.
    place->SetActive(false);
}

void MainMenuParallaxView::ConfigureBackButton() {
    Ref<CustomButton> button = InstantiateMenuButtonPrefab("BackButton", _slotGroup->object);
    // With no button made, _backButton stays null, which ApplySlotScreenLayout takes as its sign
    // to leave the screen alone.
    if (!button) return;
    _backButton = button->object->Get<RectTransform>();
    button->ChangeStyle(Style::Primary);
    ConfigureButtonText(*button, BackTerm, 55, 18, 55);
    button->SetLeadingIcon(button->theme && button->theme->ButtonBackIcon ? button->theme->ButtonBackIcon : backButtonIcon);
    button->_button->clicked.Add(this, &MainMenuParallaxView::HandleBackButton);
}

void MainMenuParallaxView::ApplySlotScreenLayout(bool mobile) {
    if (!_backButton) return;
    float cardHeight = mobile ? mobileSlotHeight : desktopSlotHeight, spacing = mobile ? mobileSlotSpacing : desktopSlotSpacing;
    float width = mobile ? mobileSlotListWidth : desktopSlotListWidth, center = mobile ? -4 : -12;
    // One gap fewer than there are cards. On a desktop with three cards: 3 * (138 + 22) - 22 =
    // 458.
    float height = static_cast<float>(_slots.size()) * (cardHeight + spacing) - spacing;
    // How far the centred list must move right for the bin to fit beside it. A list of 920 on a
    // canvas 1000 wide leaves 40 at the left, so it moves (920 - 1000) / 2 + 138 = 98. On a canvas
    // of 1920 the sum is negative and the list stays where it is.
    _roomForBin = std::max(0.0f, (width - RectTransform::Of(*_previewRoot)->Size().x) / 2 + BinGap + BinSize + EdgeGap);
    _slotList->Pin({0.5f, 0.5f}, {0, center});
    _slotList->SetSizeDelta({width, height});
    _slotLayout->SetSpacing(spacing);
    // From the middle of the list up by half its height, then half the header's own 72, then a gap
    // of 34 or 30. With the desktop's 458 that is -12 + 229 + 36 + 30 = 283.
    _slotTitle->Pin({0.5f, 0.5f}, {0, center + height / 2 + 36 + (mobile ? 34.0f : 30.0f)});
    _slotTitle->SetSizeDelta({width, 72});
    _slotTitleLabel->SetFontSize(mobile ? 38 : 34);
    for (const SlotCard& card : _slots) {
        // Minimum and preferred height are equal, so the cards match the height that was summed up
        // for the list.
        card.layoutElement->SetMinimum(Axis::Y, cardHeight);
        card.layoutElement->SetPreferred(Axis::Y, cardHeight);
        if (card.title) card.title->SetAutoSize(22, mobile ? 42 : 32);
        if (card.subtitle) card.subtitle->SetAutoSize(mobile ? 24 : 20, mobile ? 32 : 26);
    }
    _backButton->SetAnchors({mobile ? 0.075f : 0.055f, 0.075f});
    _backButton->SetPivot({0, 0.5f});
    _backButton->SetAnchoredPosition({0, 0});
    _backButton->SetSizeDelta({350, 100});
    // Pin has put the list back in the middle, so an armed card needs its shift again, by the room
    // just computed.
    MakeRoomForBin();
}

// On a narrow screen the cards step aside while one of them shows it.
void MainMenuParallaxView::MakeRoomForBin() {
    // Below 0 no card is armed. Only x changes; y keeps what ApplySlotScreenLayout gave it.
    _slotList->SetAnchoredPosition({_armedDeleteSlot < 0 ? 0 : _roomForBin, _slotList->AnchoredPosition().y});
}

// --- What it shows

void MainMenuParallaxView::RefreshSaveSlotState() {
    // Until the screen is built there are no cards to fill.
    if (!_previewRoot) return;
    bool any = false;
    for (int slot = 0; slot < static_cast<int>(_slots.size()); ++slot) {
        ShowCard(slot);
        // A save found only in the cloud counts too, so the first button says CONTINUE as soon as
        // one slot has either kind.
        any |= SaveSlotService::InspectSlot(slot).Exists || _googleCloudReader.HasCloudValue(slot);
    }
    MakeRoomForBin();
    if (Ref<CustomButton> first = _menuCustomButtons[ContinueButtonIndex])
        ConfigureLocalizedText(first->buttonTextDown, any ? "CONTINUE" : "NEW GAME");
}

void MainMenuParallaxView::ShowCard(int slot) {
    SlotCard& card = _slots[static_cast<size_t>(slot)];
    // A card is filled completely or not at all: if one of these parts is absent, it keeps its
    // present look.
    if (!card.title || !card.subtitle || !card.icon || !card.more || !card.remove) return;
    SaveSlotInfo local = SaveSlotService::InspectSlot(slot);
    bool hasCloud = _googleCloudReader.HasCloudValue(slot);
    // The presenter settles the words and whether the card can be used, from the local save, the
    // cloud's and a read still under way. What follows only puts that on the card.
    SaveSlotPresentation presentation = SaveSlotMenuPresenter::Create(
        slot, local, _googleCloudReader.GetCloudData(slot), hasCloud, _googleCloudReader.IsReadPending(slot),
        SaveSlotMenuController::CanTryCloudOnlySlot(slot), LocalizedUpper(EmptySlotTerm), LocalizedUpper(EmptySlotSubtitleTerm));
    // An empty slot cannot look armed, even while _armedDeleteSlot still holds its index.
    bool empty = !local.Exists && !hasCloud, armed = !empty && slot == _armedDeleteSlot;

    card.icon->SetText(empty ? "+" : "\xE2\x80\xA2\xE2\x80\xA2\xE2\x80\xA2");
    card.icon->SetFontSize(empty ? 64 : 48);
    card.icon->SetColor(Color::White);
    // The armed card's frame shows the pencil, so the dots would lie on top of it.
    card.icon->object->SetActive(!armed);
    card.title->SetText(presentation.Title);
    card.title->SetColor(empty ? Bytes(253, 243, 227) : Bytes(255, 210, 62));
    card.subtitle->SetText(presentation.Subtitle);
    card.subtitle->SetColor(armed ? Bytes(255, 210, 62) : Bytes(213, 203, 242));
    card.button->SetInteractable(presentation.Interactable);
    card.more->SetInteractable(presentation.Interactable);
    card.moreFrame->SetSprite(armed ? _slotArtwork.GetSlotRenameSprite() : _slotArtwork.GetSlotFrameSprite(true));
    // The frame is sliced so that its borders survive stretching; the pencil is a whole picture
    // and is drawn as one.
    card.moreFrame->SetMode(armed ? Picture::Mode::Simple : Picture::Mode::Sliced);
    card.remove->object->SetActive(armed);
    // The list may be shorter than the number of slots; the remaining cards keep the picture they
    // have.
    if (card.picture && static_cast<size_t>(slot) < slotPictures.size()) card.picture->SetSprite(slotPictures[static_cast<size_t>(slot)]);
}

void MainMenuParallaxView::PlayReveal(const Ref<Component>& part, float delay) {
    if (Ref<MainMenuSlotVisual> visual = part ? part->object->Get<MainMenuSlotVisual>() : nullptr) visual->PlayReveal(delay);
}

// --- What the player does

Task<> MainMenuParallaxView::HandleSaveSlotVisualClick(int slotIndex) {
    if (_renamingSlot) co_return;
    PlayClickSound();
    co_await _saveSlotController->SelectSlotAsync(slotIndex);
}

// The dots arm a card: then they are a pencil, and a bin stands beside it.
void MainMenuParallaxView::HandleSlotMoreClick(int slotIndex) {
    if (_renamingSlot) return;
    SlotCard& card = _slots[static_cast<size_t>(slotIndex)];
    if (slotIndex == _armedDeleteSlot) {
        HandleRenameSaveSlotClick(slotIndex);
    } else if (SaveSlotService::InspectSlot(slotIndex).Exists || _googleCloudReader.HasCloudValue(slotIndex)) {
        PlayClickSound();
        // The former index is kept, since the refresh already draws that card with its dots again
        // and they are to be revealed as well.
        int previous = std::exchange(_armedDeleteSlot, slotIndex);
        // This comes before the reveals: it switches the bin on and changes the pictures they
        // bring in.
        RefreshSaveSlotState();
        if (previous >= 0) PlayReveal(_slots[static_cast<size_t>(previous)].more, 0);
        PlayReveal(card.remove, 0);
        PlayReveal(card.more, 0.045f);
    } else {
        HandleSaveSlotVisualClick(slotIndex);
    }
}

// The card is disarmed once the controller returns, without asking whether anything was deleted;
// the refresh then shows what the slot really holds.
Task<> MainMenuParallaxView::HandleDeleteSaveSlotClick(int slotIndex) {
    if (_renamingSlot) co_return;
    PlayClickSound();
    co_await _saveSlotController->DeleteSlotAsync(slotIndex);
    if (!ActiveAndEnabled() || _renamingSlot) co_return;   // the cloud may answer while another name is typed
    _armedDeleteSlot = -1;
    RefreshSaveSlotState();
    PlayReveal(_slots[static_cast<size_t>(slotIndex)].more, 0);
    // The refresh has hidden the bin that was pressed, so the keys need another control to stand
    // on.
    SelectForKeys(_slots[static_cast<size_t>(slotIndex)].button->object);
}

Task<> MainMenuParallaxView::HandleRenameSaveSlotClick(int slotIndex) {
    if (_renamingSlot) co_return;
    // Set before the first wait, so that taps on cards, dots and bins during the dialog return at
    // once.
    _renamingSlot = true;
    PlayClickSound();
    SetInputEnabled(false);
    // A dialog that fails must still give back the flag and the input, so its exception is held
    // until that is done and thrown at the end.
    std::exception_ptr failure;
    try {
        co_await SaveSlotRenameDialog::ShowAsync(slotIndex);
    } catch (...) {
        failure = std::current_exception();
    }
    // Cleared even if the view was switched off meanwhile; otherwise the cards would ignore every
    // tap when it returns.
    _renamingSlot = false;
    if (ActiveAndEnabled()) {
        _armedDeleteSlot = -1;
        RefreshSaveSlotState();
        SetInputEnabled(true);
        const SlotCard& card = _slots[static_cast<size_t>(slotIndex)];
        if (Ref<EventSystem> events = EventSystem::Current()) events->Select(card.more->object);
        PlayReveal(card.more, 0);
    }
    if (failure) std::rethrow_exception(failure);
}
