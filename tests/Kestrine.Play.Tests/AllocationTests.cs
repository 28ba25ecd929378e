using Gallery.Play;

namespace Kestrine.Play.Tests;

public sealed class AllocationTests : PlayedGame
{
    [Theory]
    [InlineData("glass_tides-hard")]
    [InlineData("lantern_keeper-deluxe")] // with ribbons
    public void Frames_of_a_play_allocate_nothing_but_new_words(string chart)
    {
        Open(Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == chart));
        Bot bot = new(Play);
        Run(bot, () => Controller.SongTime > 10);
        int frames = 0, frugal = 0;
        for (; Controller.SongTime < 40; frames++)
        {
            bot.Play();
            long before = GC.GetAllocatedBytesForCurrentThread();
            Engine.Frame();
            if (GC.GetAllocatedBytesForCurrentThread() - before < 200) frugal++;
        }
        Assert.InRange(frames - frugal, 0, frames / 50);
    }
}
