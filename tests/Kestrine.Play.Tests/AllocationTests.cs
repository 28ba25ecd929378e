using Gallery.Play;

namespace Kestrine.Play.Tests;

public sealed class AllocationTests : PlayedGame
{
#if DEBUG
    // In a release build, a play allocates nothing. In a debug build, 288 bytes were allocated in 7 of 7,923 frames.
    const long MostBytes = 500;
#else
    const long MostBytes = 0;
#endif

    public AllocationTests() => Vantor.Graphics.Drawing.IsOn = true;

    [Theory]
    [InlineData("glass_tides-hard", false)]
    [InlineData("glass_tides-hard", true)]
    [InlineData("lantern_keeper-deluxe", false)] // contains ribbons
    [InlineData("lantern_keeper-deluxe", true)]
    [InlineData("spin_cycle-hard", false)] // its 490 notes nearly fill a list for 512
    public void A_play_allocates_nothing_between_its_first_note_and_its_last(string chart, bool withMistakes)
    {
        Open(Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == chart));
        Bot bot = new(Play) { Gestures = withMistakes ? Mistakes.Make : null };
        var first = Play.Resolve<GameInteractionController>()!.Interactions[0].Info.StartExecuteTime;
        Run(bot, () => Controller.SongTime >= first);
        List<(double SongTime, long Bytes)> allocated = new(100);
        var controller = Controller;
        while (true)
        {
            var songTime = controller.SongTime;
            bot.Play();
            // Only this thread's allocations are counted, since other threads load data and play the music. A garbage collection changes
            // how much of the heap counts as this thread's. So frames with a collection are ignored.
            var (before, collections) = (GC.GetAllocatedBytesForCurrentThread(), GC.CollectionCount(0));
            Engine.Frame();
            var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            // The frame in which the song ends isn't part of the play any more.
            if (controller.CurrentState != GameControllerState.Playing) break;
            if (bytes > 0 && GC.CollectionCount(0) == collections) allocated.Add((songTime, bytes));
        }
        Assert.True(allocated.Sum(frame => frame.Bytes) <= MostBytes, string.Join(", ", allocated));
        Assert.Equal(withMistakes, Scoring.ScoreTypeCounts[ScoreType.Miss] > 0);
    }
}
