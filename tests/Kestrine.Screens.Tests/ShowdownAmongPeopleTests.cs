using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Seasons;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Showdown;

namespace Kestrine.Screens.Tests;

/// <summary>A showdown's room on a server, with another player in it.</summary>
public sealed class ShowdownAmongPeopleTests : PeerTest
{
    public ShowdownAmongPeopleTests() : base(withMoney: true, "--debug") { }

    protected override void Prepare() => MorvicEnvironment.IsDebug = true;

    IMorvicClient Client => Session.Resolve<IMorvicClient>()!;
    static DiContainer Menus => DiSceneContext.Current!.Container;

    public override void Dispose()
    {
        MorvicEnvironment.IsDebug = false;
        base.Dispose();
    }

    void Cheat(CheatType cheat, int amount = 0, long row = 0) =>
        Client.Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = cheat, value1 = amount, longvalue1 = row });

    void Run(System.Collections.IEnumerator routine)
    {
        var task = Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(routine);
        Until(() => task is not { IsDone: false });
    }

    LiveOpsLeaderboardEvent BeginShowdown()
    {
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => SceneObject.FindAll<PlaySongScreen>() is [var home, ..] && home.CanClose());
        Cheat(CheatType.UnlockAllSongs);
        Cheat(CheatType.Currency, 60, Config.GameConfig.CommonCurrencies.StarsCurrency!.id);
        while (Session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(60) is { } milestone)
            Client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        // A showdown lasts from Monday to Friday.
        var now = Session.Resolve<KestrineTime>()!.Timestamp;
        Cheat(CheatType.SkipTime, (int)(now.Date.AddDays((8 - (int)now.DayOfWeek) % 7).AddHours(10) - now).TotalMinutes);
        if (Session.Resolve<UserSeasons>()!.ShouldChangeSeasonNow())
            Client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        Run(Menus.Resolve<LiveOpsEventsFrontEnd>()!.UpdateEventStartsAndEnds());
        return Session.Resolve<UserLiveOpsEvents>()!.FindAnyTyped<LiveOpsLeaderboardEvent>()!;
    }

    [Fact]
    public void Another_player_appears_in_the_room_with_their_score()
    {
        Peer.Tell("person Zoe");
        var showdown = BeginShowdown();
        var song = showdown.GetSegmentNow()!.beatmaps[0].beatmap!;
        var rooms = Session.Resolve<LiveOpsLeaderboardEventsClient>()!;
        var isIn = false;
        rooms.JoinLeaderboard(showdown, song, () => isIn = true);
        Until(() => isIn);
        Assert.True(showdown.InAnActiveLeaderboard);

        var me = Session.Resolve<Kestrine.Game.Social.SocialPlayers>()!.User.Clide;
        var room = rooms.GetDataProvider(showdown);
        Peer.Tell($"join Zoe {me} {song.idLabel} 4321");
        Until(() => room.Players.Any(static player => player.Player.Name == "Zoe" && player.HasUnseenScore));
        Assert.Contains(room.GetLatestLeaderboardSynced(), static row => row is { Player.Name: "Zoe", Score: 4321 });

        // Loading the room from the server again gives the same players.
        var isLoaded = false;
        room.LoadPlayersDataIfRequired(() => isLoaded = true, forcedReload: true);
        Until(() => isLoaded);
        Assert.Equal(2, room.Room!.players.Count);
    }
}
