/*
 * Fills the friends page with invented players. Build starts the game, waits for the home screen
 * and then schedules three steps: the page opens, the players arrive at 1.5 seconds, and a search
 * result follows at 2.5. Both batches go into SocialPlayers first and are then announced by a
 * signal. Derived scenes vary only the language and the names.
 */
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.Seasons;
using Kestrine.Screens.Home;
using Kestrine.Screens.News;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The friends page of a game with a server: requests, friends, and players found by a search.</summary>
public class Friends : GalleryScene
{
    protected virtual string? Language => null;
    protected virtual string[] Names => ["Zoë", "Mika", "Captain Thunderfoot", "Ana", "Ben", "Noor"];

    public override float Duration => 4;

    public override void Build()
    {
        // Set before the game starts, so that it begins with this end point.
        AppConfig.EndPointName = "peer";
        var session = GameStart.Begin();
        if (Language != null) Lang.Language = Language;
        var players = session.Resolve<SocialPlayers>()!;
        var seasons = session.Resolve<UserSeasons>()!;
        players.HasLoadedFriendsOnce = true;
        (session.Resolve<MyProfileTO>()!.name, session.Resolve<MyProfileTO>()!.nameUid) = ("Mo", 7);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Await(() => SceneObject.FindAll<PlaySongScreen>() is [var home, ..] && home.CanClose());
        At(0.05f, () => DiSceneContext.Current!.Container.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Friends));
        At(1.5f, () =>
        {
            // The index decides what each player shows. With six names, 0 and 1 have sent a
            // request, 2 has received one, and 3 to 5 are friends. Those at 1, 3 and 5 also have
            // the current season's premium look.
            for (var i = 0; i < Names.Length; i++)
            {
                var data = players.CreateMockPlayer("friend " + i);
                (data.name, data.nameUid) = (Names[i], i + 1);
                if (i % 2 == 1)
                    data.visuals!.premiumSeason = seasons.FindSeasonAtTimeWithoutRequirementChecks(seasons.ExecutionTimestampWithOffset);
                var player = players.UpdateOrCreatePlayer(data);
                (player.AreGameFriends, player.AreFacebookFriends, player.AreHarrowbyFriends) = (true, i >= 4, i == 5);
                player.ConnectionType = i < 2 ? SocialPlayerConnection.TheyRequested
                    : i < 3 ? SocialPlayerConnection.UserRequested
                    : SocialPlayerConnection.Linked;
            }
            // Sent once after the loop, when all players are complete.
            session.Resolve<Signal<SocialConnectionListChanged>>()!.Dispatch(default);
        });
        At(2.5f, () =>
        {
            // Gets no connection here, unlike the players above, and is passed along as the
            // search's only result.
            var found = players.CreateMockPlayer("found");
            found.name = "Zoran";
            session.Resolve<Signal<SearchPlayersByNameResultsEvent>>()!.Dispatch(new("zo", [players.UpdateOrCreatePlayer(found)], false));
        });
    }
}

/// <summary>
/// Mixes Arabic and Latin names. There are six again, so each kind of connection still occurs.
/// </summary>
public sealed class FriendsArabic : Friends
{
    protected override string? Language => "ar";
    protected override string[] Names => ["محمد", "نور", "ليلى", "Ana", "Ben", "سارة"];
}
