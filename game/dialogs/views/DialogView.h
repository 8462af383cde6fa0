#pragma once

#include <map>

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include "game/dialogs/data/DialogRequest.h"

class DialogButtonView;
class DialogResponsiveSizer;
class DialogTheme;
class SoundClip;
class SoundSource;

// Draws one dialog, built in code from a theme: by itself, with canvas and backdrop, or as a card of a group. It never
// decides that a dialog is over: it asks its owner, who then hides it.
class DialogView : public Component {
public:
    using CloseRequested = std::function<void(const DialogResult&)>;

    static Ref<DialogView> Create(Ref<Object> parent, Ref<DialogTheme> theme);
    static Ref<DialogView> CreateEmbedded(Ref<Object> parent, Ref<DialogTheme> theme);   // a card

    void Show(Shared<DialogRequest> request, CloseRequested onCloseRequested);
    bool Refresh(Shared<DialogRequest> request);   // rebuilds the open dialog; false when it cannot
    void Hide(std::function<void()> onHidden, bool animate);
    void ShowPreview(Shared<DialogRequest> request);   // a still picture

    void ShowEmbedded(Shared<DialogRequest> request, CloseRequested onCloseRequested);
    void RefreshEmbeddedLayout();
    bool TryInvokeCancelButton();
    bool ContainsSelectable(const Ref<Object>& selected) const;
    Ref<Object> GetPreferredSelectableGameObject() const;   // none without one
    // Set by a group: only one of its cards runs an action at a time.
    std::function<bool()> ExternalActionGateAcquire;
    std::function<void()> ExternalActionGateRelease;

    // --- Building blocks, for all views of the library
    template <class... Components>
    static Ref<Object> CreateUIObject(const std::string& name, Ref<Object> parent) {
        Ref<Object> made = RectTransform::Create(name, parent)->object;
        (made->Add<Components>(), ...);
        return made;
    }
    static Ref<Label> CreateText(const std::string& name, Ref<Object> parent, Ref<::Font> font, float fontSize,
                                 Color color, Alignment alignment);
    static void SetStretch(const Ref<Object>& element) { RectTransform::Of(*element)->Stretch(); }
    static void ApplyOptionalSprite(const Ref<Picture>& image, Ref<Sprite> sprite);   // sliced when it has borders
    static Ref<Picture> DecorativeSurface(const std::string& name, Ref<Object> parent, Ref<Sprite> sprite, Color color,
                                          float y);
    static void ClearChildren(const Ref<Object>& parent);
    static std::string SafeObjectName(const std::string& value);
    static Ref<SoundSource> AddAudio(Object& to);
    static void PlayOnce(const Ref<SoundSource>& source, const DialogTheme& theme, const Ref<SoundClip>& clip);

    void Update();
    void LateUpdate();   // a turned phone or another window size: texts are set anew

private:
    // --- DialogView.cpp: its objects and their sizes
    void Build(Ref<DialogTheme> withTheme);
    void BuildEmbedded(Ref<DialogTheme> withTheme);
    void BuildPanel(const Ref<Object>& panelObject);
    void BuildHeader();
    void BuildBody();
    void BuildCloseButton();
    bool TryBuildCloseButtonFromPrefab();
    void ConfigureCloseButtonRect(RectTransform& closeRect, bool preservePrefabSize);
    void StyleGeneratedCloseButton();
    static Ref<Object> CreateSpacer(const std::string& name, Ref<Object> parent);
    static void ConfigureSpacer(const Ref<Object>& spacer, bool visible, float height);
    void ConfigureHeader(const DialogRequest& request);
    void StyleTitle();
    void BuildButtons(const DialogRequest& request);
    static void EvenOut(RectTransform& row, Axis axis);
    void RefreshBlockSpacers();
    void FollowTheme();   // its sizes, which may have changed with the screen since the last showing
    void ConfigureCloseButton(const DialogRequest& request);
    void ApplyPresentation(const DialogRequest& request);
    void ConfigureContentScrolling(const DialogRequest& request, bool resetPosition);
    void RefreshPreferredSize();
    float WantedWidth() const;
    float CalculateContentPreferredHeight() const;
    float CalculateVisiblePanelHeight() const;
    float CurrentPanelPadding() const;
    float MinimumPanelHeight() const;

