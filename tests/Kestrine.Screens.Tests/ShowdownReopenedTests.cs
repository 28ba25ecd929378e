using Kestrine.Game.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Events;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Showdown;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_MainElementState.State;

namespace Kestrine.Screens.Tests;

/// <summary>A showdown for a player who closes the game after each step.</summary>
public sealed class ShowdownReopenedTests : IDisposable
{
    static readonly DateTime monday = new(2027, 1, 11, 10, 0, 0, DateTimeKind.Utc);

    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_showdown_continues_at_the_same_step_after_the_game_was_closed()
    {
        using (Sitting first = new(monday, folder)) first.BecomeGoodEnough();

        (string, int)[] rivals;
        DateTime end;
        using (Sitting joins = new(monday.AddMinutes(1), folder))
        {
            joins.OpenTab(State.notJoined);
            joins.Join();
            (rivals, end) = (joins.Rivals, joins.Showdown.LeaderboardEndTime);
            Assert.NotEmpty(rivals);
        }

        int score, place;
        using (Sitting plays = new(monday.AddMinutes(3), folder))
        {
            plays.OpenTab(State.joined);
            // While the game was closed, other rivals may have joined, and scores may have changed.
            Assert.Empty(rivals.Select(rival => rival.Item1).Except(plays.Rivals.Select(rival => rival.Item1)));
            plays.Play(plays.Showdown.LeaderboardBeatmap!, 0.4, plays.Showdown.Template);
            (score, place) = (plays.Showdown.BestScoreInt, plays.Place);
            Assert.NotEqual(0, score);
        }

        using (Sitting looks = new(end.AddMinutes(-15), folder))
        {
            looks.OpenTab(looks.Showdown.LeaderboardWrapUpStartTime > end.AddMinutes(-15) ? State.joined : State.joined_cooloff);
            Assert.Equal(score, looks.Showdown.BestScoreInt);
            Assert.True(looks.Place > place, "Nobody has overtaken the player.");
            place = looks.Place;
        }

        int tickets;
        using (Sitting ends = new(end.AddMinutes(1), folder))
        {
            tickets = ends.Showdown.GachaClaimTicketsLeft;
            ends.OpenTab(null);
            ends.WaitFor<SongLeaderboardEvent_LeaderboardEndedDialog>();
            Assert.True(ends.Showdown.LeaderboardEndedPosition >= place);
            tickets += ends.Showdown.GetTicketRewardCountForPosition(ends.Showdown.LeaderboardEndedPosition);
        }

        int spins;
        using (Sitting spinsOnce = new(end.AddMinutes(2), folder))
        {
            Assert.Equal(tickets, spinsOnce.Showdown.GachaClaimTicketsLeft);
            spinsOnce.OpenTab(State.ended_moreSoon);
            spinsOnce.Spin();
            spins = spinsOnce.Showdown.NumAnyRewardsClaimed;
            tickets -= spinsOnce.Showdown.TicketsRequiredPerPull;
        }

        using Sitting last = new(end.AddMinutes(3), folder);
        Assert.Equal((tickets, spins), (last.Showdown.GachaClaimTicketsLeft, last.Showdown.NumAnyRewardsClaimed));
        last.OpenTab(State.ended_moreSoon);
    }

    [Fact]
    public void Players_can_take_part_without_buying_a_song()
    {
        using (new Sitting(monday, folder)) { }
        using Sitting second = new(monday.AddDays(1), folder);
        Assert.NotEmpty(second.DaysSongs);
        Assert.All(second.DaysSongs, songs => Assert.Contains(songs, second.IsOwned));
    }

    sealed class Sitting : SessionTest
    {
        public Sitting(DateTime now, string folder) : base(now, folder)
        {
            // Skips the time for which players watch the room fill with rivals.
            foreach (var bucket in Config.GameConfig.LiveOpsLeaderboardMatchMakingBuckets) bucket.matchMakingMaxUiWaitTime = default;
            LeaveForHome();
            Until(() =>
            {
                // Closes the other dialogs that home shows.
                foreach (var dialog in SceneObject.FindAll<UIDialog>())
                    if (dialog.CanClose()) dialog.Close();
                return IsHome();
            });
        }

