/*
 * Builds a dialog out of UI objects and fits it to each request. It comes in two forms: Create
 * makes a modal with its own canvas, backdrop and sizer, CreateEmbedded makes a card whose own
 * object is the panel; both share BuildPanel. The objects are made once, then texts, buttons,
 * close button and presentation are set for each request, and RefreshPreferredSize measures the
 * result. Several of these methods read currentRequest and not their argument, so it has to be set
 * before them. Parts without content are deactivated, and the size calculations go by those flags.
 */
#include "game/dialogs/views/DialogView.h"

#include "engine/audio/SoundMixer.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogButtonView.h"
#include "game/dialogs/views/DialogSizing.h"

DESCRIBE(DialogView)

// --- Building blocks

Ref<Label> DialogView::CreateText(const std::string& name, Ref<Object> parent, Ref<::Font> font, float fontSize,
                                  Color color, Alignment alignment) {
    Ref<Label> text = CreateUIObject<Label>(name, parent)->Get<Label>();
    text->SetFontSize(fontSize);
    text->SetColor(color);
    text->SetAlignment(alignment);
    // Without a font the label keeps the one it came with.
    if (font) text->SetFont(font);
    return text;
}

// A sprite with a border on any side is drawn sliced, so that its edges keep their thickness when
// the surface is stretched. No sprite at all is allowed and gives the simple mode.
void DialogView::ApplyOptionalSprite(const Ref<Picture>& image, Ref<Sprite> sprite) {
    if (!image) return;
    image->SetSprite(sprite);
    bool bordered = sprite && (sprite->borders.left != 0 || sprite->borders.right != 0 || sprite->borders.top != 0 ||
                               sprite->borders.bottom != 0);
    image->SetMode(bordered ? Picture::Mode::Sliced : Picture::Mode::Simple);
}

Ref<Picture> DialogView::DecorativeSurface(const std::string& name, Ref<Object> parent, Ref<Sprite> sprite, Color color,
                                           float y) {
    Ref<Object> surface = CreateUIObject<Picture, LayoutElement>(name, parent);
    // Opposite offsets shift the surface by y without changing its size.
    RectTransform::Of(*surface)->Stretch(0, y, 0, -y);
    Ref<Picture> image = surface->Get<Picture>();
    ApplyOptionalSprite(image, sprite);
    image->SetColor(color);
    // A decoration must neither swallow clicks meant for the panel nor take a place among the rows
    // of the column.
    image->pointerTarget = false;
    surface->Get<LayoutElement>()->SetIgnoresLayout(true);
    return image;
}

void DialogView::ClearChildren(const Ref<Object>& parent) {
    // Goes backwards so that a child that leaves the list does not move those still to be visited.
    // Deactivating first takes the child out of the size calculations, even if the object outlives
    // this call.
    for (int i = parent->ChildCount(); i-- > 0;) {
        parent->Child(i)->SetActive(false);
        Destroy(parent->Child(i));
    }
}

// Reuses a source that is there already, and sets it up for interface sounds: not placed in the
// world, not looped, and still heard while the game is paused.
Ref<SoundSource> DialogView::AddAudio(Object& to) {
    Ref<SoundSource> source = to.GetOrAdd<SoundSource>();
    source->playOnEnable = source->loop = false;
    source->positional = 0;
    source->ignoresPause = true;
    return source;
}

void DialogView::PlayOnce(const Ref<SoundSource>& source, const DialogTheme& theme, const Ref<SoundClip>& clip) {
    // A missing clip or a volume of 0 or less means silence, not an error. Group and volume are
    // read from the theme at each call, so changes there need no rebuild.
    if (!clip || !source || theme.AudioVolume <= 0) return;
    source->group = theme.AudioGroup;
    source->PlayOnce(clip, std::min(1.0f, theme.AudioVolume));
}

// --- Its objects

Ref<DialogView> DialogView::Create(Ref<Object> parent, Ref<DialogTheme> theme) {
    Ref<DialogView> view = CreateUIObject<DialogView>("UniversalDialogView", parent)->Get<DialogView>();
    view->Build(theme);
    return view;
}

