using Gallery.Play;
using Kestrine.Game.Play.Behaviours;
using static Kestrine.Game.Play.GameController.StateType;

namespace Kestrine.Play.Tests;

/// <summary>The lessons inside a play. The game's own configuration leaves them off.</summary>
public sealed class TutorialTests : PlayedGame
{
    static BeatmapTemplate Chart => Config.SongConfig.Beatmaps[0];
    static GameBehaviourController Behaviours => Play.Resolve<GameBehaviourController>()!;

    readonly FtueConfig authored, lessons;

    public TutorialTests()
    {
        authored = Config.GameConfig.FtueConfig;
        Config.GameConfig.FtueConfig = lessons = (FtueConfig)authored.DeepCopy();
        lessons.gameplayCountdownNumTiles = 2;
        lessons.gameplayCountdownNumBeats = lessons.gameplayCountdownMaxCount = 1;
        lessons.gameplayCountdownMissBeatMultiple = 1;
    }

    public override void Dispose()
    {
        Config.GameConfig.FtueConfig = authored;
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void The_first_song_waits_for_its_first_note()
    {
        lessons.gameplayFirstSongInteractiveTutorialRequirement = null;
        Open(Chart);
        Bot bot = new(Play) { Error = note => note.Info.Id == 0 ? null : 0 };
        Run(bot, () => Controller.CurrentState == WaitingForInputOnInteractions, 30);
        Assert.True(Behaviours.IsOverlayVisible);
        double waitingAt = Controller.SongTime;
        for (int i = 0; i < 30; i++) Engine.Frame();
        Assert.Equal(waitingAt, Controller.SongTime, 0.001);

        Run(bot, () => Controller.CurrentState == Playing, 5);
        Assert.True(Behaviours.IsOverlayVisible);
        Run(bot, () => !Behaviours.IsOverlayVisible, 20);
        Run(bot, () => Flow.Result != null);
        Assert.Equal(0, Flow.Result!.ScoreTypeCounts[ScoreType.Miss]);
    }

    [Fact]
    public void What_new_players_miss_comes_back()
    {
        Settings.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        lessons.gameplayNoMissRequirement = null;
        Open(Chart);
        Bot bot = new(Play) { Error = note => note.Info.Id == 4 ? null : 0 };
        Run(bot, () => Controller.CurrentState == RewindForMiss, 30);
        Run(bot, () => Controller.CurrentState == WaitingForInputOnInteractions, 10);
        Assert.Equal(4, Assert.Single(Controller.InteractionsRequiringInput).Info.Id);
        Assert.True(Behaviours.IsOverlayVisible);
        Run(bot, () => !Behaviours.IsOverlayVisible, 10);
        Run(bot, () => Flow.Result != null);
        Assert.Equal(0, Flow.Result!.ScoreTypeCounts[ScoreType.Miss]);
    }

    [Fact]
    public void Who_is_always_early_is_shown_the_line()
    {
        lessons.gameplayEarlyTapTutorialRequirement = null;
        lessons.gameplayEarlyTutorialScore = ScoreType.B;
        lessons.gameplayEarlyTutorialTriggersAt = 3;
        lessons.gameplayNoBlockAndStopForEarlyTapsTextDuration = 1;
        Open(Chart);
        Run(new Bot(Play) { Error = _ => -0.12 }, () => Behaviours.IsOverlayVisible, 60);
        Assert.InRange(Scoring.ScoreTypeCounts[ScoreType.B], 3, 6);
        // Beginning anew ends the lesson, too.
        Routine.Start(Controller.StartOver());
        Run(null, () => Controller.CurrentState == Playing, 10);
        Assert.False(Behaviours.IsOverlayVisible);
    }
}
