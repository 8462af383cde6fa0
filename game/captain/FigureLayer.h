#pragma once

// The layers of the animator that captain and crew share: content/data/Animators/Captain.json.
namespace FigureLayer {

inline constexpr int Gun = 1;
inline constexpr int Face = 2;
inline constexpr int Work = 3;   // hands and what they hold

}