// The components are put on the card's object itself, as BuildEmbedded expects to find them there.
Ref<DialogView> DialogView::CreateEmbedded(Ref<Object> parent, Ref<DialogTheme> theme) {
    Ref<Object> card =
        CreateUIObject<Picture, ColumnLayout, OpacityGroup, LayoutElement, DialogView>("UniversalDialogCard", parent);
    Ref<DialogView> view = card->Get<DialogView>();
    view->BuildEmbedded(theme);
    return view;
}

// Starts inactive and shows nothing until a request comes. The sizer has to exist before
// FollowTheme, which writes to it, and the canvas before that, since it is looked up below this
// object.
void DialogView::Build(Ref<DialogTheme> withTheme) {
    theme = withTheme;
    audioSource = AddAudio(*object);
    SetStretch(object);

    Ref<Object> canvasObject = CreateUIObject<Canvas>("Canvas", object);
    canvasObject->Get<Canvas>()->order = theme->SortingOrder;
    SetStretch(canvasObject);
    visualRoot = CreateUIObject<>("VisualRoot", canvasObject);
    SetStretch(visualRoot);

    Ref<Object> backdrop = CreateUIObject<Picture, Button, OpacityGroup>("Backdrop", visualRoot);
    SetStretch(backdrop);
    backdropImage = backdrop->Get<Picture>();
    backdropImage->SetColor(theme->BackdropColor);
    backdropButton = backdrop->Get<Button>();
    backdropButton->SetTransition(Control::Transition::None);
    backdropButton->takesKeys = false;
    backdropCanvasGroup = backdrop->Get<OpacityGroup>();

    Ref<Object> safe = CreateUIObject<DialogSafeAreaFitter>("SafeArea", visualRoot);
    SetStretch(safe);
    safeArea = RectTransform::Of(*safe);
    safe->Get<DialogSafeAreaFitter>()->Configure(theme->UseSafeArea, theme->SafeAreaExtraPadding);

    Ref<Object> panelObject =
        CreateUIObject<Picture, ColumnLayout, DialogResponsiveSizer, OpacityGroup>("DialogPanel", safe);
    panelSizer = panelObject->Get<DialogResponsiveSizer>();
    // Measured against the safe area, so the margins count from its edges and not from those of
    // the screen.
    panelSizer->Parent = safeArea;
    panelSizer->PreferredHeight = 420;
    panelSizer->PreferredWidth = theme->DialogWidth;
    FollowTheme();
    BuildPanel(panelObject);
    visualRoot->SetActive(false);
}

// For the standalone form only: a card has no canvas below it and no panelSizer.
void DialogView::FollowTheme() {
    Ref<Canvas> canvas = object->GetBelow<Canvas>(true);
    canvas->referenceSize = theme->ReferenceResolution;
    canvas->match = theme->MatchWidthOrHeight;
    panelSizer->PreferredMaxHeight = theme->DialogMaxHeight;
    panelSizer->Margin = theme->ScreenMargin;
}

// safeArea, panelSizer and the backdrop members stay empty in this form, which is why later code
// asks for embedded or safeArea before using them.
void DialogView::BuildEmbedded(Ref<DialogTheme> withTheme) {
    theme = withTheme;
    embedded = true;
    visualRoot = object;
    audioSource = AddAudio(*object);
    embeddedLayout = object->Get<LayoutElement>();
    BuildPanel(object);
}

