using System.Runtime.CompilerServices;
using Vantor.Platforms;
using Vantor.Sound;

namespace Vantor.Tests.Sound;

public sealed class MusicTests
{
    static string Content([CallerFilePath] string file = "") => Path.Combine(Path.GetDirectoryName(file)!, "../../../content/songs");

    /// <summary>While players look through the songs, many songs are loaded in a row.</summary>
    [Fact]
    public void A_song_is_loaded_without_a_copy_of_its_file_on_the_heap()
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

    /// <summary>The song's file has short and long blocks, and both kinds occur at the ends of pages.</summary>
    [Fact]
    public void Music_has_the_same_samples_no_matter_where_the_decoding_starts()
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
