#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Event.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/items/Zasoby.h"
#include "game/progress/MissionsManager.h"

class BoxLife;
class DungeonCrator;
class Lotnisko;
class MyResources;
class Object;
class Room;
class WeaponObject;

// The game-wide events. Any code raises them and listens to them; raising one that nobody hears does nothing. The lists
// live as long as the program, so components listen while they are active and take themselves off again.
struct Actions {
    static inline Event<> ShowNoPower;   // the shop's till has no power to draw
    static inline Event<bool> CzySklepJestCzynny;   // the player's shop was opened or closed
    // a full save is about to be written; holders of state write it into the save record or their place record now
    static inline Event<> BeforeSaveZmienne;
    static inline Event<Vector3> PoruszamObiektemPriev;   // the building preview moved
    static inline Event<bool> CzyMogePostawicObieckt;   // the building preview was tested for placement
    static inline Event<const std::string&> NowaBudowalaPostawiona;   // a building was placed on a planet
    static inline Event<Ref<Room>> NowaCzescStatkuPostawiona;   // a room was added to the player's ship
    static inline Event<> NaZbudowanieStatku;   // all spawned rooms of the ship were settled
    static inline Event<int> WrogZMieskiemZabity;   // a meat-carrying enemy died
    static inline Event<> SprawdzNaCoMnieStac;   // amounts changed; re-check what the player can afford
    static inline Event<> PlayerGetHurth;   // the player took damage
    static inline Event<> UpdateInfoSciany;   // a room was built or moved; wall information is stale
    static inline Event<Ref<Object>> CollectLoot;   // a pick-up was collected
    static inline Event<Vector3> DubbleTap;   // a double tap on the swipe-aim control
    static inline Event<> OnGameIsBegin;   // a run begins
    static inline Event<> OnNewGamePlayIsStart;   // a place is being loaded for play
    static inline Event<> WylaczBoundryImidiatly;   // drop the camera bounds at once
    static inline Event<> SetBoundry;   // apply the place's camera bounds
    static inline Event<> WylaczAllCameraBoundry;   // drop all camera bounds
    static inline Event<> ResetWhenGameOver;   // the run was closed; reset per-run state
    static inline Event<Ref<Object>> PlayerIsDead;   // the player died
    // a crew member fighting beside the player died
    static inline Event<Ref<Object>, const std::string&> PomocnikIsDead;
    static inline Event<> WyjscieZGamePlajuGry;   // play leaves the run and its place
    static inline Event<> WylaczSledzenieKamery;   // stop the camera's automatic target tracking
    static inline Event<> WlaczSledzenieKamery;   // resume the camera's automatic target tracking
    // spawn the place's enemies at these points
    static inline Event<std::vector<Ref<Object>>&, int, int> SpamujWrogow;
    // spawn enemies at the points outside the ship
    static inline Event<std::vector<Ref<Object>>&, int, int> SpamujWrogowOutside;
    static inline Event<> UsunZespamowanychWrogow;   // remove the enemies spawned for the place
    static inline Event<Vector3> TriggerLevelComplete;   // the stage's finishing condition was met
    static inline Event<bool> ShowWeaponUI;   // show or hide the weapon display
    static inline Event<> WlaczStateWalki;   // put the captain into the combat state
    static inline Event<> NextWeapon;   // select the next weapon
    static inline Event<Ref<WeaponObject>> ChangeWeapon;   // the selected weapon changed
    static inline Event<int> ChangeAmmo;   // the ammunition count changed
    static inline Event<float> StartReload;   // reloading began
    static inline Event<> EndReload;   // reloading ended
    static inline Event<Ref<MyResources>, Zasoby::ItemType> ChangedItemsIlosc;   // an amount in a wallet changed
    static inline Event<int> NowyLewelRozpoczety;   // a level started
    static inline Event<> TextLevelClear;   // show the level-clear text
    static inline Event<> ShipIsFullText;   // show the ship-full text
    // the visit is over; the pick-up ship is to collect the captain (hold full, time bar run out, battle finished)
    static inline Event<> OnShipIsFullEvent;
    static inline Event<> TextGameOver;   // show the game-over text
    static inline Event<Ref<Object>> WrogZabity;   // an enemy died
    static inline Event<> UpdateTextLevel;   // the level or stage number was changed by a developer button
    static inline Event<Ref<DungeonCrator>> CreateLootsInDungeon;   // a room-chain interior finished generating
    static inline Event<> WsiadlDoStatku;   // the captain boarded the lander
    static inline Event<> WysiadlZeStatku;   // the captain left the lander
    static inline Event<> GoToTheShip;   // a mission sends the captain back to the lander
    static inline Event<> NiechStatejOdleci;   // the lander with the captain aboard is to take off
    static inline Event<> NiechStatekPodleciPodPlayera;   // the ship is to come and pick up the player
    static inline Event<Zasoby::ItemType, int> ZmianaResousowNaStatku;   // a resource amount on the ship changed
    static inline Event<> OdlatujeStatkiem;   // the player leaves the place by ship
    static inline Event<Ref<Object>> ZasobZebranyPrzezPlayera;   // the player collected a resource
    static inline Event<Ref<Object>> ZasobZebranyPrzezStatek;   // a resource was pulled into the ship
    static inline Event<> WlaczAutoWsiadanieDoStatku;   // switch on automatic boarding
    static inline Event<bool> UIScenPrzejscie;   // the screen-transition cover
    static inline Event<PlayerVoiceManager::PlayerVoiceType> PlayerVoice;   // play a voice line of the captain
    static inline Event<> WysadzStatek;   // blow up the ship of the place
    static inline Event<Ref<Lotnisko>> StatekLecNaLotnisko;   // the ship is to fly to this landing pad
    static inline Event<bool> KameraPostProcessing;   // building placement started (true) or stopped (false)
    static inline Event<bool> WylaczSterowanieZajaca;   // the hero's controls were switched off (true) or on (false)
    static inline Event<Cell> CellIsDestroy;   // a terrain cell was destroyed
    static inline Event<Cell> CellIsOdslonieta;   // a hidden terrain cell was uncovered
    // the summary of a type collected during a short gathering window
    static inline Event<Zasoby::ItemType, int> ZebranoTakieZasoby;
    static inline Event<> DomZUchwytemStworzony;   // a house with an anchor handle was created
    static inline Event<Ref<Object>> KlientObsluzony;   // a shop customer was served
    static inline Event<Ref<Object>> PopchnijKolejke;   // move the customer queue on
    static inline Event<> ResetAllDataPlanety;   // delete all saved data of the current planet
    static inline Event<> WszystkieMisjeWykonane;   // all missions of the place are done
    static inline Event<> OdjecieMineralowZPlanety;   // minerals were taken off the planet
    static inline Event<> UpdateInventory;   // the inventory changed
    static inline Event<> CzyJestEquipd;   // what is equipped changed
    static inline Event<> ObcaPlanetaWlaczona;   // an alien planet became active
    static inline Event<> StartSpamingWave;   // start the next enemy wave
    static inline Event<> StartSpamingWrogowScigajacych;   // start a wave of chasing enemies
    static inline Event<bool> CzyGotowyDoLatania;   // the lander became ready to fly (true) or not (false)
    static inline Event<Ref<Room>> UsuwamTenPokoj;   // a room is being removed from the ship
    static inline Event<Ref<Room>> RoomKlikniety;   // a room was tapped
    static inline Event<> DragNaRoomie;   // a drag began on a room
    static inline Event<MissionsManager::MisionType> MisjaWykonana;   // a mission was completed
    static inline Event<float> UpdateEnergi;   // the battery charge changed
    static inline Event<int> StacMnieNaZbudowanie;   // affordability of new rooms
    static inline Event<int> StacMnieNaUpgradeStatku;   // affordability of ship upgrades
    static inline Event<int> StacMnieNaTeamUpgrades;   // affordability of team upgrades
    static inline Event<Color> ZmianaKoloruZiemi;   // the planet's ground colour was chosen
    static inline Event<> AlarmBroncieStatku;   // alarm: defend the ship
    static inline Event<> FinishObronaStatku;   // the defence of the ship ended
    static inline Event<> ZmianaJezyka;   // the interface language changed
    static inline Event<> ZmieniamKolorSwiataNaWyjscie;   // the world light colour was restored on leaving a lit area
    static inline Event<Ref<BoxLife>> OnScianaStatkuRozwalona;   // a wall segment of the ship was destroyed
};
