/*
 * Tests how MusicPlayer loads, starts, stops and seeks songs, and how the playback clock follows
 * the music meanwhile. Most tests call `Start`, which returns once the song's Game music has
 * begun, and then run a number of frames and compare the clock with the time these take. Others
 * call PrepareNextMusic themselves to create overlapping requests, and wait for the callbacks
 * before they check what plays and which banks are still loaded.
 */
using Kestrine.Game.Sound;
using Vantor.Sound;

namespace Kestrine.Game.Tests.Sound;

public class MusicPlayerTests : SoundTest
{
    readonly SongTemplate a = Song("a", 1), b = Song("b", 2);

    [Fact]
    public void A_paused_song_resumes_from_the_position_that_was_set_meanwhile()
    {
        Start(a);
        Frames(60);
        Assert.Equal(1, Clock.MusicSystemPlaybackTimeSeconds, 0.02);

        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayPause);
        Frames(30);
        Assert.Equal(1, Clock.MusicSystemPlaybackTimeSeconds, 0.02);

        var resumed = false;
        Music.SetMusicToTime(30_000);
        // The clock takes the new position at once, before a frame has run and while the music is
        // still paused.
        Assert.Equal(30, Clock.MusicSystemPlaybackTimeSeconds);
        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayUnpause);
        Music.ListenForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, _ => resumed = true);
        // The sync point comes with a frame and not from within the unpause, so a listener added
        // after it is still in time.
        Assert.False(resumed);
        Frames(2);
        Assert.True(resumed);
        // With the 2 frames above, the clock reaches about 31.03, which is within the tolerance.
        Frames(60);
        Assert.Equal(31, Clock.MusicSystemPlaybackTimeSeconds, 0.05);
        Assert.Equal(0, Clock.DesyncedCount);
    }

    [Fact]
    public void The_clock_continues_from_the_new_position_after_a_seek_during_a_pause()
    {
        Start(a);
        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayPause);
        Music.SetMusicToTime(5000);
        // Three seconds pass during the pause. The seek must end although the music stands still,
        // and the clock must not count on from 5.
        Frames(180);
        Assert.False(Clock.IsSeeking);
        Assert.Equal(5, Clock.MusicSystemPlaybackTimeSeconds);
        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayUnpause);
        Frames(60);
        Assert.Equal(6, Clock.MusicSystemPlaybackTimeSeconds, 0.05);

        // The music is stopped right after a seek. That position must not carry over to the next
        // start, so the clock reads 0.5 after 30 frames and not 1.5.
        Music.SetMusicToTime(1000);
        Music.StopMusicSystem();
        Start(a);
        Frames(30);
        Assert.Equal(0.5, Clock.MusicSystemPlaybackTimeSeconds, 0.02);
    }

    [Fact]
    public void Only_the_song_requested_last_plays()
    {
        Music.StartMusicSystem();
        var done = new List<MusicPlayerDataLoadResult>();
        // No frame runs between the two requests, so the second replaces the first while that is
        // loading. Both callbacks still come, and the bank of the replaced song is released.
        Music.PrepareNextMusic(a, playImmediately: true, done.Add);
        Music.PrepareNextMusic(b, playImmediately: true, done.Add);
        FramesUntil(() => done.Count == 2);
        Assert.True(Music.IsMusicPlaying(b));
        Assert.False(Banks.IsBankLoaded(a.audioAsset!));

        // Preparing the song that already plays must not hold its bank a second time, or the
        // single stop below would leave it loaded.
        Music.PrepareNextMusic(b, playImmediately: true, done.Add);
        FramesUntil(() => done.Count == 3);
        Music.StopCurrentMusic();
        Assert.False(Banks.IsBankLoaded(b.audioAsset!));
    }

    /// <summary>The player starts a song while the menu still loads its preview.</summary>
    [Fact]
    public void A_song_prepared_for_its_play_does_not_start_as_a_preview()
    {
        Music.StartMusicSystem();
        var done = 0;
        Music.PrepareNextMusic(a, playImmediately: true, _ => done++);
        // The later request for the same song decides, although the first one wanted it to play
        // immediately. The song then waits for PlayNextMusic.
        Music.PrepareNextMusic(a, playImmediately: false, _ => done++);
        FramesUntil(() => done == 2);
        Assert.False(Music.IsMusicPlaying(a));
        Music.PlayNextMusic();
        Assert.True(Music.IsMusicPlaying(a));
    }

    /// <summary>The menu may stop its music while a song is still loading. If that song was prepared for a play, it stays loaded.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_song_stopped_while_it_loads_does_not_start_by_itself(bool playImmediately)
    {
        Music.StartMusicSystem();
        var done = false;
        Music.PrepareNextMusic(a, playImmediately, _ => done = true);
        // No frame has run yet, so the stop comes before the load has been reported.
        Music.StopCurrentMusic();
        FramesUntil(() => done);
        Assert.False(Music.IsMusicPlaying(a));
        Music.PlayNextMusic();
        // With playImmediately, the stop cancels the request: nothing is left to play and the bank
        // is released. Without it, the song is still prepared and PlayNextMusic starts it.
        Assert.Equal(!playImmediately, Music.IsMusicPlaying(a));
        Assert.Equal(!playImmediately, Banks.IsBankLoaded(a.audioAsset!));
    }

    [Fact]
    public void A_song_that_cannot_be_loaded_is_reported_and_the_music_continues()
    {
        Start(a);
        MusicPlayerDataLoadResult? result = null;
        // SoundTest creates banks for a and b only, so this load fails. The callback must come all
        // the same and carry the error.
        Music.PrepareNextMusic(Song("missing", 3), playImmediately: true, loaded => result = loaded);
        FramesUntil(() => result != null);
        Assert.Equal("\nBANK LOAD ERROR: SoundBank \"missing\" can't be loaded", result!.Value.Error);
        Assert.True(Music.IsMusicPlaying(a));
    }

    [Fact]
    public void The_music_can_be_started_after_a_failed_start()
    {
        var start = GameConfigHandle.Data.Audio.MusicSystemStart;
        // This event makes the start fail. The player must not regard itself as started
        // afterwards, or the second attempt in `Start` would have no effect.
        GameConfigHandle.Data.Audio.MusicSystemStart = Trigger("unknown");
        Music.StartMusicSystem();
        GameConfigHandle.Data.Audio.MusicSystemStart = start;
        Start(a);
        Frames(30);
        Assert.Equal(0.5, Clock.MusicSystemPlaybackTimeSeconds, 0.02);
    }

    /// <summary>After a stutter, the clock can be ahead of the music. In this test, a wrong speed has the same effect.</summary>
    [Fact]
    public void A_clock_that_is_ahead_waits_for_the_music()
    {
        Start(a);
        Frames(60);
        var speed = Container.Resolve<PlaybackSpeed>()!;
        float last = 0;
        // For the first 60 frames of the loop, the clock alone would gain 3 seconds while the
        // music gains 1.
        speed.playbackSpeed = 3;
        for (var frame = 0; frame < 120; frame++)
        {
            if (frame == 60) speed.playbackSpeed = 1;
            Frames();
            Assert.True(Clock.MusicSystemPlaybackTimeSeconds >= last, $"The clock went back from {last}.");
            last = Clock.MusicSystemPlaybackTimeSeconds;
        }
        // The music has played 60 + 120 frames, which are 3 seconds. The clock must have come back
        // to it by waiting, since the loop forbids any step back.
        Assert.Equal(3, last, 0.25);
    }

    /// <summary>The clock must not go back, except after a seek or at the start of a song.</summary>
    [Fact]
    public void The_clock_matches_the_music_despite_random_seeks_and_pauses_and_song_changes()
    {
        Start(a);
        // The fixed seed repeats the same sequence in each run, so a failure can be reproduced.
        var random = new Random(3);
        bool paused = false, mayJump = false;
        // `waiting` counts the seeks whose sync point is still due, `settled` the frames since the
        // last random action.
        int waiting = 0, settled = 0, position = 0;
        // The first event that is posted gets the playing id 1. Here, it has started the music.
        const uint music = 1;
        float last = 0;
        // These are ten minutes of music, with a random action about twice a second.
        for (var frame = 0; frame < 36_000; frame++)
        {
            // The garbage collector mustn't take objects that only the music still needs.
            if (frame % 600 == 0) GC.Collect();
            if (random.Next(30) == 0)
            {
                settled = 0;
                // Of twelve equally likely numbers, 0 to 5 seek, 6 to 10 switch the pause on or
                // off, and 11 changes the song.
                switch (random.Next(12))
                {
                    case < 6:
                        mayJump = true;
                        Music.SetMusicToTime(random.Next(100_000));
                        waiting++;
                        Music.ListenForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, _ => waiting--);
                        break;
                    case < 11:
                        paused = !paused;
                        Audio.PostEvent(paused ? GameConfigHandle.Data.Audio.GameplayPause : GameConfigHandle.Data.Audio.GameplayUnpause);
                        break;
                    default:
                        Music.PrepareNextMusic(random.Next(2) == 0 ? a : b, playImmediately: true);
                        // The clock may jump, since the new song begins at its start.
                        mayJump = true;
                        // The unpause below lets the new song run in any case, so the flag must
                        // agree with it.
                        paused = false;
                        FramesUntil(() => !Vantor.Background.IsBusy);
                        Frames(3);
                        Audio.PostEvent(GameConfigHandle.Data.Audio.GameplayUnpause);
                        break;
                }
            }
            Frames();
            var now = Clock.MusicSystemPlaybackTimeSeconds;
            Assert.True(now >= last || mayJump, $"The clock went from {last} back to {now}.");
            last = now;
            // An action resets the count, and its own frame counts as the first. From the tenth
            // frame on, the clock may no longer go back and must match the music.
            if (++settled < 10) continue;
            mayJump = false;
            if (paused) continue;
            // A listener that was not called leaves the count above zero, and one called twice
            // brings it below.
            Assert.Equal(0, waiting);
            Assert.True(Audio.GetSourcePlayPosition(music, ref position));
            // The tolerance of 5 ms is less than a third of a frame.
            Assert.Equal(position / 1000f, now, 0.005);
        }
        Assert.Equal(0, Clock.DesyncedCount);
    }
}
