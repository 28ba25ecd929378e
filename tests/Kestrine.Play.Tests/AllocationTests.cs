using Gallery.Play;

namespace Kestrine.Play.Tests;

public sealed class AllocationTests : PlayedGame
{
    /// <summary>A debug build makes room for a class's static fields when it is first used, be it in mid-song. The benchmark, optimised, sees no byte.</summary>
    const int StaticFields = 100;

    [Theory]
    [InlineData("glass_tides-hard", false)]
    [InlineData("glass_tides-hard", true)]
    [InlineData("lantern_keeper-deluxe", false)] // with ribbons
    [InlineData("lantern_keeper-deluxe", true)]
    public void A_play_allocates_nothing_between_its_first_note_and_its_last(string chart, bool withMistakes)
    {
        Open(Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == chart));
        Bot bot = new(Play) { Gestures = withMistakes ? Mistakes.Make : null };
        double first = Play.Resolve<GameInteractionController>()!.Interactions[0].Info.StartExecuteTime;
        Run(bot, () => Controller.SongTime >= first);
        List<(double SongTime, long Bytes)> allocated = new(100);
        GameController controller = Controller;
        while (true)
        {
            double songTime = controller.SongTime;
            bot.Play();
            // Only what this thread allocates: others load, or play the music.
            long before = GC.GetAllocatedBytesForCurrentThread();
            Engine.Frame();
            long bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            // The frame that notices that all is over isn't part of the play any more.
            if (controller.CurrentState != GameController.StateType.Playing) break;
            if (bytes > StaticFields) allocated.Add((songTime, bytes));
        }
        Assert.Empty(allocated);
        Assert.Equal(withMistakes, Scoring.ScoreTypeCounts[ScoreType.Miss] > 0);
    }
}
