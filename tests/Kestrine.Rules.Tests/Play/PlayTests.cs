/*
 * Sends the start, the continuation and the end of a song play to the rules and checks what the
 * player gets, what is recorded and when the rules refuse. The constructor sets up a chart of
 * three notes, two grades, checkpoint rewards and retry prices; Own then lets the player win the
 * song and returns its record. A play needs Start before End, and an accepted End closes it, so
 * the next End needs another Start. Tests read the balances, the record and the events raised
 * since Own.
 */
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Play;

public class PlayTests : BoxesTest
{
    readonly BeatmapTemplate song;
    readonly Grade bronze, gold;

    public PlayTests()
    {
        song = Beatmaps[0];
        SongDifficulty easy = new(Root) { id = 1, idLabel = "easy" };
        Songs.SongDifficulties = [easy];
        // The chart has three notes. With validation enabled, the reported hits must account for
        // exactly these, which is why End reports three by default.
        BeatmapInteractionsTemplate chart = new(Root) { InteractionData = [new(Root), new(Root), new(Root)] };
        Songs.BeatmapVariants = [new(Root) { id = 1, Difficulty = easy, InteractionsReference = chart }];
        foreach (var beatmap in Beatmaps) beatmap.BeatmapVariantReference = Songs.BeatmapVariants[0];
        bronze = Grade(1, 0.5f);
        gold = Grade(2, 0.9f);
        Config.Grades = [bronze, gold];
        // Only gold counts as a medal, so a bronze grade gives a star but isn't expected to be
        // celebrated.
        Config.FrontEndConfig.MedalGrades = [gold];
        // The highest score also serves as the limit to which larger absolute scores are cut.
        Config.TopOfFunnelConfig.DisplayScoresForDifficulty = [new(Root) { Difficulty = easy, MaxScore = 1000 }];
        // The rewards up to and including the checkpoint reached are added up. End reports
        // checkpoint 1, counted from 0, so a play pays 10 + 20 = 30.
        Config.TopOfFunnelConfig.RewardForCheckPointReached = [Soft(10), Soft(20), Soft(40)];
        RetryGameplayOptionEntry first = new(Root) { HardCurrencyCost = 10, CanUseVideoAd = true };
        RetryGameplayOptionEntry next = new(Root) { HardCurrencyCost = 20 };
        Config.TopOfFunnelConfig.RetryGameplayOptions = [new(Root) { Entries = [first, next] }];
        // Continuing a play costs gems only as long as this requirement is not met.
        Config.FtueConfig.freeGemSkipRequirement = new(Root) { requirements = [new RequirePlatform(Root) { platform = Platform.IOS }] };
        Config.Gameplay.validationEnabled = true;

        // The id doubles as the rank and the number of stars, so bronze is worth one star and gold
        // two.
        Grade Grade(uint id, float fraction) => new(Root)
        {
            id = id, rank = (int)id, starsForAchievingGrade = (int)id, idLabel = "grade" + id,
            requiredScoreFractions = [new(Root) { Difficulty = easy, RequiredScoreFraction = fraction }],
        };
        // This local function hides the inherited currency of the same name, which therefore has
        // to be reached through base.
        CurrencyRewardTemplate Soft(int amount) => new(Root) { Currency = base.Soft, Amount = amount };
    }

    /// <summary>
    /// Builds a result that the rules accept for the chart above. The absolute score follows from
    /// the fraction and the maximum of 1000, so 0.6 becomes 600; fewer or more than three hits make
    /// the result invalid.
    /// </summary>
    RhythmGameEnded_MorvicAudit End(double score, int hits = 3) => new(Root)
    {
        song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 1, maxStreak = 3,
        score = new(Root) { normalizedScore = score, absoluteScore = (int)(score * 1000) },
        scoreTypeCounts = [new(Root) { scoreType = ScoreType.A, count = hits }],
    };

    void Start() => Do(new RhythmGameStarted_MorvicAudit(Root) { song = song, uniqueId = "play" });

    /// <summary>
    /// Clears the events after winning the song, so that later checks see only what the plays have
    /// raised.
    /// </summary>
    BeatmapTO Own()
    {
        Begin();
        Win([song]);
        Events.Clear();
        return Profile.beatmaps!.beatmaps[0];
    }

