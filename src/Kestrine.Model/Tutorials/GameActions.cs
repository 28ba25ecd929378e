/*
 * Describes game actions as plain data: a common base record and two kinds of it, told apart by
 * the number in their Kind attribute. One kind carries the point at which to resume the game, the
 * other a profile switch and the state to give it. The classes hold only the operands, and
 * carrying an action out is left to whoever reads them.
 */
namespace Kestrine.Model.Tutorials;

/// <summary>
/// Each member has an explicit number, so members can be reordered or added without shifting the
/// others. The numbers have gaps, so a valid value can't be told by range alone.
/// </summary>
public enum ProfileSwitchType
{
    None = 0,
    TechnicalUnlocked = 3,
    CanRecieveCollabReward = 45,
    SeenWardrobeFilters = 46,
    CompletedTapFlickTutorial = 47,
    CompletedTapTutorial = 48,
    CompletedHoldTutorial = 49,
    CompletedHoldFlickTutorial = 50,
    CashJobsUnlocked = 51,
    SocialUnlocked = 52,
    StarGigsUnlocked = 53,
    CompletedCashGigTutorial = 54,
    PlayedCashJob = 55,
    BoughtFirstItem = 57,
    FirstGigSelectPlay = 59,
    FirstDressUpSelectTab = 60,
    FirstDressUpSelectDressUp = 61,
    FirstDressUpSelectPlay = 62,
    SecondDressUpSelectTab = 64,
    SecondDressUpSelectDressUp = 65,
    SecondDressUpBuyFirstItem = 66,
    SecondDressUpCantAffordItem = 67,
    CashGigSelectTab = 68,
    CashGigSelectPlay = 69,
    CollabRewardMeaning = 70,
    FirstCashGigOutroDialog = 71,
    RoosteringEnabled = 73,
    SecondCashGigSelectTab = 74,
    SecondCashGigSelectPlay = 75,
    CollabChangeToFollowersTab = 76,
    ComboBonusEnabled = 77,
    CashPoolEnabled = 78,
    CollabCollectFirstReward = 79,
    CollabExplanation = 80,
    CollabChangeToShowsTab = 81,
    CollabPlayGig = 82,
    CollabShowChoices = 83,
    CanUseCollabArtists = 84,
    TutorialInProgress = 85,
    SecondDressupFirstFilter = 86,
    InteractionSounds = 88,
    IntroduceStarRoad = 89,
    DoLevelUp = 90,
}

/// <summary>
/// Stored as a byte, so a new member needs a number from 0 to 255.
/// </summary>
public enum GameResumePoint : byte
{
    NA = 0,
    IntroTutorial = 1,
    SocialView = 5,
    StarRoadView = 6,
    EventsView = 7,
    CreateProfileView = 8,
    HomeView = 9,
}

[Family]
public partial class KestrineAction : TesselItem;

[Kind(2)]
public partial class SetGameResumePointAction : KestrineAction
{
    [F(1)] public GameResumePoint Point;
}

[Kind(3)]
public partial class SetProfileSwitchAction : KestrineAction
{
    [F(1)] public ProfileSwitchType Switch;
    [F(2)] public bool State;
}