// The children are made in the order in which the column places them: header, gap, body, gap,
// buttons. Decorations and the close button ignore the layout, so they do not disturb that order.
void DialogView::BuildPanel(const Ref<Object>& panelObject) {
    panel = RectTransform::Of(*panelObject);
    panel->Pin({0.5f, 0.5f});
    panelImage = panelObject->Get<Picture>();
    ApplyOptionalSprite(panelImage, theme->PanelSprite);
    panelImage->SetColor(theme->PanelColor);
    panelCanvasGroup = panelObject->Get<OpacityGroup>();
    panelLayout = panelObject->Get<ColumnLayout>();
    panelLayout->SetPadding(Padding(RoundToInt(theme->DialogPadding)));
    panelLayout->SetChildAlignment(Alignment::Top);
    panelLayout->SetExpands(true, false);

    // The panel's sprite is laid on once more after the depth sprite, because both are children of
    // the panel whose own picture they cover.
    if (theme->DepthSprite) {
        DecorativeSurface("PanelDepth", panelObject, theme->DepthSprite, theme->DepthColor, -12);
        DecorativeSurface("WindowSurface", panelObject, theme->PanelSprite, theme->PanelColor, 0);
    }
    if (theme->PanelCornerSprite)
        DecorativeSurface("CornerAccents", panelObject, theme->PanelCornerSprite, theme->PanelCornerColor, 0);
    BuildHeader();
    headerSpacingRoot = CreateSpacer("HeaderContentSpacing", panelObject);
    BuildBody();
    buttonsSpacingRoot = CreateSpacer("ContentButtonsSpacing", panelObject);

    // Both rows start inactive; BuildButtons switches on the one it fills. Buttons stretch over
    // the width only when the theme sets no maximum for them.
    auto prepareRow = [&](const Ref<LineLayout>& row, float spacing) {
        row->SetSpacing(spacing);
        row->SetChildAlignment(Alignment::Center);
        row->SetExpands(theme->ButtonMaxWidth <= 0, false);
        row->object->SetActive(false);
        return RectTransform::Of(*row->object);
    };
    // The background of a button reaches beyond its place by half the extra width on each side.
    buttonsHorizontalRoot = prepareRow(CreateUIObject<RowLayout>("ButtonsHorizontal", panelObject)->Get<RowLayout>(),
                                       std::max(theme->ButtonSpacing, theme->ButtonExtraWidth));
    buttonsVerticalRoot = prepareRow(CreateUIObject<ColumnLayout>("ButtonsVertical", panelObject)->Get<ColumnLayout>(),
                                     theme->ButtonSpacing);
    BuildCloseButton();
}

void DialogView::BuildHeader() {
    Ref<Object> header = CreateUIObject<ColumnLayout, LayoutElement>("Header", panel->object);
    headerRoot = RectTransform::Of(*header);
    Ref<ColumnLayout> layout = header->Get<ColumnLayout>();
    layout->SetSpacing(4);
    layout->SetPadding({0, RoundToInt(theme->HeaderCloseReserve), 0, 0});
    layout->SetChildAlignment(Alignment::Center);
    layout->SetExpands(true, false);
    // A minimum of 0 leaves the header as high as its texts; RefreshPreferredSize fixes the height
    // later in any case.
    if (theme->HeaderMinHeight > 0) header->Get<LayoutElement>()->SetMinimum(Axis::Y, theme->HeaderMinHeight);

    titleText =
        CreateText("Title", header, theme->Font, theme->TitleFontSize, theme->TitleColor, theme->TitleAlignment);
    StyleTitle();
    subtitleText =
        CreateText("Subtitle", header, theme->Font, theme->SubtitleFontSize, theme->SubtitleColor, Alignment::Center);
}

void DialogView::StyleTitle() {
    titleText->SetBold(theme->TitleBold);
    titleText->SetUpperCase(theme->TitleUpperCase);
    // The title's own material goes before the general one; with neither, the label keeps its
    // present look.
    const Ref<Material>& look = theme->TitleMaterial ? theme->TitleMaterial : theme->DisplayMaterial;
    if (look) titleText->SetMaterial(look);
}

Ref<Object> DialogView::CreateSpacer(const std::string& name, Ref<Object> parent) {
    Ref<Object> spacer = CreateUIObject<LayoutElement>(name, parent);
    // Hidden at first, since it depends on the neighbours whether a gap is wanted;
    // RefreshBlockSpacers decides that.
    ConfigureSpacer(spacer, false, 0);
    spacer->Get<LayoutElement>()->SetFlexible(Axis::Y, 0);
    return spacer;
}

void DialogView::ConfigureSpacer(const Ref<Object>& spacer, bool visible, float height) {
    height = std::max(0.0f, height);
    // Minimum and preferred height are the same, so the gap neither shrinks nor grows with the
    // panel.
    spacer->Get<LayoutElement>()->SetMinimum(Axis::Y, height);
    spacer->Get<LayoutElement>()->SetPreferred(Axis::Y, height);
    // A gap without height is switched off altogether, so that it does not count as a child of the
    // column.
    spacer->SetActive(visible && height > 0);
}

