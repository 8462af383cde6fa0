#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/object/Object.h"
#include "engine/scene/Scene.h"

// Opens and closes one window, which is a scene on top of the others. Whether it is open is always asked of the loaded
// scenes. The scene name "Setings_UI" stands for the settings dialog.
class InGameUILoader : public Component {
public:
    std::string ScenName;
    bool fades = true;   // off for what lies over play: for a moment the world would be seen twice

    void LoadUI();   // nothing when it is open or on its way
    // Hands over the first T in the opened window, or none. False: refused, because it is open or on its way, and the
    // callback is never called.
    template <class T>
    bool LoadAndGetRootObj(std::function<void(Ref<T>)> OnLoadedTemp) {
        std::shared_ptr<SceneOperation> load = StartLoading();
        if (!load) return false;
        load->completed.Add([OnLoadedTemp](Scene* scene) {
            if (!scene || !scene->Loaded() || !OnLoadedTemp) return;
            Ref<T> found;
            for (const Ref<Object>& root : scene->Roots()) {
                if (!found) found = root->GetBelow<T>(true);
            }
            OnLoadedTemp(found);
        });
        return true;
    }
    void UnloadUI() { UnloadUI(nullptr); }
    void UnloadUI(std::function<void()> onUnloaded);   // called when it is gone; at once when it wasn't there

    bool CzyTakaScenaJestJuzWczytana() const;   // it is open
    bool CzyScenaJestNajwyzsza() const;         // and on top of all others
    static bool IsInFront(std::string_view scene);   // likewise, for a screen that is no window
    static bool AnyOnItsWay();                  // a window opens in a moment
    Ref<Object> ZwracamRootaWczytanejSceny() const;
    bool IsSettingsDialogTarget() const;
    bool IsLaboratoryResultScreen() const;      // the developers' lab never shows the game-over screen

private:
    std::shared_ptr<SceneOperation> StartLoading();
};
