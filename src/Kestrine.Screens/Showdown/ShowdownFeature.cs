/*
 * Registers the showdown's services and dialogs with the game. The client that keeps the room data
 * is bound for the session, while the front end, which injects that client and starts the player's
 * actions, is bound separately for the frontend. The dialogs' prefabs come from the game's
 * configuration, and the front end later requests the dialogs by type.
 */
using Kestrine.Screens.Showdown;

[assembly: Feature<ShowdownFeature>]

namespace Kestrine.Screens.Showdown;

/// <summary>
/// Adds showdowns: rooms in which the player competes with rivals for tickets. With these, they can win prizes on a wheel.
/// </summary>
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
        var settings = Config.GameConfig.LiveOpsLeaderboardEventSettings;
        screens.AddDialog<SongLeaderboardEvent_LeaderboardDialog>(
            settings.leaderboardDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        // The front end checks this setting and buySongDialog for null: without them it skips the
        // result, or goes on with the purchase directly.
        screens.AddDialog<SongLeaderboardEvent_LeaderboardEndedDialog>(settings.leaderboardEndedDialog);
        screens.AddDialog<SongLeaderboardEvent_InfoDialog>(settings.eventInfoDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SongLeaderboardEvent_BuySongDialog>(settings.buySongDialog);
        screens.AddDialog<SongLeaderboardEvent_OutOfAttemptsDialog>(
            settings.outOfAttemptsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