// Three nested objects: the scroll view takes a place in the panel's column, the viewport cuts off
// what reaches beyond it, and the content moves inside.
void DialogView::BuildBody() {
    Ref<Object> scroll = CreateUIObject<ScrollView, LayoutElement>("ContentScroll", panel->object);
    contentScrollLayout = scroll->Get<LayoutElement>();
    contentScrollLayout->SetFlexible(Axis::Y, 0);
    // 40 is a lower bound that CalculateContentPreferredHeight keeps as well; the preferred height
    // is replaced as soon as the content has been measured.
    contentScrollLayout->SetMinimum(Axis::Y, 40);
    contentScrollLayout->SetPreferred(Axis::Y, 40);

    Ref<Object> viewport = CreateUIObject<Picture, RectMask>("Viewport", scroll);
    SetStretch(viewport);
    viewport->Get<Picture>()->SetAlpha(0.001f);   // catches drags

    Ref<Object> content = CreateUIObject<ColumnLayout, SizeFitter>("Content", viewport);
    contentRoot = RectTransform::Of(*content);
    // Fastened to the top edge over the full width with the pivot on top, so the content grows
    // downwards and its beginning stays in view.
    contentRoot->SetAnchors({0, 1}, {1, 1});
    contentRoot->SetPivot({0.5f, 1});
    contentRoot->SetSizeDelta({0, 0});
    contentLayout = content->Get<ColumnLayout>();
    contentLayout->SetSpacing(theme->SectionSpacing);
    contentLayout->SetChildAlignment(Alignment::Top);
    contentLayout->SetExpands(true, false);
    // The width comes from the viewport; only the height follows the content.
    content->Get<SizeFitter>()->Set(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);

    contentScrollRect = scroll->Get<ScrollView>();
    contentScrollRect->viewport = RectTransform::Of(*viewport);
    contentScrollRect->content = contentRoot;
    contentScrollRect->horizontal = false;
    contentScrollRect->vertical = true;
    contentScrollRect->movement = ScrollView::Movement::Clamped;
    contentScrollRect->sensitivity = 35;
}

// --- Close button

void DialogView::BuildCloseButton() {
    // A usable template in the theme replaces everything below.
    if (TryBuildCloseButtonFromPrefab()) return;
    closeButtonRoot = CreateUIObject<Picture, Button, LayoutElement>("CloseButton", panel->object);
    closeButtonRoot->Get<LayoutElement>()->SetIgnoresLayout(true);
    ConfigureCloseButtonRect(*RectTransform::Of(*closeButtonRoot), false);
    closeButton = closeButtonRoot->Get<Button>();
    closeButtonImage = closeButtonRoot->Get<Picture>();
    closeButton->SetTarget(closeButtonImage);
    closeButtonText = CreateText("X", closeButtonRoot, theme->Font, theme->CloseButtonFontSize,
                                 theme->CloseButtonTextColor, Alignment::Center);
    closeButtonText->SetText("X");
    closeButtonText->SetBold(true);
    SetStretch(closeButtonText->object);
    StyleGeneratedCloseButton();
    // Stays hidden until ConfigureCloseButton finds a request that wants it.
    closeButtonRoot->SetActive(false);
}

void DialogView::StyleGeneratedCloseButton() {
    ApplyOptionalSprite(closeButtonImage, theme->CloseButtonSprite);
    // Without a sprite the picture is left almost invisible rather than removed, since it is the
    // surface that takes the clicks around the X.
    closeButtonImage->SetColor(theme->CloseButtonSprite ? theme->CloseButtonColor : Color(1, 1, 1, 0.001f));
    closeButtonText->object->SetActive(!theme->CloseButtonSprite);
    closeButtonText->SetFontSize(theme->CloseButtonFontSize);
    closeButtonText->SetColor(theme->CloseButtonTextColor);
    if (theme->Font) closeButtonText->SetFont(theme->Font);
}

