/*
 * Holds the state and the events that tutorials work with. Flags and counters keep a player's
 * progress, which SetFtueFlagAction and ModifyFtueCounterAction change. Events from the enum are
 * raised by FtueTriggerAction, which can also name a triggerable.
 */
namespace Kestrine.Model.Tutorials;

/// <summary>
/// Keep the existing numbers when you add or reorder events, or data that holds a number would mean
/// another event. The highest in use is 37.
/// </summary>
public enum FtueTriggerEventType : short
{
    NA = 0,
    OnAfterSessionStarted = 1,
    OnMainMenuActive = 2,
    OnBeforeGotoRhythmGame = 3,
    OnBeforeRhythmGameStarts = 4,
    OnBeforeMedalMilestoneShown = 5,
    OnBeforeGotoMainMenu = 6,
    OnSongCollectionClosed = 7,
    /// <summary>
    /// A placeholder name, like number 30: a new event can take the number once no data uses it.
    /// </summary>
    pleaseReuseMe3 = 8,
    OnMedalGained = 9,
    OnGachaBoxOpeningDialogClosed = 10,
    OnFriendAdded = 11,
    OnRhythmGameIntroActive = 12,
    OnContinueSongDialogClosed = 13,
    OnRhythmGameResultFinished = 14,
    OnCampaignBoxReadyToClaim = 15,
    OnShopMenuActive = 16,
    OnBeforeContinueButtonOnResultFlow = 17,
    OnBeforeCashFlyInToRecordBox = 18,
    OnAfterFreeShopItemBought = 19,
    OnBeforeSongResultsShown = 20,
    OnSongCollectionOpened = 21,
    OnSongSelected = 22,
    OnCampaignBoxStartedOpening = 23,
    OnCampaignBoxNoProgressShown = 24,
    OnBeforeFtueSongSelect = 25,
    OnWishlistLikeSkipped = 26,
    OnWishlistCountChanged = 27,
    OnCampaignBoxClaimed = 28,
    OnAfterBeatCoinsOnResultFlow = 29,
    pleaseReuseMe2 = 30,
    OnTriggerableClicked = 31,
    OnShowdownJoined = 32,
    OnTriggerableEntered = 33,
    OnTriggerableLeft = 34,
    OnTriggerableTransitionIn = 35,
    OnShuffleForward = 36,
    OnHomescreenIdleForOneSecond = 37,
}

[Record]
public partial class FtueFlag : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
    [F(3)] public bool Value;
    /// <summary>The flag's value after the player has skipped the tutorial.</summary>
    [F(4)] public bool FtueSkippedValue;
    /// <summary>Whether the flag is reset when the game is closed.</summary>
    [F(5)] public bool PerSessionClientOnly;
}

[Record]
public partial class FtueCounter : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
    [F(3)] public int value;
    /// <summary>
    /// The counterpart of a flag's FtueSkippedValue: the count after the player has skipped the
    /// tutorial.
    /// </summary>
    [F(4)] public int ftueSkippedValue;
}

[Record]
public partial class FtueTriggerableTemplate : TesselItem
{
    /// <summary>
    /// A string, unlike the numeric ids of flags and counters, and there is no separate idLabel.
    /// </summary>
    [F(1, Always)] public string id;
}
