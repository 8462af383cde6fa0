#pragma once

#include "engine/math/Color.h"
#include "game/creatures2d/Creatures2D.h"

class InkMesh2D;

// Draws mechs as armour, beams, pistons and joints, and the cannons of every creature. `line` is the colour of outlines;
// the aim may be none, then there is no head.
namespace MechSkinRenderer2D {

void Draw(InkMesh2D& ink, const ProceduralCreature2D& creature, const CreatureAim2D* aim, float alpha, Color line);
void DrawLegs(InkMesh2D& ink, const ProceduralCreature2D& creature, float alpha, bool near, Color fill, Color line);
void DrawHead(InkMesh2D& ink, const ProceduralCreature2D& creature, const CreatureAim2D* aim, Color line);
void DrawCannons(InkMesh2D& ink, const ProceduralCreature2D& creature, const CreatureAim2D* aim, Color line);

}