    [Fact]
    public void A_completed_play_gives_its_rewards_and_is_recorded()
    {
        var record = Own();
        Start();
        Do(End(0.6));
        // The 30 soft currency reach the balance and also count towards the first box slot. A
        // score of 0.6 lies between bronze at 0.5 and gold at 0.9, so it earns one star.
        Assert.Equal((30, 30, 1), (Balance(Soft), SlotState.slots[0].currentAmount, Balance(Stars)));
        Assert.Equal((600, 0.6, 1, 0, 1),
            (record.HighestScore!.absoluteScore, record.HighestScore.normalizedScore, record.PlayedCount, record.UnfinishedPlayCount,
                record.HighestCheckpoint));
        Assert.Equal(bronze, record.HighestGrade);
        // A better score raises two events, one for the song and one without a song.
        Assert.Equal([song, null], Events.OfType<HighScoreChangedEvent>().Select(evt => evt.Song));
        var ended = Assert.Single(Events.OfType<RhythmGameEndedEvent>());
        Assert.Equal((600, true, bronze), (ended.Score, ended.FinishedSong, ended.SongCompletedData.GradeAchieved));
        Assert.Equal([10, 20, 1], ended.RewardedCurrencies.Select(reward => reward.amount));
        // Listeners learn of the new high scores before they are told that the play has ended.
        Assert.True(Events.FindLastIndex(evt => evt is HighScoreChangedEvent) < Events.IndexOf(ended));
        Assert.Single(Profile.transactions!.unseenTransactions);

        Events.Clear();
        Start();
        Do(End(0.6));
        // Checkpoint rewards are paid again for the same result, but the star is given only once.
        // An equal score is no new high score.
        Assert.Equal((60, 1), (Balance(Soft), Balance(Stars)));
        Assert.Empty(Events.OfType<HighScoreChangedEvent>());
        Assert.Empty(Events.OfType<NewGradeAchievedEvent>());
    }

    /// <summary>
    /// The variant has five stars and the play reaches only checkpoint 1. Both results are paid the
    /// same 30, but only the result type decides whether the song counts as finished.
    /// </summary>
    [Theory]
    [InlineData(SongResultType.TotallyComplete, true)]
    [InlineData(SongResultType.Fail, false)]
    public void A_completed_song_counts_as_finished_even_without_its_last_checkpoints(SongResultType result, bool hasReachedEnd)
    {
        Songs.BeatmapVariants[0].NumStars = 5;
        var record = Own();
        Start();
        var end = End(0.2);
        end.resultType = result;
        Do(end);
        Assert.Equal((30, hasReachedEnd), (Balance(Soft), record.HasReachedEndBefore()));
    }

    /// <summary>The first perfect play of a song is celebrated even if the player already has its medal.</summary>
    [Fact]
    public void A_new_medal_and_the_first_perfect_play_of_a_song_are_celebrated()
    {
        Own();
        // 0.95 earns gold for the first time, 0.97 brings nothing new, the first 1 is the first
        // perfect play, and the second 1 brings nothing new again.
        foreach (var score in (double[])[0.95, 0.97, 1, 1])
        {
            Start();
            Do(End(score));
        }
        Assert.Equal([(null, false), (gold, true)], Get<UserTransactions>().GetSteps<GradeAchievedTransactionStep>()
            .Select(step => (step.GradeBefore, step.IsPerfectGrade)));
        // The perfect play doesn't change the grade, so there is only one event for a new grade,
        // and the two stars for gold are given once.
        Assert.Single(Events.OfType<NewGradeAchievedEvent>());
        Assert.Equal((2, 1), (Balance(Stars), Get<UserGrades>().GetHighestGradeCount(gold)));
    }

    [Fact]
    public void The_result_of_a_play_can_be_sent_again_after_the_rules_have_refused_it()
    {
        Own();
        Refuses(ErrorCodes.RhythmGameNotActive, End(0.6));
        Start();
        // Two hits don't match three notes. The refusal must leave the play active, or the
        // corrected result below would fail for want of a start.
        Refuses(ErrorCodes.Validation_HitsDoesNotMatch, End(0.6, hits: 2));
        Do(End(0.6));
    }

    /// <summary>A hold that ends in a swipe is judged at both ends.</summary>
    [Fact]
    public void A_note_that_is_judged_twice_counts_once()
    {
        // The plain hit totals are chosen to mislead. One tap comes with a total of 3, which
        // equals the chart's notes, yet tap and hold make only 2 and are refused. Two taps come
        // with a total of 5, but 2 + 1 = 3 notes are accepted.
        RhythmGameEnded_MorvicAudit Play(int taps)
        {
            var end = End(0.6, hits: 2 * taps + 1);
            end.interactionTypeAndCountPerStreakMultiplier =
                [Count(GameInteractionType.Tap, taps), Count(GameInteractionType.HoldFlick, 1)];
            return end;
        }

        InteractionTypeAndCountsPerStreakMultiplier Count(GameInteractionType kind, int count) =>
            new(Root) { InteractionType = kind, ScoreTypeCounts = [new(Root) { scoreType = ScoreType.A, count = count }] };

        Own();
        Start();
        Refuses(ErrorCodes.Validation_HitsDoesNotMatch, Play(taps: 1));
        Do(Play(taps: 2));
    }