// Returns false if there is no template or it cannot be used, and nothing has been created by
// then, so the caller can go on with the generated button.
bool DialogView::TryBuildCloseButtonFromPrefab() {
    const Ref<Object>& prefab = theme->CloseButtonPrefab;
    if (!prefab) return false;
    if (!RectTransform::Of(*prefab) || !prefab->GetBelow<Button>(true)) {
        Log::Warning(
            "[Zorizudoz Urarodi] The close-button template needs a rectangle transform on its root and a button on the "
            "root or a child. "
            "The generated close button is used instead.",
            prefab.get());
        return false;
    }
    closeButtonRoot = Copy(prefab, panel->object);
    closeButtonRoot->name = "CloseButton";
    closeButton = closeButtonRoot->GetBelow<Button>(true);
    // Drops every handler that came with the template, so a click does just what
    // ConfigureCloseButton attaches.
    closeButton->clicked = {};
    // The template's button may have no target, so closeButtonImage can be null in this case, and
    // closeButtonText is not set at all. Styling is therefore left to the generated button.
    closeButtonImage = closeButton->Target() ? closeButton->Target()->object->Get<Picture>() : nullptr;
    closeButtonUsesPrefab = true;
    closeButtonRoot->GetOrAdd<LayoutElement>()->SetIgnoresLayout(true);
    ConfigureCloseButtonRect(*RectTransform::Of(*closeButtonRoot), true);
    closeButtonRoot->SetActive(false);
    return true;
}

void DialogView::ConfigureCloseButtonRect(RectTransform& closeRect, bool preservePrefabSize) {
    // The size is read before Pin changes the anchors it may depend on.
    Vector2 own = closeRect.Size();
    // The button is never smaller than a finger needs: a size of 32 with a minimum target of 44
    // gives a square of 44. A template keeps its own size unless one of its sides is 0.
    float side = std::max(theme->CloseButtonSize, theme->MinimumTouchTarget);
    // Fastened to the upper right corner, so negative margins move it inwards.
    closeRect.Pin({1, 1}, {-theme->CloseButtonMargin, -theme->CloseButtonMargin});
    closeRect.SetSizeDelta(preservePrefabSize && own.x > 0 && own.y > 0 ? own : Vector2(side, side));
}

void DialogView::ConfigureCloseButton(const DialogRequest& request) {
    if (!closeButton) return;
    closeButtonRoot->SetActive(request.ShowCloseButton);
    closeButton->SetInteractable(request.ShowCloseButton);
    // The view serves many requests, so the old handler goes first; otherwise one click would ask
    // to close several times.
    closeButton->clicked.RemoveAllCode();
    if (!request.ShowCloseButton) return;
    // Place and look are taken from the theme again, which may have changed since the button was
    // built.
    ConfigureCloseButtonRect(*RectTransform::Of(*closeButtonRoot), closeButtonUsesPrefab);
    if (!closeButtonUsesPrefab) StyleGeneratedCloseButton();
    closeButton->clicked.Add(this, [this] { RequestClose("", DialogCloseReason::CloseButton); });
}

// --- For each request

void DialogView::ConfigureHeader(const DialogRequest& request) {
    if (theme->Font) {
        titleText->SetFont(theme->Font);
        subtitleText->SetFont(theme->Font);
    }
    // Repeated for each request so that the title follows the theme's current settings.
    StyleTitle();
    titleText->SetText(request.Title);
    // An empty text is switched off, so it takes neither height nor spacing. With both empty the
    // whole header goes, and RefreshBlockSpacers drops the gap after it.
    titleText->object->SetActive(!request.Title.empty());
    subtitleText->SetText(request.Subtitle);
    subtitleText->object->SetActive(!request.Subtitle.empty());
    headerRoot->object->SetActive(!request.Title.empty() || !request.Subtitle.empty());
}

// Buttons side by side are equally wide and high, whatever they say.
void DialogView::EvenOut(RectTransform& row, Axis axis) {
    // The preferred sizes have to be up to date before they are compared.
    Layout::Rebuild(&row);
    float largest = 0;
    for (Object* button : row.object->Children()) {
        if (button->ActiveSelf()) largest = std::max(largest, Layout::Preferred(*RectTransform::Of(*button), axis));
    }
    for (Object* button : row.object->Children()) {
        Ref<LayoutElement> element = button->Get<LayoutElement>();
        // Buttons that want 80 and 120 both get 120. The width is set as a wish, which may still
        // be cut in a narrow row, the height as a minimum, so that no label loses its lines. Every
        // child needs a LayoutElement.
        axis == Axis::X ? element->SetPreferred(axis, largest) : element->SetMinimum(axis, largest);
    }
}

