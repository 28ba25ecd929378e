/*
 * Builds a bar display from an inline template and checks how a few real samples are spread over
 * more bars, and that the bars drop to zero when a different song starts.
 */
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Music;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Tests;

public sealed class AudioEqualizerElementTests : MenusTest
{
    [Fact]
    public void The_bars_are_symmetric_and_stay_flat_while_another_song_plays()
    {
        var template = Template.Parse("bars", """
            <Template id="bars"><FlowImage><AudioEqualizerCore/></FlowImage><AudioEqualizerElement equalizerCore="#." numVisualSamples="12" numRealSamples="3"/></Template>
            """);
        var bars = Session<VantorFactory>().InstantiateFromPrefab<AudioEqualizerElement>(
            template.Original, Session<GameCanvas>().TopLayer.Object)!;
        var samples = bars.Get<FlowImage>()!.GetImageComponent<AudioEqualizerCore>()!;
        Engine.Frame();
        bars.MusicEQChanged([], [0.1f, 0.5f, 0.9f]);
        // The three samples are mirrored to six values, and these six, repeated, fill the twelve
        // bars.
        float[] once = [0.1f, 0.5f, 0.9f, 0.9f, 0.5f, 0.1f];
        Assert.Equal([.. once, .. once], samples.Samples!);

        var song = Config.SongConfig.Beatmaps[0].Song!;
        bars.Setup(song);
        // The test does not fix which song is playing here, so the bars are compared with the
        // element's own answer.
        Assert.Equal(bars.ActiveSongIsCurrentlyPlaying, samples.Samples![0] != 0);
        Session<Signal<MusicStarted>>().Dispatch(new(Config.SongConfig.Beatmaps.First(other => other.Song != song).Song!));
        Assert.All(samples.Samples!, static sample => Assert.Equal(0, sample));
        Session<Signal<MusicStarted>>().Dispatch(new(song));
        Assert.True(bars.ActiveSongIsCurrentlyPlaying);
    }
}
