using Kestrine.Game.Start;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;

namespace Kestrine.Play.Tests;

public sealed class ResultsTests : PlayedGame
{
    static SongResultsScreen? Results => Session.Resolve<GameCanvas>()!.Screens.OfType<SongResultsScreen>().FirstOrDefault();

    [Fact]
    public void The_finished_song_is_not_seen_again_when_the_player_leaves_its_results()
    {
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(Session.Resolve<PlaySetups>()!.Create(Config.SongConfig.Beatmaps[0])));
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
