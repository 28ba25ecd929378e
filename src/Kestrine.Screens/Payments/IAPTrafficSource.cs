namespace Kestrine.Screens.Payments;

/// <summary>Where the player was when they decided to pay money. The server receives the value's name.</summary>
public enum IAPTrafficSource
{
    Unknown = 0,
    Shop = 1,
    SkipBoxUnlock = 2,
    ForceBoxUnlock = 3,
    UnlimitedPlayPopup = 4,
    RhythmGameContinue = 5,
    RhythmGameContinueMoreBundles = 6,
    SeasonBuyLevelWithGems = 7,
    Season = 8,
    SongLeaderboardEvent_BuySong = 9,
    Season_Upsell = 10,
    TotaliserEvent_RefreshSongs = 11,
    TotaliserEvent_SwapSong = 12,
    TotaliserEvent_BuyBonusPoints = 13,
    DisableInterstitialAdsDialog = 14,
}
