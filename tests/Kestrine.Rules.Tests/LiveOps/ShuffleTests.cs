/*
 * Plays the daily shuffle event, which offers three songs at a time and allows three plays a day.
 * Each test starts a season, wins all twelve songs and calls UpdateEvents to start the day's run;
 * after that it works with Shuffle.SongChoices, which changes as plays are completed. Separate
 * tests cover extra plays from ads, songs that aren't on offer and plays that are broken off.
 */
namespace Kestrine.Rules.Tests.LiveOps;

public class ShuffleTests : EventsTest
{
    readonly LiveOpsSongShuffleEventTemplate daily;

    public ShuffleTests() : base(12)
    {
        daily = new(Root) { id = 3, idLabel = "daily", startTime = Monday, endTime = Monday.AddYears(1),
            repeatDuration = TimeSpan.FromDays(1), numSongs = 3, numPlays = 3 };
        LiveOpsEvents = [daily];
        Config.LiveOpsEventSettings.recentSongsHistoryCount = 3;
        // A Bronze play gives 10 season points, and times 1.5 that makes 15, so three plays give
        // the 45 expected below.
        Config.LiveOpsEventSettings.shuffleEvt = new(Root) { maxIncompleteSongsAllowed = 1,
            pointMultiplierByDifficulties = [new(Root) { Difficulty = Easy, Value = 1.5f }] };
    }

    LiveOpsSongShuffleEvent Shuffle => Get<UserLiveOpsEvents>().FindAnyTyped<LiveOpsSongShuffleEvent>()!;

    [Fact]
    public void A_shuffle_event_offers_three_new_songs_for_each_of_three_plays()
    {
        BeginInSeason();
        Win(Beatmaps);
        UpdateEvents();
        for (var play = 0; play < 3; play++)
        {
            // Kept before the play, because the property gives other songs afterwards.
            var songs = Shuffle.SongChoices;
            Assert.Equal(3, songs.Distinct().Count());
            Play(songs[0], daily);
            // The songs that were just on offer aren't offered again.
            Assert.Empty(Shuffle.SongChoices.Intersect(songs));
        }
        Assert.Equal((45, 45, false, 0), (Balance(SeasonPoints), Shuffle.PointsEarned, Shuffle.CanPlayMore(), Shuffle.SongChoices.Count));
        Assert.Contains(LiveOpsEventUtils.GetEventCompleteNotSeenRoosterQueryFor(Shuffle).Query!, Profile.roosters!.queryStrings);
        Refuses(ErrorCodes.SongShuffleEvent_CanNotPlaySong, new RhythmGameStarted_MorvicAudit(Root) { song = Beatmaps[0],
            uniqueId = "play", associatedLiveOpsEvent = daily });

        Now = Monday.AddDays(1).AddSeconds(1);
        Reload();
        Begin();
        // The new day's run has the same template, so the old one is ended first and the count of
        // attempts starts at 0.
        UpdateEvents();
        Assert.Equal((0, 3), (Shuffle.NumAttemptsDone, Shuffle.SongChoices.Count));
    }

    [Fact]
    public void Only_an_ad_watched_for_the_shuffle_event_gives_another_play()
    {
        BeginInSeason();
        Win(Beatmaps);
        UpdateEvents();
        for (var play = 0; play < 3; play++) Play(Shuffle.SongChoices[0], daily);
        // This ad names the daily event too; only its type differs, and the type decides.
        Watch(VideoAdInProgressType.Results);
        Assert.False(Shuffle.CanPlayMore());
        Watch(VideoAdInProgressType.SongChoiceEvent);
        Assert.Equal((true, 3), (Shuffle.CanPlayMore(), Shuffle.SongChoices.Count));

        void Watch(VideoAdInProgressType type)
        {
            Do(new StartAdWatch_MorvicAudit(Root) { AdInProgress = new(Root) { WatchType = type, SongChoiceEvent = daily } });
            Do(new EndAdWatch_MorvicAudit(Root) { adWasRewarded = true });
        }
    }

    [Fact]
    public void Only_a_song_on_offer_can_be_played_for_the_event()
    {
        BeginInSeason();
        Win(Beatmaps);
        UpdateEvents();
        // The player owns all the songs, so the refusal is only about the offer.
        Refuses(ErrorCodes.SongShuffleEvent_CanNotPlaySong, new RhythmGameStarted_MorvicAudit(Root)
        {
            song = Beatmaps.Except(Shuffle.SongChoices).First(), uniqueId = "play", associatedLiveOpsEvent = daily,
        });
    }

    [Fact]
    public void The_first_abandoned_play_costs_no_attempt()
    {
        BeginInSeason();
        Win(Beatmaps);
        UpdateEvents();
        for (var lost = 0; lost < 3; lost++)
        {
            StartPlay(Shuffle.SongChoices[0], daily);
            Do(new RhythmGameEnded_MorvicAudit(Root) { song = Shuffle.SongChoices[0], resultType = SongResultType.Quit });
            // One incomplete play is allowed: after the first the count is still 0, after the
            // second 1, after the third 2.
            Assert.Equal(lost, Shuffle.NumAttemptsDone);
        }
    }
}
