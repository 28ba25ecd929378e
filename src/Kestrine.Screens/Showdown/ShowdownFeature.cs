using Kestrine.Screens.Showdown;

[assembly: Feature<ShowdownFeature>]

namespace Kestrine.Screens.Showdown;

/// <summary>An hour among rivals: a room with a board, and a wheel of prizes for the tickets that a place there brings.</summary>
public sealed class ShowdownFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.BindSignal<SongLeaderboardOutOfDateEvent>();
        container.Bind<LiveOpsLeaderboardEventsClient>();
        container.Bind<LiveOpsLeaderboardEventNotificationsManager>();
    }

    public override void BindFrontend(DiVantorContainer container) => container.Bind<LiveOpsLeaderboardEventsFrontEnd>();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<SongLeaderboardEvent_LeaderboardDialog>("screens/showdown/leaderboard_dialog");
        screens.AddDialog<SongLeaderboardEvent_LeaderboardEndedDialog>("screens/showdown/leaderboard_ended_dialog");
        screens.AddDialog<SongLeaderboardEvent_InfoDialog>("screens/showdown/info_dialog");
        screens.AddDialog<SongLeaderboardEvent_BuySongDialog>("screens/showdown/buy_song_dialog");
        screens.AddDialog<SongLeaderboardEvent_OutOfAttemptsDialog>("screens/showdown/out_of_attempts_dialog");
    }
}