        IMorvicClient Client => Session<IMorvicClient>();
        public LiveOpsLeaderboardEvent Showdown => Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>()!;
        SongLeaderboardEvent_MainElement Panel => SceneObject.FindAll<SongLeaderboardEvent_MainElement>().Single();
        LiveOpsLeaderboardEventDataProvider Room => Session<LiveOpsLeaderboardEventsClient>().GetDataProvider(Showdown);

        public BeatmapTemplate[][] DaysSongs =>
            [.. Session<LiveOpsEventConfig>().LiveOpsEvents.OfType<LiveOpsLeaderboardEventTemplate>()
                .Where(showdown => showdown.endTime > Time.UtcNow)
            .SelectMany(static showdown => showdown.segments)
            .Select(static segment => segment.beatmaps.Select(static place => place.beatmap!).ToArray())];
        public bool IsOwned(BeatmapTemplate song) => Session<UserBeatmaps>().IsOwned(song);

        public (string, int)[] Rivals =>
            [.. Room.Players.Where(player => player != Room.User).Select(player => (player.Player.Name, player.Score))];

        public int Place
        {
            get
            {
                Room.GetLatestLeaderboardSynced();
                return Room.User.Position;
            }
        }

        public void BecomeGoodEnough()
        {
            foreach (var song in Config.SongConfig.Beatmaps.Where(song => !song.IsTutorial() && !Session<UserBeatmaps>().IsOwned(song)))
                Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
            foreach (var song in Session<UserBeatmaps>().Songs.Take(12).Select(song => song.template!).ToList()) Play(song, 0.97);
            ClimbTo("rooftop");
            if (Session<UserSeasons>().ShouldChangeSeasonNow()) Client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
            SeeEverything();
        }

        public void Play(BeatmapTemplate song, double score, BaseLiveOpsEventTemplate? liveOpsEvent = null)
        {
            var root = song.Root;
            Client.Execute(new RhythmGameIntro_MorvicAudit(root) { song = song });
            Client.Execute(new RhythmGameStarted_MorvicAudit(
                root) { song = song, uniqueId = Guid.NewGuid().ToString(), associatedLiveOpsEvent = liveOpsEvent });
            Client.Execute(new RhythmGameEnded_MorvicAudit(root)
            {
                song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5, associatedLiveOpsEvent = liveOpsEvent,
                score = new(root)
                {
                    normalizedScore = score, absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                        score, song.GetDifficulty()!, Config.GameConfig),
                }, scoreTypeCounts = [new(root)
                {
                    scoreType = ScoreType.APLUS, count = song.GetInteractionsReference()!.InteractionData.Length,
                }],
            });
        }

        /// <param name="state">The state that the panel must show. Null to accept any.</param>
        public void OpenTab(State? state)
        {
            Menus<ICoroutineRunner>().StartCoroutine(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Events));
            Until(() => Find<EventsScreen>() is { State: ScreenState.Active });
            if (state is { } expected) Until(() => Panel.Shown == expected && !Session<InteractionLocker>().Locked);
        }

        public void Join()
        {
            Press(Panel.Object, "Join");
            Until(() => Panel.Shown == State.joined);
        }

        public void WaitFor<T>() where T : UIDialog => Until(IsOpen<T>);

        /// <summary>Starts a spin without waiting for its end.</summary>
        public void Spin()
        {
            Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(Showdown);
            WaitFor<SongLeaderboardEvent_ClaimRewardsDialog>();
            var tickets = Showdown.GachaClaimTicketsLeft;
            Press(Find<SongLeaderboardEvent_ClaimRewardsDialog>().Object, "Spin");
            Assert.True(Showdown.GachaClaimTicketsLeft < tickets);
            Frames(30);
        }
    }
}