void DialogView::BuildButtons(const DialogRequest& request) {
    // Both rows are emptied because the last request may have used the other one.
    ClearChildren(buttonsHorizontalRoot->object);
    ClearChildren(buttonsVerticalRoot->object);
    std::vector<Shared<DialogButtonSpec>> buttons;
    // Empty entries are dropped before counting, so they influence neither the direction nor the
    // rule for a single button.
    std::copy_if(request.Buttons.begin(), request.Buttons.end(), std::back_inserter(buttons),
                 [](const auto& spec) { return static_cast<bool>(spec); });

    // Automatic means side by side for up to two buttons and a column from three on.
    bool vertical = request.ButtonLayout == DialogButtonLayout::Vertical ||
                    (request.ButtonLayout == DialogButtonLayout::Auto && buttons.size() > 2);
    buttonsHorizontalRoot->object->SetActive(!buttons.empty() && !vertical);
    buttonsVerticalRoot->object->SetActive(!buttons.empty() && vertical);
    // A single button can be kept as wide as its label; then the row must not stretch it, even if
    // the theme sets no maximum width.
    bool fitSingle = theme->FitSingleButtonToContent && buttons.size() == 1;
    bool expands = !fitSingle && theme->ButtonMaxWidth <= 0;
    for (const Ref<RectTransform>& row : {buttonsHorizontalRoot, buttonsVerticalRoot})
        row->object->Get<LineLayout>()->SetExpands(expands, false);

    for (const Shared<DialogButtonSpec>& spec : buttons) {
        Ref<Object> row = vertical ? buttonsVerticalRoot->object : buttonsHorizontalRoot->object;
        Ref<DialogButtonView> view = DialogButtonView::Create(row, theme, spec, ActionOf(spec));
        if (fitSingle) view->FitWidthToContent(*theme);
        RegisterActionButton(*spec, view);
    }
    // Equal widths are needed only where the buttons share out the row; in a column each has the
    // full width anyway.
    if (expands && !vertical) EvenOut(*buttonsHorizontalRoot, Axis::X);
    // Comes after the rows have been switched, since the gaps depend on which of them is active.
    RefreshBlockSpacers();
}

// A gap belongs between two visible blocks and nowhere else. With a header and buttons but no
// body, only the first gap shows. CalculateVisiblePanelHeight adds the same gaps by the same
// conditions, so change both together.
void DialogView::RefreshBlockSpacers() {
    bool header = headerRoot->object->ActiveSelf(), body = contentScrollRect->object->ActiveSelf();
    bool buttons = buttonsHorizontalRoot->object->ActiveSelf() || buttonsVerticalRoot->object->ActiveSelf();
    ConfigureSpacer(headerSpacingRoot, header && (body || buttons), theme->HeaderContentSpacing);
    ConfigureSpacer(buttonsSpacingRoot, body && buttons, theme->SectionSpacing);
}

void DialogView::ApplyPresentation(const DialogRequest& request) {
    ApplyOptionalSprite(panelImage, request.CompactHeight && theme->CompactPanelSprite ? theme->CompactPanelSprite
                                                                                       : theme->PanelSprite);
    // CurrentPanelPadding looks at currentRequest, so that must be the request passed in here.
    panelLayout->SetPadding(Padding(RoundToInt(CurrentPanelPadding())));
    // A card has no backdrop, sizer or placement; the group that holds it takes care of those.
    if (embedded) return;
    // A hidden backdrop is made transparent, not inactive, because whether it holds back clicks is
    // a separate choice of the request.
    backdropImage->SetColor(request.ShowBackdrop ? theme->BackdropColor : Color(0, 0, 0, 0));
    backdropCanvasGroup->SetInteractable(request.BlockRaycasts);
    backdropCanvasGroup->SetBlocksPointers(request.BlockRaycasts);
    panelSizer->MinimumHeight = MinimumPanelHeight();
    bool top = request.Placement == DialogPlacement::Top;
    // At the top, the anchor and pivot are on the upper edge and the offset moves the panel down;
    // a negative offset counts as 0.
    panel->Pin({0.5f, top ? 1 : 0.5f}, {0, top ? -std::max(0.0f, request.PlacementOffset) : 0});
}

