/*
 * Defines the audio states of the application and the menu, and the two lookups that
 * KestrineAudioState uses to change menu states. Of turns a main menu state into an audio state,
 * and TriggersOf then gives the triggers to post on entering and leaving it.
 */
namespace Kestrine.Game.Sound;

public enum eAppFlowState { None = 0, CompanyLogo = 1, LoadingTitle = 2, Loading = 3, Frontend = 4, InGame = 5 }

public enum eMenuAudioSubFlowState
{
    None = 0,
    PlayTab = 1,
    ShopTab = 2,
    Gacha = 3,
    LeaderboardTab = 4,
    EventsTab = 5,
    SocialTab = 6,
    FtueOpener = 7,
    GachaClaimed = 8,
    LiveOpsLeaderboardEventResults = 9,
    LiveOpsEventWheel = 10,
    CustomisationsTab = 11,
    LiveOpsTotaliserScreen = 12,
}

public readonly record struct KestrineAudioStateMenuSubFlowChangedEvent(eMenuAudioSubFlowState State)
{
    /// <summary>
    /// True for the events tab alone, so a listener can tell from the signal that the music stops
    /// there.
    /// </summary>
    public bool MenuAudioSubFlowStateStopsMusicInWWise => State == eMenuAudioSubFlowState.EventsTab;
}

static class MenuAudioSubFlows
{
    /// <summary>
    /// Never returns the Gacha, GachaClaimed or LiveOps states. Those aren't main menu states, and
    /// are requested through KestrineAudioState instead.
    /// </summary>
    public static eMenuAudioSubFlowState Of(MainMenuState state) => state switch
    {
        MainMenuState.PlaySong => eMenuAudioSubFlowState.PlayTab,
        MainMenuState.Social => eMenuAudioSubFlowState.SocialTab,
        MainMenuState.Shop => eMenuAudioSubFlowState.ShopTab,
        MainMenuState.Events => eMenuAudioSubFlowState.EventsTab,
        MainMenuState.League => eMenuAudioSubFlowState.LeaderboardTab,
        MainMenuState.FtueOpener => eMenuAudioSubFlowState.FtueOpener,
        MainMenuState.Customisations => eMenuAudioSubFlowState.CustomisationsTab,
        _ => eMenuAudioSubFlowState.None,
    };

    /// <summary>
    /// A new audio state needs a case here. Without one it gets two nulls, and KestrineAudioState
    /// still fires them, because its HasTriggers leaves out only None and GachaClaimed.
    /// </summary>
    public static (AudioTrigger? Enter, AudioTrigger? Exit) TriggersOf(eMenuAudioSubFlowState state, AudioTemplate audio) => state switch
    {
        eMenuAudioSubFlowState.PlayTab => (audio.PlaySongFlowEnter, audio.PlaySongFlowExit),
        eMenuAudioSubFlowState.ShopTab => (audio.ShopFlowEnter, audio.ShopFlowExit),
        eMenuAudioSubFlowState.Gacha => (audio.GachaEnter, audio.GachaExit),
        eMenuAudioSubFlowState.LeaderboardTab => (audio.LeaderboardFlowEnter, audio.LeaderboardFlowExit),
        eMenuAudioSubFlowState.EventsTab => (audio.EventsFlowEnter, audio.EventsFlowExit),
        eMenuAudioSubFlowState.SocialTab => (audio.SocialHubFlowEnter, audio.SocialHubFlowExit),
        eMenuAudioSubFlowState.FtueOpener => (audio.FtueOpenerFlowEnter, audio.FtueOpenerFlowExit),
        eMenuAudioSubFlowState.LiveOpsLeaderboardEventResults =>
            (audio.LiveOpsLeaderboardEventResultsEnter, audio.LiveOpsLeaderboardEventResultsExit),
        eMenuAudioSubFlowState.LiveOpsEventWheel => (audio.LiveOpsEventWheelEnter, audio.LiveOpsEventWheelExit),
        eMenuAudioSubFlowState.CustomisationsTab => (audio.CustomisationsFlowEnter, audio.CustomisationsFlowExit),
        eMenuAudioSubFlowState.LiveOpsTotaliserScreen => (audio.LiveOpsTotaliserEventEnter, audio.LiveOpsTotaliserEventExit),
        _ => (null, null),
    };
}
