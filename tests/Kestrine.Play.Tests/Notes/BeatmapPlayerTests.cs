/*
 * Checks the clock that gives the song's time, its beats and its visual impacts. The constructor
 * binds the services the player needs and sets up a beatmap in memory; Play then starts the music,
 * hands the beatmap to the player and lets it run. Tests advance the engine by frames and compare
 * the song's time with the music, or seek, rewind and reset.
 */
using Kestrine.Game.Tests.Sound;

namespace Kestrine.Play.Tests.Notes;

/// <summary>The song's clock with the real sound engine. The song has 120 beats per minute.</summary>
public sealed class BeatmapPlayerTests : SoundTest
{
    readonly BeatmapPlayer player;
    readonly DeviceSettings settings;
    readonly BeatmapInstance instance;
    readonly List<int> beats = [];

    public BeatmapPlayerTests()
    {
        settings = new();
        settings.Reset();
        Container.Bind<DeviceSettings>().FromInstance(settings);
        Container.Bind<KestrineFeatureScaling>();
        Container.Bind<AudioInfoDataProvider>().FromInstance(new AudioInfoDataProvider(new AudioInfoSystem()));
        Container.Bind<DeviceProfile>();
        Container.Bind<BeatmapPlayer>();
        instance = new(GameConfigHandle);
        instance.SetupWithBeatmap(new()
        {
            Song = Song("a", 1),
            BeatmapVariantReference = new()
            {
                InteractionsReference = new()
                {
                    InteractionData =
                    [
                        new()
                        {
                            InteractionType = InteractionType.Tap,
                            TapInteractionData = new() { InteractionPoint = new() { BeatOffset = 4 } },
                        },
                    ],
                    VisualImpacts = [new() { BeatIndex = 2 }, new() { BeatIndex = 2 }, new() { BeatIndex = 5 }],
                },
            },
        });
        player = Container.Resolve<BeatmapPlayer>()!;
        player.AddOnBeat(beat => beats.Add(beat.BeatIndex));
    }

    sealed class Impacts : List<float>, IBeatmapVisualImpactListener
    {
        public void VisualImpactOccurred(BeatmapVisualImpactBeatTemplate impact) => Add(impact.BeatIndex);
    }

    void Play()
    {
        Start(Song("a", 1));
        player.Setup(instance);
        player.SetPlaying(true);
    }

    [Fact]
    public void The_song_time_matches_the_music_that_the_player_hears()
    {
        // The calibration is set before the play starts; -0.25 s makes the song's time trail the
        // music clock by a quarter of a second.
        settings.SpeakerAudioCalibrationChangedByUser.Value = true;
        settings.SpeakerAudioCalibrationSeconds.Value = -0.25f;
        Impacts impacts = [];
        player.VisualImpactWatcher.AddListener(impacts);
        Play();
        Frames(90);
        Assert.Equal(Clock.MusicSystemPlaybackTimeSeconds - 0.25, player.SongTime, 6);
        // Beat 3 is due at 1.5 s, which the song's time has not reached. Both impacts on beat 2
        // are reported, though they share a beat.
        Assert.Equal([0, 1, 2], beats);
        Assert.Equal([2, 2], impacts);

        // After a seek, the song's time is that of the music that the player hears.
        player.SkipToTime(3);
        Frames(1);
        Assert.Equal(3, player.SongTime, 0.02);
        // The seek to 3 s lands on beat 6, so beats 3 to 5 are passed over without a report, and
        // so is the impact on beat 5.
        Assert.Equal([0, 1, 2, 6], beats);
        Assert.Equal([2, 2], impacts);
    }

    [Fact]
    public void A_reset_of_the_play_stops_a_running_rewind()
    {
        Play();
        // Frames can't be counted here, since frames in which something is loaded don't advance the time.
        FramesUntil(() => player.SongTime > 0.9);
        player.SetPlaying(false);
        var isDone = false;
        player.RewindToTime(0.5f, 0.5f, () => isDone = true);
        FramesUntil(() => isDone);
        Assert.Equal(0.5, player.SongTime, 6);

        // This callback must not run: the reset comes five frames in, and the 60 frames after it
        // give a rewind that survived time to show itself.
        player.RewindToTime(0, 0.5f, () => Assert.Fail("It goes on in the next play."));
        Frames(5);
        player.Reset();
        Frames(60);
        Assert.Equal(0, player.SongTime);
    }
}
