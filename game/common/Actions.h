#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Event.h"
#include "game/common/goods/Zasoby.h"

class BoxLife;
class DungeonCrator;
class Lotnisko;
class MyResources;
class Object;
class Room;
class WeaponObject;
enum class MisionType : int;
enum class PlayerVoiceType : int;

// Moments of the game, for those who know nothing of each other. Most listeners add themselves when they become active
// and take themselves off when they become inactive; the lists live as long as the program.
struct Actions {
    static inline Event<> ShowNoPower;   // the shop's till has no power to draw
    static inline Event<bool> CzySklepJestCzynny;   // the player's shop was opened (true) or closed
    // a full save is about to be written; holders of state write it into the save record or their place record now
    static inline Event<> BeforeSaveZmienne;
    static inline Event<Vector3> PoruszamObiektemPriev;   // the building preview moved here
    static inline Event<bool> CzyMogePostawicObieckt;   // the building preview can (true) or cannot be placed
    static inline Event<const std::string&> NowaBudowalaPostawiona;   // a building of this template was placed on a planet
    static inline Event<Ref<Room>> NowaCzescStatkuPostawiona;   // this room was added to the player's ship
    static inline Event<> NaZbudowanieStatku;   // all spawned rooms of the ship were settled
    static inline Event<int> WrogZMieskiemZabity;   // a meat-carrying enemy died; so many are left on the planet
    static inline Event<> SprawdzNaCoMnieStac;   // amounts changed; re-check what the player can afford
    static inline Event<> PlayerGetHurth;   // the player took damage
    static inline Event<> UpdateInfoSciany;   // a room was built or moved; wall information is stale
    static inline Event<Vector3> CoinFlies;   // from this point of the world to the counter of coins
    static inline Event<const std::string&> Warn;   // the banner tells this at once
    static inline Event<Ref<Object>> CollectLoot;   // this pick-up was collected
    static inline Event<Vector3> DubbleTap;   // a double tap on the swipe-aim control, at this point of the world
    static inline Event<> OnGameIsBegin;   // a run begins
    static inline Event<> OnNewGamePlayIsStart;   // a trip begins: its first place is being loaded
    static inline Event<> WylaczBoundryImidiatly;   // drop the camera bounds at once
    static inline Event<> SetBoundry;   // apply the place's camera bounds
    static inline Event<> WylaczAllCameraBoundry;   // drop all camera bounds
    static inline Event<> ResetWhenGameOver;   // the run was closed; reset per-run state
    static inline Event<Ref<Object>> PlayerIsDead;   // the player died and left this corpse
    // a crew member fighting beside the player died: corpse, name
    static inline Event<Ref<Object>, const std::string&> PomocnikIsDead;
    static inline Event<> WyjscieZGamePlajuGry;   // play leaves the run and its place
    static inline Event<> WylaczSledzenieKamery;   // stop the camera's automatic target tracking
    static inline Event<> WlaczSledzenieKamery;   // resume the camera's automatic target tracking
    static inline Event<> CameraIsBack;   // with the captain; whoever else belongs into the picture joins him
    // spawn the place's enemies: at these points, stage, level
    static inline Event<std::vector<Ref<Object>>&, int, int> SpamujWrogow;
    static inline Event<std::vector<Ref<Object>>&, int, int> SpamujWrogowOutside;   // the same outside the ship
    static inline Event<> UsunZespamowanychWrogow;   // remove the enemies spawned for the place
    // the stage's finishing condition was met; the deciding enemy died here
    static inline Event<Vector3> TriggerLevelComplete;
    static inline Event<bool> ShowWeaponUI;   // show (true) or hide the weapon display
    static inline Event<> WlaczStateWalki;   // put the captain into the combat state
    static inline Event<> NextWeapon;   // select the next weapon
    static inline Event<Ref<WeaponObject>> ChangeWeapon;   // this weapon was selected
    static inline Event<int> ChangeAmmo;   // so much ammunition is left
    static inline Event<float> StartReload;   // reloading began and takes so many seconds
    static inline Event<> EndReload;   // reloading ended
    static inline Event<Ref<MyResources>, Zasoby::ItemType> ChangedItemsIlosc;   // an amount in this wallet changed
    static inline Event<int> NowyLewelRozpoczety;   // the level of this number started
    static inline Event<> TextLevelClear;   // show the level-clear text
    static inline Event<> ShipIsFullText;   // show the ship-full text
    // the visit is over; the pick-up ship is to collect the captain (hold full, time bar run out, battle finished)
    static inline Event<> OnShipIsFullEvent;
    static inline Event<> TextGameOver;   // show the game-over text
    static inline Event<Ref<Object>> WrogZabity;   // this enemy died
    static inline Event<> UpdateTextLevel;   // the level or stage number was changed by a developer button
    static inline Event<Ref<DungeonCrator>> CreateLootsInDungeon;   // a room-chain interior finished generating
    static inline Event<> WsiadlDoStatku;   // the captain boarded the lander
    static inline Event<> WysiadlZeStatku;   // the captain left the lander
    static inline Event<> GoToTheShip;   // a mission sends the captain back to the lander
    static inline Event<> NiechStatejOdleci;   // the lander with the captain aboard is to take off
    static inline Event<> NiechStatekPodleciPodPlayera;   // the ship is to come and pick up the player
    // a resource on the ship changed to this amount, the chest included
    static inline Event<Zasoby::ItemType, int> ZmianaResousowNaStatku;
    static inline Event<> OdlatujeStatkiem;   // the player leaves the place by ship
    static inline Event<Ref<Object>> ZasobZebranyPrzezPlayera;   // the player collected this resource
    static inline Event<Ref<Object>> ZasobZebranyPrzezStatek;   // this resource was pulled into the ship
    static inline Event<> WlaczAutoWsiadanieDoStatku;   // switch on automatic boarding
    static inline Event<bool> UIScenPrzejscie;   // the screen-transition cover goes on (true) or off
    static inline Event<PlayerVoiceType> PlayerVoice;   // play a voice line of the captain
    static inline Event<> WysadzStatek;   // blow up the ship of the place
    static inline Event<Ref<Lotnisko>> StatekLecNaLotnisko;   // the ship is to fly to this landing pad
    static inline Event<bool> KameraPostProcessing;   // building placement started (true) or stopped
    static inline Event<bool> WylaczSterowanieZajaca;   // the hero's controls were switched off (true) or on
    static inline Event<Cell> CellIsDestroy;   // a terrain cell was destroyed
    static inline Event<Cell> CellIsOdslonieta;   // a hidden terrain cell was uncovered
    static inline Event<Zasoby::ItemType, int> ZebranoTakieZasoby;   // so much of this was collected in a short while
    static inline Event<> DomZUchwytemStworzony;   // a house with an anchor handle was created
    static inline Event<Ref<Object>> KlientObsluzony;   // this shop customer was served
    static inline Event<Ref<Object>> PopchnijKolejke;   // move the queue on behind the customer just served
    static inline Event<> ResetAllDataPlanety;   // delete all saved data of the current planet
    static inline Event<> WszystkieMisjeWykonane;   // all missions of the place are done
    static inline Event<> OdjecieMineralowZPlanety;   // minerals were taken off the planet
    static inline Event<> UpdateInventory;   // the inventory changed
    static inline Event<> CzyJestEquipd;   // what is equipped changed
    static inline Event<> ObcaPlanetaWlaczona;   // an alien planet became active
    static inline Event<> StartSpamingWave;   // start the next enemy wave
    static inline Event<> StartSpamingWrogowScigajacych;   // start a wave of chasing enemies
    static inline Event<bool> CzyGotowyDoLatania;   // the lander became ready to fly (true) or not
    static inline Event<Ref<Room>> UsuwamTenPokoj;   // this room is being removed from the ship
    static inline Event<Ref<Room>> RoomKlikniety;   // this room was tapped
    static inline Event<> DragNaRoomie;   // a drag began on a room
    static inline Event<MisionType> MisjaWykonana;   // a mission of this kind was completed
    static inline Event<float> UpdateEnergi;   // the battery's charge changed to this
    static inline Event<int> StacMnieNaZbudowanie;   // so many new rooms are affordable
    static inline Event<int> StacMnieNaUpgradeStatku;   // so many ship upgrades are affordable
    static inline Event<int> StacMnieNaTeamUpgrades;   // so many team upgrades are affordable
    static inline Event<Color> ZmianaKoloruZiemi;   // this colour was chosen for the planet's ground
    static inline Event<> AlarmBroncieStatku;   // alarm: defend the ship
    static inline Event<> FinishObronaStatku;   // the defence of the ship ended
    static inline Event<> ZmianaJezyka;   // the interface language changed
    static inline Event<> ZmieniamKolorSwiataNaWyjscie;   // the world light colour was restored on leaving a lit area
    static inline Event<Ref<BoxLife>> OnScianaStatkuRozwalona;   // this wall segment of the ship was destroyed
};
