using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Continue;
using Kestrine.Screens.Home;
using Kestrine.Screens.Play;
using Kestrine.Screens.Profile;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shuffle;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Play.Tests;

public sealed class ResultsTests : PlayedGame
{
    static SongResultsScreen? Results => Session.Resolve<GameCanvas>()!.Screens.OfType<SongResultsScreen>().FirstOrDefault();

    [Fact]
    public void The_finished_song_is_not_seen_again_when_the_player_leaves_its_results()
    {
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Config.SongConfig.Beatmaps[0])));
        AwaitIntro();
        var stage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        Run(new(Play), static () => Controller.CurrentState == GameControllerState.Playing, 20);
        Controller.GoStraightToResults();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
        Assert.NotEqual(0, stage.LayerMask);
        // The song isn't the player's, so that the score doesn't count, and earns nothing.
        Assert.False(Results!.GetAllInChildren<UIButton>(true).First(static button => button.Name == "ShareScore").Object.Active);
        Assert.Empty(Results!.GetAllInChildren<CurrencyGainedResultElement>());
        Results!.OnBackButton();
        Assert.Equal(0, stage.LayerMask);
        Run(null, () => !stage, 60);
    }

    static PlaySongScreen? Home => Session.Resolve<GameCanvas>()!.Screens.OfType<PlaySongScreen>()
        .FirstOrDefault(static screen => screen && screen.State == ScreenState.Active);
    static ShufflePlayModel Shuffle => Session.Resolve<ShufflePlayModel>()!;

    static void ComeHome()
    {
        Session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
        Run(null, static () => Home != null, 60);
    }

    static void PlayToResults()
    {
        Session.Resolve<UserBeatmaps>()!.Songs[0].PlayedCount = 4;
        ComeHome();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Shuffle.CurrentBeatmap!.template!)));
        AwaitIntro();
        Run(new(Play), static () => Controller.CurrentState == GameControllerState.Playing, 20);
        Controller.GoStraightToResults();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
    }

    static void AwaitIntro() => Run(null, static () => DiSceneContext.Current is { } play && play
        && play.Container.Resolve<GameController>() is { } game && game && game.CurrentState == GameControllerState.SongIntro, 60);

    static void Press(string button) => Results!.GetAllInChildren<UIButton>().First(found => found.Name == button).OnTapped();

    [Fact]
    public void A_failed_song_ends_if_the_player_can_no_longer_pay()
    {
        ComeHome();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Shuffle.CurrentBeatmap!.template!)));
        AwaitIntro();
        var gems = Session.Resolve<UserCurrencies>()!;
        gems.Set(gems.HardCurrencyDefinition, 10_000, null);
        bool hasResumed = false, hasEnded = false;
        // The third fail costs something, whatever the first ones do.
        Play.Resolve<Func<IRhythmGameFlowListener>>()!().ShowGameFailed(() => hasResumed = true, () => hasEnded = true, 3);
        AwaitOffer().OnTapped();
        gems.Set(gems.HardCurrencyDefinition, 0, null);
        // Any command stores what the profile now has.
        Session.Resolve<IMorvicClient>()!.Execute(
            new SetFtueFlag_MorvicAudit(Config.Root) { Flag = Config.GameConfig.FtueFlags.First(), Value = true });
        Run(null, () => hasResumed || hasEnded, 10);
        Assert.Equal((false, true), (hasResumed, hasEnded));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_results_say_when_all_boxes_are_full(bool areFull)
    {
        if (areFull) Gallery.Play.HardGateConfig.FillBoxes(Session);
        PlayToResults();
        Assert.Equal(areFull, Results!.GetAllInChildren<ResultsFullBoxesElement>(true).Single().Object.Active);
    }

    [Fact]
    public void With_full_boxes_the_results_say_when_one_can_be_opened()
    {
        Gallery.Play.HardGateConfig.FillBoxes(Session);
        PlayToResults();
        var slot = Session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots()[2];
        var text = Results!.GetAllInChildren<ResultsFullBoxesElement>(true).Single().Object.FindInChildren("Text")!.Get<TamberText>()!;
        (slot.countingDown, slot.countingDownEndTime) = (true, Session.Resolve<IMorvicTime>()!.ExecutionTimestamp.AddMinutes(12.5));
        Run(null, () => text.Text.Contains("12m"), 5);
        slot.countingDownEndTime = slot.countingDownStartTime;
        Run(null, () => !text.Text.Any(char.IsDigit), 5);
    }

    /// <summary>The button that goes on after a fail, with its price.</summary>
    static UIButtonText AwaitOffer()
    {
        RhythmGameContinueScreen? offer = null;
        Run(null, () => (offer = Session.Resolve<GameCanvas>()!.Object.GetInChildren<RhythmGameContinueScreen>()) is { } screen
            && screen && screen.CanClose() && !Session.Resolve<InteractionLocker>()!.Locked, 30);
        return offer!.GetAllInChildren<UIButtonText>().First(static button => button.Object.Name.StartsWith("Continue"));
    }

    [Fact]
    public void The_price_of_going_on_begins_anew_with_the_song()
    {
        ComeHome();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Shuffle.CurrentBeatmap!.template!)));
        AwaitIntro();
        var gems = Session.Resolve<UserCurrencies>()!;
        gems.Set(gems.HardCurrencyDefinition, 10_000, null);
        var flow = Play.Resolve<Func<IRhythmGameFlowListener>>()!();
        string Fail()
        {
            var hasResumed = false;
            flow.ShowGameFailed(() => hasResumed = true, static () => { }, 3);
            var button = AwaitOffer();
            var price = button.GetInChildren<TamberText>()!.Text;
            button.OnTapped();
            Run(null, () => hasResumed, 10);
            return price;
        }

        Assert.Equal(("10", "20"), (Fail(), Fail()));
        flow.HandleGameIntro();
        Assert.Equal("10", Fail());
    }

    /// <summary>Holds that end in a swipe are judged twice, and a note that is played again once more.</summary>
    [Theory]
    [InlineData(SoftFailOverride.ForceOn)]
    [InlineData(SoftFailOverride.ForceOff)]
    public void A_finished_play_is_accepted_by_rules_that_count_its_notes(SoftFailOverride softFail)
    {
        ComeHome();
        Config.GameConfig.Gameplay.validationEnabled = true;
        Session.Resolve<UserPlayerCustomisations>()!.Cmd_SetAccuracyText(true);
        Settings.Developer.DebugSettings_SoftFailOverride.Value = softFail;
        var song = Config.SongConfig.Beatmaps.First(static beatmap =>
            beatmap.GetInteractionData().Count(static note => note.IsDrag() && note.HasFlick()) > 5);
        var owned = Session.Resolve<UserBeatmaps>()!.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.Cheat);
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(Session.Resolve<PlaySetups>()!.Create(song)));
        AwaitIntro();
        HoldFlickInteraction[] holds = [.. Play.Resolve<GameInteractionController>()!.Interactions.OfType<HoldFlickInteraction>()];
        var isPaused = false;
        Run(new(Play) { Error = note => note == holds[2] ? null : 0 }, () =>
        {
            if (Controller.CurrentState == GameControllerState.Failed) return true;
            if (isPaused || !holds[0].IsTouching) return Results is { } screen && screen.CanClose();
            isPaused = true;
            Controller.HandlePause();
            Controller.OnResumeButtonPressed();
            return false;
        });
        if (softFail == SoftFailOverride.ForceOff)
        {
            AwaitOffer().OnTapped();
            Run(new(Play), static () => Results is { } screen && screen.CanClose());
        }
        Assert.Equal((true, 1), (isPaused, owned.PlayedCount));
        // The counts don't know when a hit came.
        Assert.DoesNotContain(Results!.GetAllInChildren<TamberText>(true), static text => text.Text.Contains("EARLY"));
    }

    [Fact]
    public void The_results_lead_straight_to_the_next_song_which_home_then_shows()
    {
        PlayToResults();
        var firstStage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        var refused = Shuffle.NextBeatmap;
        Press("Other");
        Run(null, () => Shuffle.NextBeatmap != refused, 1);
        var next = Shuffle.NextBeatmap!.template!;
        Press("Next");
        AwaitIntro();
        Assert.Equal(next, Play.Resolve<GameSetup>()!.BeatMap);
        Assert.Null(Results);
        Assert.False(firstStage);
        // The new track is laid out for this window's shape, which must stay locked after the end of the first play.
        var shape = platform.Size;
        platform.Resize(shape.Width * 2, shape.Height);
        Assert.Equal(shape, platform.Size);
        ComeHome();
        Assert.Equal(next.Song, Home!.GetInChildren<SongInfoElement>()!.DrawnSong);
        Assert.Equal(next, Shuffle.CurrentBeatmap!.template);
        Assert.True(Home!.Object.Find("Play")!.Get<UIButton>()!.Interactable);
    }

    /// <summary>This tutorial comes before the first harder song, wherever the player has chosen it.</summary>
    [Fact]
    public void A_lesson_before_the_next_song_leads_on_to_it()
    {
        PlayToResults();
        var harder = Config.SongConfig.Beatmaps.First(static beatmap => beatmap.idLabel == "glass_tides-medium");
        Shuffle.NextBeatmaps[0] = Session.Resolve<UserBeatmaps>()!.Cmd_CreateBeatmapTO(harder, BeatmapRewardSource.Cheat);
        Press("Next");
        DifficultyScoringExplainedDialog? lesson = null;
        Run(null, () =>
        {
            lesson = Session.Resolve<GameCanvas>()!.Screens.OfType<DifficultyScoringExplainedDialog>().FirstOrDefault();
            return lesson && lesson.CanClose();
        }, 20);
        lesson!.Close();
        AwaitIntro();
        Assert.Equal(harder, Play.Resolve<GameSetup>()!.BeatMap);
    }

    [Fact]
    public void Another_try_brings_the_stage_back()
    {
        Open(Config.SongConfig.Beatmaps[0]);
        var stage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        Play.Resolve<RhythmGameAsset>()!.IsStageVisible = false;
        Assert.Equal(0, stage.LayerMask);
        var retry = Routine.Start(Controller.Retry());
        Run(null, () => retry.IsDone, 20);
        Assert.NotEqual(0, stage.LayerMask);
    }

    static FriendBragResultsScreen? BragResults => Session.Resolve<GameCanvas>()!.Screens.OfType<FriendBragResultsScreen>()
        .FirstOrDefault(static screen => screen && screen.CanClose());

    [Fact]
    public void Players_can_retry_to_beat_the_score_of_a_friend_and_then_tell_them()
    {
        ComeHome();
        var song = Session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        FriendBragTO brag = new(Config.Root)
        {
            id = "a", braggerPlayerId = "rival-1", beatmap = song, scoreToBeat = new(Config.Root) { absoluteScore = int.MaxValue },
        };
        var setup = Session.Resolve<PlaySetups>()!.Create(song);
        setup.FriendBrag = brag;
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
        PlayOn();
        Assert.False(IsShown("Tell"));
        PressOnBrag("Retry");
        Run(null, static () => BragResults == null, 10);

        brag.scoreToBeat.absoluteScore = 1;
        PlayOn();
        Assert.False(IsShown("Retry"));
        List<NudgeFriendEvent> told = [];
        Session.Resolve<Signal<NudgeFriendEvent>>()!.Add(told.Add);
        PressOnBrag("Tell");
        Run(null, static () => Emotes() is { } dialog && dialog.CanClose(), 10);
        Emotes()!.GetAllInChildren<EmojiElement>().First(static emote => emote.Object.Active).Get<UIButton>()!.OnTapped();
        Emotes()!.GetAllInChildren<UIButton>().First(static button => button.Name == "Send").OnTapped();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
        Assert.Equal(("rival-1", song), (Assert.Single(told).Target.Clide, told[0].Beatmap));
        Assert.Contains("rival-1", Session.Resolve<UserBeatmaps>()!.GetOwnedBeatmap(song)!.BragState!.braggedToPlayers);

        static EmojiSelectorDialog? Emotes() => SceneObject.FindAll<EmojiSelectorDialog>().FirstOrDefault();

        void PlayOn()
        {
            AwaitIntro();
            Run(new(Play), static () => Scoring.TotalScore > 0, 60);
            Controller.GoStraightToResults();
            Run(null, static () => BragResults != null, 30);
        }

        static bool IsShown(string button) => BragResults!.GetAllInChildren<UIButton>(true).First(found => found.Name == button).Object.Active;
        static void PressOnBrag(string button) =>
            BragResults!.GetAllInChildren<UIButton>().First(found => found.Name == button).OnTapped();
    }
}