void DialogView::ConfigureContentScrolling(const DialogRequest& request, bool resetPosition) {
    contentScrollRect->horizontal = false;
    // Gliding on is switched off together with scrolling, so content that must not scroll does not
    // drift either.
    contentScrollRect->vertical = contentScrollRect->inertia = request.AllowContentScrolling;
    // Without a reset the reader keeps the place when the content is refreshed.
    if (resetPosition) contentRoot->SetAnchoredPosition({0, 0});
}

// --- Sizes

void DialogView::RefreshEmbeddedLayout() {
    // Called by the group on its cards once they have a place. An inactive card is skipped, as
    // there is no layout to measure.
    if (embedded && currentRequest && object->Active()) RefreshPreferredSize();
}

// Settles the width first, because the height of wrapped text depends on it, then header and
// buttons, and last the body, which takes what is left to decide. Each step rebuilds the layout
// before the next one measures.
void DialogView::RefreshPreferredSize() {
    Canvas::FollowScreens();
    if (safeArea) settledRoom = safeArea->Size();
    // Inactive parts are left out. The panel comes last, so it works with the new sizes of its
    // parts.
    auto rebuildAll = [&] {
        for (const Ref<RectTransform>& part :
             {headerRoot, contentRoot, buttonsHorizontalRoot, buttonsVerticalRoot, panel}) {
            if (part->object->ActiveSelf()) Layout::Rebuild(part);
        }
    };
    auto useWidth = [&](float width) {
        if (embedded) {
            embeddedLayout->SetPreferred(Axis::X, width);
            panel->SetSize(Axis::X, width);
        } else {
            panelSizer->PreferredWidth = width;
            panelSizer->Refresh();
        }
        // Hands the new width down to the parts, which rebuildAll then lays out within it.
        Layout::Rebuild(panel);
        rebuildAll();
    };

    bool fits = currentRequest && currentRequest->FitContent;
    if (embedded) {
        // Takes back the height of the previous run, so that it does not influence the new
        // measurement.
        embeddedLayout->SetPreferred(Axis::Y, -1);
        embeddedLayout->SetMinimum(Axis::X, 200);
        embeddedLayout->SetFlexible(Axis::X, 0);
    }
    // When fitting to the content, the panel is first made as wide as allowed, so that texts break
    // as little as possible. Only then does WantedWidth show how much of it they need.
    useWidth(fits ? std::max(theme->FitContentMinWidth, theme->FitContentMaxWidth) : theme->DialogWidth);
    if (fits) useWidth(WantedWidth());

    // Where the screen is too low, the body gives way, not the title and the buttons.
    headerRoot->object->Get<LayoutElement>()->SetMinimum(Axis::Y, -1);
    float header = std::max(theme->HeaderMinHeight, Layout::Preferred(*headerRoot, Axis::Y));
    headerRoot->object->Get<LayoutElement>()->SetMinimum(Axis::Y, header);
    for (const Ref<Button>& button : actionButtonOrder) button->object->Get<DialogButtonView>()->KeepHeight(*theme);
    // Heights are evened out only now, since a label may break into more lines at the final width.
    if (buttonsHorizontalRoot->object->ActiveSelf()) EvenOut(*buttonsHorizontalRoot, Axis::Y);

    float height = CalculateContentPreferredHeight();
    // A body that scrolls gets at most 62 percent of the highest dialog, but the limit is not
    // below 160: a maximum of 700 allows 434, one of 200 still 160. Without scrolling the body
    // keeps its full height, as the rest could not be reached.
    if (!currentRequest || currentRequest->AllowContentScrolling)
        height = std::min(height, std::max(160.0f, 0.62f * theme->DialogMaxHeight));
    contentScrollLayout->SetPreferred(Axis::Y, height);
    Layout::Rebuild(panel);
    float visible = CalculateVisiblePanelHeight(), minimum = MinimumPanelHeight();
    if (embedded) {
        embeddedLayout->SetPreferred(Axis::Y, visible);
        // A card that is lower than the theme's minimum is not forced up to it; the standalone
        // panel below is.
        embeddedLayout->SetMinimum(Axis::Y, std::min(visible, minimum));
        embeddedLayout->SetFlexible(Axis::Y, 0);
    } else {
        panelSizer->PreferredHeight = std::max(minimum, visible);
        panelSizer->Refresh();
    }
    Layout::Rebuild(panel);
}

