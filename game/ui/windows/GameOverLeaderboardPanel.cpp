/*
 * Builds a small score panel above the continue button and animates it in. Create makes the whole
 * tree of objects at once, transparent and at a scale of 0.55, and has AddScore fill in the texts;
 * nothing can be seen until Reveal starts its tweens. With a new best the reveal has two acts:
 * first the title stands alone, then ShowNewBest moves it up and lets the subtitle appear under
 * it. The world rank comes separately and rewrites nothing but the subtitle's text. The tweens and
 * the wait run in real time, so a slowed game doesn't hold them up.
 */
#include "game/ui/windows/GameOverLeaderboardPanel.h"

#include <utility>

#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/object/Asset.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/AudioEvent_.h"

DESCRIBE(GameOverLeaderboardPanel)

static constexpr Vector2 PanelSize{660, 128};
static constexpr Color Yellow{1, 0.82f, 0.24f, 1}, Cream{0.99f, 0.95f, 0.89f, 1}, Muted{0.84f, 0.8f, 0.95f, 1}, Background{0.23f, 0.18f, 0.45f, 1};

Ref<GameOverLeaderboardPanel> GameOverLeaderboardPanel::Create(Ref<RectTransform> parent, Ref<RectTransform> continueButton, Ref<Sprite> frameSprite,
                                                               Ref<Label> textTemplate, const LeaderboardResult& result) {
    Ref<RectTransform> place = RectTransform::Create("LeaderboardResults", parent->object);
    place->SetSizeDelta(PanelSize);
    place->SetAnchoredPosition({0, -200});
    place->object->SetLocalScale(0.55f);
    place->object->SetSiblingIndex(continueButton->object->SiblingIndex());   // below the button
    constexpr float Down = 175;   // canvas units; from the start, or the button would slip from under his finger
    continueButton->SetAnchoredPosition(continueButton->AnchoredPosition() - Vector2(0, Down));

    Ref<Picture> ground = place->object->Add<Picture>();
    ground->SetSprite(Assets::Find<Sprite>("interface/panel"));
    ground->SetMode(Picture::Mode::Sliced);
    ground->SetColor(Background);
    ground->pointerTarget = false;
    Ref<RectTransform> frame = RectTransform::Create("PurpleFrame", place->object);
    frame->Stretch();
    Ref<Picture> line = frame->object->Add<Picture>();
    line->SetSprite(frameSprite);
    line->SetMode(Picture::Mode::Sliced);
    line->pointerTarget = false;

    Ref<GameOverLeaderboardPanel> panel = place->object->Add<GameOverLeaderboardPanel>();
    // AddScore and BestText read this copy, so it must be set before AddScore is called below.
    panel->result = result;
    panel->canvasGroup = place->object->Add<OpacityGroup>();
    panel->canvasGroup->SetAlpha(0);
    panel->canvasGroup->SetInteractable(false);
    // The panel is only looked at: neither the group nor its pictures and labels take pointers,
    // which leaves them to what lies around it.
    panel->canvasGroup->SetBlocksPointers(false);
    panel->AddScore(textTemplate);
    return panel;
}

