using System.Runtime.CompilerServices;
using Vantor.Platforms;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public sealed class MusicTests
{
    static string Content([CallerFilePath] string file = "") => Path.Combine(Path.GetDirectoryName(file)!, "../../../content/songs");

    /// <summary>A player who looks through the songs loads one after another.</summary>
    [Fact]
    public void A_loaded_song_leaves_no_file_on_the_heap()
    {
        using HeadlessPlatform platform = new();
        Engine.Start(platform);
        Assert.True(Assets.Load<SoundBank>("blind_taxis/song"));
        Assets.Forget<SoundBank>("blind_taxis/song");
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.True(Assets.Load<SoundBank>("blind_taxis/song"));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1_500_000);
        Engine.Shutdown();
    }

    /// <summary>The file mixes blocks of two lengths, and its pages end with either.</summary>
    [Fact]
    public void Music_decodes_to_the_same_samples_from_any_position()
    {
        var ogg = File.ReadAllBytes(Directory.EnumerateFiles(Content(), "song.ogg", SearchOption.AllDirectories).Order().First());
        var whole = SoundClip.Decode(ogg);
        Music music = new(ogg);
        Assert.Equal(whole.Frames, music.Frames);
        Random random = new(1);
        for (var i = 0; i < 400; i++) Check(random.NextInt64(music.Frames));
        Check(music.Frames - 1);
        Check(0);
        music.Forget();
        Check(music.Frames / 2);
        music.DecodeAll();
        for (long frame = 0; frame < music.Frames; frame += 997) Check(frame);

        void Check(long frame) => Assert.Equal((whole.Samples[frame * 2], whole.Samples[frame * 2 + 1]), music[frame]);
    }
}