// Needs a currentRequest; RefreshPreferredSize asks only when there is one that fits its content.
float DialogView::WantedWidth() const {
    // The lower bound is held under the maximum, and the upper one is not below it, so the range
    // for Clamp is valid even if the theme's values are in the wrong order.
    float lower =
        std::max(1.0f, std::min(currentRequest->CompactHeight ? theme->CompactMinWidth : theme->FitContentMinWidth,
                                theme->FitContentMaxWidth));
    float upper = std::max(lower, std::max(theme->FitContentMinWidth, theme->FitContentMaxWidth));
    float wanted = 0;
    auto ask = [&](const Ref<RectTransform>& part, bool shown) {
        if (shown) wanted = std::max(wanted, Layout::Preferred(*part, Axis::X));
    };
    ask(headerRoot, headerRoot->object->ActiveSelf());
    ask(contentRoot, contentScrollRect->object->ActiveSelf());
    ask(buttonsHorizontalRoot, buttonsHorizontalRoot->object->ActiveSelf());
    ask(buttonsVerticalRoot, buttonsVerticalRoot->object->ActiveSelf());
    // With limits of 300 and 600 and a padding of 24, a widest part of 400 gives 448, and one of
    // 700 is held at 600.
    return Clamp(wanted + 2 * CurrentPanelPadding(), lower, upper);
}

float DialogView::CalculateContentPreferredHeight() const {
    Layout::Rebuild(contentRoot);
    const Padding& padding = contentLayout->GetPadding();
    float sum = static_cast<float>(padding.top + padding.bottom);
    int count = 0;
    for (Object* child : contentRoot->object->Children()) {
        RectTransform* rect = RectTransform::Of(*child);
        if (!rect || !child->ActiveSelf()) continue;
        float height = Layout::Preferred(*rect, Axis::Y);
        // A child that states no preferred height is counted with the size it has.
        if (height <= 0.01f) height = std::fabs(rect->Size().y);
        // Children without height add no spacing either: heights of 30, 0 and 50 with a spacing of
        // 10 and no padding give 90.
        if (height <= 0.01f) continue;
        sum += height;
        ++count;
    }
    return std::max(40.0f, sum + theme->SectionSpacing * static_cast<float>(std::max(count - 1, 0)));
}

// Adds up the visible blocks, and has to match what the column really lays out. Padding 24, header
// 40, body 100, buttons 48 and gaps of 12 and 16 make 264. The theme's maximum limits the result.
float DialogView::CalculateVisiblePanelHeight() const {
    bool header = headerRoot->object->ActiveSelf(), body = contentScrollRect->object->ActiveSelf();
    bool across = buttonsHorizontalRoot->object->ActiveSelf(), column = buttonsVerticalRoot->object->ActiveSelf();
    float height = 2 * CurrentPanelPadding();
    if (header) height += Layout::Preferred(*headerRoot, Axis::Y);
    if (body) height += Layout::Preferred(*RectTransform::Of(*contentScrollRect->object), Axis::Y);
    // BuildButtons activates at most one of the two rows, so one height is enough.
    if (across || column) height += Layout::Preferred(across ? *buttonsHorizontalRoot : *buttonsVerticalRoot, Axis::Y);
    if (header && (body || across || column)) height += std::max(0.0f, theme->HeaderContentSpacing);
    if (body && (across || column)) height += std::max(0.0f, theme->SectionSpacing);
    return Clamp(height, 1, std::max(1.0f, theme->DialogMaxHeight));
}

// Without a request the normal values of the theme hold, here and in MinimumPanelHeight. Layout
// and height calculation both use this value, so they agree on the padding.
float DialogView::CurrentPanelPadding() const {
    return std::max(0.0f,
                    currentRequest && currentRequest->CompactHeight ? theme->CompactPadding : theme->DialogPadding);
}

// At least 1, so that a theme without a minimum still gives a panel with a size.
float DialogView::MinimumPanelHeight() const {
    return std::max(1.0f,
                    currentRequest && currentRequest->CompactHeight ? theme->CompactMinHeight : theme->DialogMinHeight);
}