// Places the icon at the left, the title over the subtitle beside it, and the number at the right
// edge. The texts begin at x 112, clear of the icon's 14 + 80 = 94.
void GameOverLeaderboardPanel::AddScore(const Ref<Label>& textTemplate) {
    Ref<RectTransform> column = RectTransform::Create("Beastwatch", object);
    column->SetSizeDelta({622, 110});
    auto text = [&](const char* name, Vector2 corner, Vector2 position, Vector2 size, float fontSize, Color color, Alignment alignment, std::string shown) {
        Ref<RectTransform> place = RectTransform::Create(name, column->object);
        place->Pin(corner, position);
        place->SetSizeDelta(size);
        Ref<Label> label = place->object->Add<Label>();
        // Only the font comes from the template; size and colour are given by each call. Without a
        // template the label keeps its default font.
        if (textTemplate) label->SetFont(textTemplate->GetFont());
        label->SetFontSize(fontSize);
        label->SetColor(color);
        label->SetAlignment(alignment);
        label->SetWrap(false);
        label->SetText(std::move(shown));
        label->pointerTarget = false;
        return label;
    };
    Ref<RectTransform> icon = RectTransform::Create("Icon", column->object);
    icon->Pin({0, 0.5f}, {14, 0});
    icon->SetSizeDelta({80, 80});
    Ref<Picture> skull = icon->object->Add<Picture>();
    skull->SetSprite(Assets::Find<Sprite>("icons/skull"));
    skull->SetKeepsAspect(true);
    skull->pointerTarget = false;
    using enum Alignment;
    title = text("Title", {0, 1}, {112, -14}, {360, 46}, 36, Cream, Left, Language::Text("Leaderboard/Beastwatch"));
    text("Value", {1, 0.5f}, {-12, 0}, {130, 72}, 60, Yellow, Center, std::to_string(result.ExpeditionKills));
    bool best = result.BeastwatchNewBest;
    // A new best is already yellow but has alpha 0, so ShowNewBest needs to raise only the alpha.
    // An older best is muted and appears together with the panel.
    subtitle = text("Subtitle", {0, 0}, {112, 14}, {360, 34}, 28, best ? Yellow.WithAlpha(0) : Muted, Left, BestText());
    if (!best) return;
    // The size from which ShowNewBest lets it grow to 1.
    subtitle->object->SetLocalScale(0.45f);
    title->Rectangle().SetAnchoredPosition({112, -32});   // alone until then
}

// With a best of 57 this gives the translated "Best" and ": 57". A new best gets no number here,
// because the big one at the right is this run's count.
std::string GameOverLeaderboardPanel::BestText() const {
    return result.BeastwatchNewBest ? Language::Text("Leaderboard/NewBest") : Language::Text("Leaderboard/Best") + ": " + std::to_string(result.BeastwatchBest);
}

void GameOverLeaderboardPanel::Reveal(Ref<AudioEvent_> revealSound, Ref<AudioEvent_> newBestSound) {
    constexpr float NewBestRevealDelay = 1;   // s
    // Sets the flag and tests its old value in one step, so a second call starts neither the
    // sounds nor the tweens again.
    if (std::exchange(revealed, true)) return;
    if (revealSound) revealSound->Play(1, 0.9f);
    Tweens::To(canvasGroup, [group = canvasGroup] { return group->Alpha(); }, [group = canvasGroup](float now) { group->SetAlpha(now); }, 1, 0.18f).SetRealTime();
    Tweens::Scale(object, 1, 0.38f).SetEase(Ease::OutBack).SetRealTime().OnComplete([panel = object] { Tweens::PunchScale(panel, Vector3(0.075f, 0.075f), 0.28f, 7, 0.65f).SetRealTime(); });
    // The wait counts from the start of Reveal. The panel has grown after 0.38 s and its punch
    // ends at 0.66 s, so at 1 s the new best comes onto a panel at rest.
    if (result.BeastwatchNewBest) Tweens::Wait(NewBestRevealDelay, [this, newBestSound] { ShowNewBest(newBestSound); }).SetTarget(this).SetRealTime();
}

void GameOverLeaderboardPanel::ShowNewBest(const Ref<AudioEvent_>& sound) {
    if (sound) sound->Play(1, 1);
    // Up by 18 units from -32, to the place AddScore first gave it, which frees the line below for
    // the subtitle.
    title->Rectangle().SetAnchoredPosition({112, -14});
    Tweens::To(subtitle, [text = subtitle] { return text->GetColor().a; }, [text = subtitle](float now) { text->SetAlpha(now); }, 1, 0.12f).SetRealTime();
    Tweens::Scale(subtitle->object, 1, 0.3f).SetEase(Ease::OutBack).SetRealTime().OnComplete([text = subtitle->object] {
        Tweens::PunchScale(text, Vector3(0.22f, 0.22f), 0.38f, 9, 0.65f).SetRealTime();
    });
}

// No rank counts as 0, and a rank of 0 or less leaves the subtitle as it is. The text is built
// anew from BestText, so a second call replaces the rank instead of adding another. It doesn't
// touch the alpha: a rank that arrives before ShowNewBest stays hidden until then.
void GameOverLeaderboardPanel::SetBeastwatchWorldRank(std::optional<int64_t> rank) {
    if (rank.value_or(0) > 0 && subtitle) subtitle->SetText(BestText() + "  •  " + Language::Text("Leaderboard/World") + " #" + std::to_string(*rank));
}
