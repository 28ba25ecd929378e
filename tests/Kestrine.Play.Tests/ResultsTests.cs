using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shuffle;

namespace Kestrine.Play.Tests;

public sealed class ResultsTests : PlayedGame
{
    static SongResultsScreen? Results => Session.Resolve<GameCanvas>()!.Screens.OfType<SongResultsScreen>().FirstOrDefault();

    [Fact]
    public void The_finished_song_is_not_seen_again_when_the_player_leaves_its_results()
    {
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(Config.SongConfig.Beatmaps[0])));
        Run(null, static () => DiSceneContext.Current is { } play && play && play.Container.Resolve<GameController>() is { CurrentState: GameControllerState.SongIntro }, 60);
        var stage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        Run(new(Play), static () => Controller.CurrentState == GameControllerState.Playing, 20);
        Controller.GoStraightToResults();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);
        Assert.NotEqual(0, stage.LayerMask);
        Results!.OnBackButton();
        Assert.Equal(0, stage.LayerMask);
        Run(null, () => !stage, 60);
    }

    [Fact]
    public void Who_wants_one_more_song_gets_it_at_once_and_finds_it_at_home()
    {
        PlaySongScreen? Home() =>
            Session.Resolve<GameCanvas>()!.Screens.OfType<PlaySongScreen>().FirstOrDefault(
                static screen => screen && screen.State == ScreenState.Active);
        void ComeHome()
        {
            Session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
            Run(null, () => Home() != null, 60);
        }
        UIButton Button(string name) => Results!.GetAllInChildren<UIButton>().First(button => button.Name == name);
        static GameControllerState? State() =>
            DiSceneContext.Current is { } play && play && play.Container.Resolve<GameController>() is { } game && game
                ? game.CurrentState : null;

        var songs = Session.Resolve<UserBeatmaps>()!.Songs;
        songs[0].PlayedCount = 4;
        ComeHome();
        var shuffle = Session.Resolve<ShufflePlayModel>()!;
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(Session.Resolve<PlaySetups>()!.Create(shuffle.CurrentBeatmap!.template!)));
        Run(null, () => State() == GameControllerState.SongIntro, 60);
        Run(new(Play), () => State() == GameControllerState.Playing, 20);
        Controller.GoStraightToResults();
        Run(null, static () => Results is { } screen && screen.CanClose(), 30);

        var refused = shuffle.NextBeatmap;
        Button("Other").OnTapped();
        Run(null, () => shuffle.NextBeatmap != refused, 1);
        var next = shuffle.NextBeatmap!.template!;
        Button("Next").OnTapped();
        Run(null, () => State() == GameControllerState.SongIntro, 60);
        Assert.Equal(next, Play.Resolve<GameSetup>()!.BeatMap);
        Assert.Null(Results);
        ComeHome();
        Assert.Equal(next.Song, Home()!.GetInChildren<SongInfoElement>()!.DrawnSong);
        Assert.Equal(next, shuffle.CurrentBeatmap!.template);
        Assert.True(Home()!.Object.Find("Play")!.Get<UIButton>()!.Interactable);
    }

    [Fact]
    public void Another_try_brings_the_stage_back()
    {
        Open(Config.SongConfig.Beatmaps[0]);
        var stage = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        Controller.HideStage();
        Assert.Equal(0, stage.LayerMask);
        var retry = Routine.Start(Controller.Retry());
        Run(null, () => retry.IsDone, 20);
        Assert.NotEqual(0, stage.LayerMask);
    }
}
