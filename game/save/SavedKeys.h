#pragma once

// Keys of the saved game that several files read or write. Whatever one file keeps for itself has its key there.
namespace SavedKeys {

inline constexpr const char* RunUnfinished = "RozgrywkaNieSkonczona";   // a trip is under way
inline constexpr const char* LastZone = "LastZone";   // area and place behind which the next trip begins
inline constexpr const char* LastSector = "LastSector";
inline constexpr const char* FellOnTheWay = "PadlWDrodze";   // the map has yet to tell that the trip begins anew
inline constexpr const char* TokenOfZone = "ZetonZeStrefy";   // the last zone whose building token he has found: it lies there once
inline constexpr const char* PlacesInThisArea = "NaIluStagachBylNaTymLewelu";   // visited so far
inline constexpr const char* CaptainsLife = "LifePlayera";   // at the last save of a trip
inline constexpr const char* FirstSale = "PierwszaSprzedaz";   // something was sold in his own shop
inline constexpr const char* AttacksWon = "KtoryToAtak";   // on the ship, in a row; kept with the ship
inline constexpr const char* FuelAboard = "PaliwoWStatku";
inline constexpr const char* ChosenWeapon = "ChosenWeapon";   // by his own hand; empty: none
inline constexpr const char* ControlType = "ActiveControlType";
inline constexpr const char* JoystickOnPhone = "AllowPhysJoystickMobile";
inline constexpr const char* OpeningBegun = "Tut1_Rozpoczety";
inline constexpr const char* OpeningDone = "Tu_LecPoZasobyDoNaprStatku";   // what the tutorials taught him
inline constexpr const char* LandingTaught = "Tut_NaPlaneciePierwszRaz";
inline constexpr const char* RepairsTaught = "Tu_NaprawaStatku";
inline constexpr const char* GunsTaught = "Tut_UpgradeStatku";
inline constexpr const char* CrewTaught = "Tut_TeamUI";

}