    // --- DialogViewSections.cpp: the body
    void BuildSections(const Shared<DialogRequest>& request);
    using Section = Shared<DialogSectionSpec>;
    void CreateBodyText(const Ref<Object>& parent, const std::string& text);
    void CreateIconBodyText(const Ref<Object>& parent, const std::string& text, const DialogRequest& request);
    void CreateImageSection(const Ref<Object>& parent, Ref<Sprite> image, const std::string& caption, float height);
    void CreateComparisonSection(const Ref<Object>& parent, const Section& section);
    void CreateComparisonColumn(const Ref<Object>& parent, const std::string& heading, const std::string& body,
                                Ref<Sprite> icon, bool highlighted, const Shared<DialogButtonSpec>& buttonSpec,
                                bool alignButtonToBottom);
    void CreatePrefabSection(const Ref<Object>& parent, Ref<Object> prefab, float height,
                             const DialogCallback<Ref<Object>>& onInstantiated);
    void CreateSliderSection(const Ref<Object>& parent, const Section& section);
    void CreateToggleSection(const Ref<Object>& parent, const Section& section);
    void CreateSelectorSection(const Ref<Object>& parent, const Section& section);
    Ref<Button> CreateSelectorArrowButton(const std::string& name, const Ref<Object>& parent, Ref<Sprite> sprite,
                                          const std::string& fallbackGlyph, Ref<Picture>& image, Ref<Label>& text);
    void CreateSplitSection(const Ref<Object>& parent, const Section& section);
    void CreateSplitColumn(const Ref<Object>& parent, const Shared<DialogSplitColumnSpec>& column, float widthWeight,
                           DialogSplitAlignment alignment, const std::string& name);
    void CreateTextInputSection(const Ref<Object>& parent, const Section& section);
    Ref<Object> CreateSettingsRow(const Ref<Object>& parent, const DialogSectionSpec& section, const std::string& name,
                                  Ref<Object>& controlRoot);
    Ref<Object> CreateStyledSettingsRow(const Ref<Object>& parent, const DialogSectionSpec& section,
                                        const std::string& name, Ref<Object>& controlRoot);
    void CreateColumnButton(const Ref<Object>& column, const Shared<DialogButtonSpec>& spec);
    bool HasVisibleContentSections() const;
    Ref<::Font> BodyFont() const;

    // --- DialogViewFlow.cpp: coming, going and being used
    void Begin(const Shared<DialogRequest>& request, CloseRequested onCloseRequested);
    void Fill(const Shared<DialogRequest>& request, bool resetScroll);
    void ConfigureBackdropClicks();
    void FinishHide(const std::function<void()>& onHidden);
    void SetInteractionEnabled(bool enabled);
    void SetOpeningColorsPreserved(bool preserve);
    void PlaySound(const Ref<SoundClip>& clip);
    void PlayOpenAnimation();
    Routine AnimateOpen(bool animatePanel, bool animateBackdrop);
    Routine AnimateClose(std::function<void()> onHidden);
    Routine AutoClose(float seconds);
    void RestartAutoClose();
    void ScheduleInitialSelection();
    Routine SelectInitialNextFrame();
    std::string PlaceOfSelection() const;   // below the panel; empty when it is elsewhere
    void RequestClose(const std::string& buttonId, DialogCloseReason reason);
    void ResetActionButtons();
    void RegisterActionButton(const DialogButtonSpec& spec, const Ref<DialogButtonView>& view);
    bool TryInvokeActionButton(const std::string& buttonId);
    Task<> RunButtonActionAsync(Shared<DialogButtonSpec> spec);
    std::function<Task<>()> ActionOf(Shared<DialogButtonSpec> spec);
    bool IsShown() const { return currentRequest && !isClosing && visualRoot->Active(); }

    Ref<DialogTheme> theme;
    bool previewMode = false;
    Ref<Object> visualRoot;   // inactive while nothing is shown; a card's own object
    Ref<RectTransform> safeArea, panel;
    Ref<Picture> panelImage;
    Ref<OpacityGroup> panelCanvasGroup;
    Ref<ColumnLayout> panelLayout;
    Ref<Picture> backdropImage;   // this and the next two: not on cards
    Ref<Button> backdropButton;
    Ref<OpacityGroup> backdropCanvasGroup;
    Ref<RectTransform> headerRoot;
    Ref<Object> headerSpacingRoot;
    Ref<Label> titleText, subtitleText;
    Ref<RectTransform> contentRoot;   // scrolls; holds the sections
    Ref<ColumnLayout> contentLayout;
    Ref<LayoutElement> contentScrollLayout;
    Ref<ScrollView> contentScrollRect;
    Ref<DialogResponsiveSizer> panelSizer;
    Ref<RectTransform> buttonsHorizontalRoot, buttonsVerticalRoot;
    Ref<Object> buttonsSpacingRoot;
    Ref<Object> closeButtonRoot;
    Ref<Button> closeButton;
    Ref<Picture> closeButtonImage;
    Ref<Label> closeButtonText;   // none when the button came from a template
    bool closeButtonUsesPrefab = false;

    Shared<DialogRequest> currentRequest;
    CloseRequested closeRequested;
    RoutineHandle autoCloseRoutine, animationRoutine, selectionRoutine;
    std::string selectedBefore;   // the place of the selected control in a dialog that is rebuilt
    Ref<SoundSource> audioSource;
    DialogCloseReason lastCloseReason = DialogCloseReason::CancelledByCode;
    bool isClosing = false, embedded = false;
    Ref<LayoutElement> embeddedLayout;
    std::map<std::string, Ref<Button>> actionButtons;   // by id
    std::vector<Ref<Button>> actionButtonOrder;
    bool inputLocked = false, actionInProgress = false;
    Vector2 settledRoom;   // the size of the safe area that the panel was made for
    int showing = 0;       // counts the dialogs that it has shown
    std::vector<std::pair<Ref<Control>, Color>> openingDisabledColors;   // disabled tints, while the dialog opens
};