    /// <summary>
    /// Normalised scores are brought into the range from 0 to 1, with NaN counting as 0, and
    /// absolute scores into the range from 0 to 1000.
    /// </summary>
    [Theory]
    [InlineData(double.NaN, -5, 0, 0)]
    [InlineData(-1, int.MaxValue, 0, 1000)]
    [InlineData(double.PositiveInfinity, 1001, 1, 1000)]
    public void Invalid_scores_are_corrected_before_they_are_added_to_the_lifetime_score(
        double normalized, int absolute, double normalizedSum, int absoluteSum)
    {
        var record = Own();
        Start();
        var end = End(0);
        end.score = new(Root) { normalizedScore = normalized, absoluteScore = absolute };
        Do(end);
        Assert.Equal((normalizedSum, absoluteSum), (record.NormalizedLifetimeScore, record.AbsoluteLifetimeScore));
    }

    [Fact]
    public void A_play_that_fails_at_once_counts_as_unfinished_and_gives_no_rewards()
    {
        var record = Own();
        Start();
        // This result has neither score nor hits, yet it is accepted in spite of the validation.
        Do(new RhythmGameEnded_MorvicAudit(Root) { song = song, resultType = SongResultType.Fail });
        Assert.Equal((0, 1, 0), (record.PlayedCount, record.UnfinishedPlayCount, Balance(Soft)));
        // A new start succeeds only if the failed play was closed.
        Start();
    }

    [Fact]
    public void A_failed_play_can_be_continued_for_gems_or_by_watching_an_ad()
    {
        // Of the 15 gems, 8 were bought. The price of 10 uses up the bought ones first and takes 2
        // of the others, which leaves 5 gems and a bought balance of 0.
        Profile.currencies = [new(Root) { currency = Hard, amount = 15 }];
        Profile.boughtPremiumBalance = 8;
        Own();
        Start();
        Do(new ContinueRhythmGame_MorvicAudit(Root) { retryCount = 1 });
        Assert.Equal((5, 0), (Balance(Hard), Profile.boughtPremiumBalance));
        Assert.Equal(-10, Assert.Single(Events.OfType<ContinueRhythmGameEvent>()).BalanceChanges[Hard].Change);
        // The second retry costs 20 gems, but only 5 are left.
        Refuses(ErrorCodes.CanNotAfford, new ContinueRhythmGame_MorvicAudit(Root) { retryCount = 2 });

        // The ad pays for one retry and leaves the gems alone. The flag is used up by it, so the
        // same command is then refused, as 5 gems don't cover the price of 10.
        Profile.videoAds!.continueGameplayForFreeAvailable = true;
        Do(new ContinueRhythmGame_MorvicAudit(Root) { retryCount = 1 });
        Assert.Equal(5, Balance(Hard));
        Refuses(ErrorCodes.CanNotAfford, new ContinueRhythmGame_MorvicAudit(Root) { retryCount = 1 });
    }

    [Fact]
    public void No_further_song_can_be_played_while_all_box_slots_are_full()
    {
        Config.Config.HardGateEnabled = true;
        Config.CampaignGachaBoxesSettings.hardGateValidationEnabled = true;
        Own();
        Earn(3 * SlotAmount);
        RhythmGameStarted_MorvicAudit start = new(Root) { song = song, uniqueId = "play" };
        Refuses(ErrorCodes.PlayerHardGated, start);

        // Watching an ad opens the gate for a single play; the next start is refused again.
        Profile.hardGates!.hardGateUnblockedByAd = true;
        Do(start);
        Do(End(0.6));
        Refuses(ErrorCodes.PlayerHardGated, start);

        // A player who chose the song just before the pass ended may play it.
        Profile.hardGates.hardGatePassExpiry = Now.AddSeconds(-90);
        Do(start);
        Do(End(0.6));

        // Full boxes don't prevent plays for events, which have their own limits.
        Profile.hardGates.hardGatePassExpiry = default;
        LiveOpsSongShuffleEventTemplate shuffle = new(Root) { id = 1 };
        // The error is about the event that isn't running, not about the full slots, which shows
        // that the gate was passed.
        Refuses(ErrorCodes.LiveOpsEvent_SongStart_GameNotActive,
            new RhythmGameStarted_MorvicAudit(Root) { song = song, uniqueId = "play", associatedLiveOpsEvent = shuffle });
    }
}
