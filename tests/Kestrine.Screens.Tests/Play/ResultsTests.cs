using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Continue;
using Kestrine.Screens.Results;
using Kestrine.Screens.Totaliser;

namespace Kestrine.Screens.Tests.Play;

public sealed class ResultsTests : IDisposable
{
    readonly PlayScreensStage stage = new();

    public void Dispose() => stage.Dispose();

    GameResultPlayerData Result(double score, double? previous = null, Transaction? earned = null, int reached = 5, int paid = 5,
        SongResultType ending = SongResultType.TotallyComplete, int points = 0)
    {
        var scoring = stage.Get<GameScoring>();
        return new(new()
        {
            GameSetup = stage.Setup, Beatmap = stage.Beatmap, ResultType = ending,
            ScoreTypeCounts = scoring.ScoreTypeCounts, InteractionTypeCounts = scoring.InteractionTypeCounts, ScoreForInteractions = points,
            ScoreForStages = 0, AbsoluteMaxScoreForStages = 0, CheckpointReached = reached, CheckpointsEarned = paid, MaxStreak = 10,
            MaxStreakMultiplier = 2,
        })
        {
            Score = Score(score),
            PreviousScore = previous is { } best ? Score(best) : null,
            SongCompletedData = earned == null ? null : new("", new(), null, earned, null!),
            PreviousGrade = previous is { } old ? stage.Get<GradingSystem>().CalculateGradeFromScore(Score(old), stage.Beatmap) : null,
        };
    }

    static BeatmapScore Score(double fraction) => new() { normalizedScore = fraction, absoluteScore = (int)(fraction * 100_000) };

    [Theory]
    [InlineData(1, 0, 0.85, "results-best-streak-without-miss")]
    [InlineData(1, 1, 0.85, "results-best-streak-with-misses")]
    [InlineData(1, 1, 0.97, "results-best-streak")]
    [InlineData(0, 0, 0.85, "results-best-streak")]
    [InlineData(0, 26, 0.25, "results-best-streak-with-misses")]
    [InlineData(0, 0, 0.25, "results-best-streak")]
    public void The_text_about_the_longest_streak_depends_on_misses_and_inexact_hits(int loose, int missed, double score, string text)
    {
        var counts = stage.Get<GameScoring>().ScoreTypeCounts;
        (counts[ScoreType.C], counts[ScoreType.Miss]) = (loose, missed);
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(score), static () => { }, static () => { });
        Assert.Equal(
            TamberLang.GetTranslator(text).Bind("streak", 10).ToString(),
            screen.Object.Find("Counts/Tiles/Streak")!.Get<TamberText>()!.Text);
    }

    [Fact]
    public void The_results_screen_accepts_only_one_press_and_only_after_the_score_was_shown()
    {
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        var answers = "";
        screen.Setup(Result(0.85, previous: 0.3), () => answers += "continue ", () => answers += "retry ");
        screen.Enter();
        screen.OnBackButton();
        stage.Frames(5);
        Assert.Equal("", answers);
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        Assert.Equal(4, screen.GetAllInChildren<FlowMultiToggle>().Count(star => star["Active"]));
        Assert.Equal("85,000", screen.Object.Find("Sequence/Dial/Score")!.Get<TamberText>()!.Text);

        screen.Object.Find("Buttons/Retry")!.Get<UIButton>()!.OnTapped();
        screen.OnBackButton();
        Assert.True(stage.Until(() => screen.State == ScreenState.Inactive));
        stage.Frames(2);
        Assert.Equal("retry ", answers);
    }

    [Theory]
    [InlineData(0, null, false)]
    [InlineData(0.05, null, true)]
    [InlineData(0.05, 0.0, true)]
    [InlineData(0.05, 0.04, true)]
    [InlineData(0.5, 0.5, false)]
    [InlineData(0.5, 0.6, false)]
    public void A_first_score_and_every_better_one_count_as_a_new_best(double score, double? previous, bool isNewBest)
    {
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(score, previous), null, null);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        Assert.Equal(isNewBest, screen.Object.Find("Sequence/Best")!.ActiveInHierarchy);
    }

    [Theory]
    [InlineData(null, "results-verdict-1")]
    [InlineData(0.95, "results-verdict-0")]
    public void A_player_with_a_better_earlier_score_is_not_praised_for_a_good_start(double? previous, string verdict)
    {
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(0.25, previous), null, null);
        Assert.Equal(TamberLang.GetTranslator(verdict).ToString(), screen.Object.Find("Sequence/Verdict/Words")!.Get<TamberText>()!.Text);
    }

    [Fact]
    public void The_comforting_text_after_a_poor_play_does_not_overlap_the_banner_for_a_new_best_score()
    {
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(0.07, previous: 0.04), null, null);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        stage.Frames(60);
        var fromTop = new[] { "Verdict/Comfort", "Verdict/Comfort/Hint", "Stars", "Best" }
            .Select(name => screen.Object.Find("Sequence/" + name)!.Get<UIRect>()!.ScreenArea).ToList();
        Assert.All(fromTop.Zip(fromTop.Skip(1)), static pair => Assert.InRange(pair.Second.Max.Y, 0, pair.First.Y));
    }

    [Fact]
    public void The_ring_shows_each_grade_at_its_configured_position()
    {
        var dial = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen").GetInChildren<ResultsScoreRadialElement>(true)!;
        dial.Setup(Result(0.5));
        foreach (var grade in stage.Get<GradingSystem>().GetSortedGradesAscending(BeatmapVariantType.Regular))
            Assert.Equal(grade.radialScoreDisplayFraction,
                dial.ConvertNormalisedScoreToRadialFraction(grade.requiredScoreFractions[0].RequiredScoreFraction), 0.001f);
        Assert.Equal(0, dial.ConvertNormalisedScoreToRadialFraction(0));
        Assert.Equal(1, dial.ConvertNormalisedScoreToRadialFraction(1), 0.001f);
    }

    [Theory]
    [InlineData(0.02)]
    [InlineData(0.3)]
    [InlineData(0.6)]
    [InlineData(0.85)]
    [InlineData(1)]
    public void The_previous_best_score_overlaps_neither_the_ring_nor_the_medal(double best)
    {
        const float lightBegins = 318, medal = 110;
        var dial = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen").GetInChildren<ResultsScoreRadialElement>(true)!;
        dial.Setup(Result(0.5, best));
        stage.Frames(10);
        var marker = dial.GetInChildren<ResultsBestScoreMarkerElement>(true)!;
        var label = marker.GetInChildren<TamberText>(true)!.Rect;
        var middle = marker.Rect.AnchoredPosition + label.AnchoredPosition;
        var ends = new[] { middle - new Vector2(label.Width / 2, 0), middle + new Vector2(label.Width / 2, 0) };
        Assert.All(ends, end => Assert.InRange(end.Length(), 0, lightBegins));
        Assert.All(ends, end => Assert.InRange(Vector2.Distance(end, dial.Object.Find("StampPlace")!.Rect!.AnchoredPosition), medal, 1000));
    }

    [Theory]
    [InlineData(0.854, 0.67, true)]
    [InlineData(0.75, 0.72, true)]
    [InlineData(0.85, 0.3, true)]
    [InlineData(0.3, 0.36, true)]
    [InlineData(0.4, 0.4, false)]
    public void The_marks_of_the_previous_best_score_and_of_a_rival_do_not_overlap(double best, double rival, bool isNamed)
    {
        var dial = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen").GetInChildren<ResultsScoreRadialElement>(true)!;
        dial.Setup(Result(0.05, best));
        var marker = Assets.Load<Template>("screens/showdown/result_marker")!.Instantiate(dial.Object.Find("Showdown"))
            .Get<ResultsPlayerMarkerElement>()!;
        dial.PlaceElementOnRadial(marker, Score(rival).absoluteScore, marker.DistanceFromCenter);
        marker.KeepClearOf(dial);
        stage.Frames(10);
        var own = dial.GetInChildren<ResultsBestScoreMarkerElement>(true)!;
        var label = own.GetInChildren<TamberText>(true)!;
        Assert.Equal(isNamed, label.Object.Active);
        Assert.NotEqual(isNamed, marker.Covers(own.Rect.AnchoredPosition + label.Rect.AnchoredPosition, label.Rect.Area.Size));
    }

    sealed class Mark : UIElement, iResultsScoreRadialProgressElement
    {
        public int Hits;
        public void ProgressHit() => Hits++;
        void iResultsScoreRadialProgressElement.Destroy() { }
    }

    [Fact]
    public void The_filling_ring_triggers_each_mark_once_even_if_the_mark_is_added_later()
    {
        var dial = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen").GetInChildren<ResultsScoreRadialElement>(true)!;
        dial.Setup(Result(0.5));
        stage.Frames(10);
        Mark AddMark(int score)
        {
            var mark = new SceneObject("Mark", dial.Object).Add<Mark>();
            mark.Object.Add<UIRect>();
            dial.PlaceElementOnRadial(mark, score, 100);
            return mark;
        }
        var (low, high) = (AddMark(30_000), AddMark(70_000));
        foreach (var fill in new[] { 0, 0.2f, 0.45f, 0.5f }) dial.OnScoreFillValueChanged(fill);
        Assert.Equal((1, 0), (low.Hits, high.Hits));
        Assert.Equal((1, 0), (AddMark(10_000).Hits, AddMark(90_000).Hits));
    }

    [Theory]
    [InlineData(0.7, 4)]
    [InlineData(1, 5)]
    [InlineData(0.1, 0)]
    [InlineData(1, 3, 20)]
    public void Each_grade_on_the_ring_adds_its_share_of_the_season_points(double score, int grades, int points = 47)
    {
        var earned = stage.Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        earned.AddStep(new CurrencyTransactionStep(stage.Get<UserSeasons>().SeasonPointsCurrency!, points, 0));
        var dial = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen").GetInChildren<ResultsScoreRadialElement>(true)!;
        dial.Setup(Result(score, earned: earned));
        stage.Frames(10);
        int CountShown() => dial.GetAllInChildren<ResultsScoreRadialCurrencyGroupElement>(true).Count(group => group.Object.Active);
        Assert.Equal(0, CountShown());
        dial.OnScoreFillValueChanged(1);
        Assert.Equal(grades, CountShown());
    }

    [Theory]
    [InlineData(0, 0, false, "results-no-coins-begun")]
    [InlineData(5, 0, false, "results-no-coins-missed")]
    [InlineData(5, 0, true, null)]
    [InlineData(5, 1, false, null)]
    [InlineData(1, 0, false, "results-no-coins-begun", 700)]
    public void The_results_of_a_play_that_earned_no_coins_explain_how_to_earn_some(
        int reached, int paid, bool isOfDailyShuffle, string? text, int points = 0)
    {
        if (isOfDailyShuffle) stage.Setup.AssociatedLiveOpsEvent = new LiveOpsSongShuffleEventTemplate(stage.Config.Root);
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        var nothing = stage.Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        screen.Setup(Result(0.05, earned: nothing, reached: reached, paid: paid, points: points), null, null);
        var sign = screen.GetInChildren<ResultsNoCoinsElement>(true)!.Object;
        Assert.Equal(text != null, sign.Active);
        if (text != null) Assert.Equal(TamberLang.GetTranslator(text).ToString(), sign.Find("Text")!.Get<TamberText>()!.Text);
    }

    /// <summary>If each text shrank on its own, the earned amounts would become smaller than the other texts.</summary>
    [Fact]
    public void All_texts_in_the_row_of_earnings_share_one_font_size()
    {
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(0.5), null, null);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        var row = screen.Object.Find("Earned/Row")!;
        foreach (var chip in row.Children) chip.Active = true;
        stage.Frames(3);
        Assert.Single(row.GetAllInChildren<TamberText>().Select(static text => text.DrawnFontSize).Distinct());
        Assert.Equal(row.Parent!.Rect!.ScreenArea.Width, row.Rect!.ScreenArea.Width, 1f);
        Assert.All(row.Children, chip => Assert.True(chip.Rect!.ScreenArea.Width < row.Rect.ScreenArea.Width));
    }

    [Theory]
    [InlineData(SongResultType.Fail, true, true)]
    [InlineData(SongResultType.Fail, false, false)]
    [InlineData(SongResultType.TotallyComplete, true, false)]
    public void The_results_of_a_tour_song_that_was_ended_early_say_that_its_points_are_lost(
        SongResultType ending, bool isOfTour, bool isLost)
    {
        if (isOfTour) stage.Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate(stage.Config.Root);
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(0.3, ending: ending), null, null);
        Assert.Equal(isLost, screen.GetInChildren<TotaliserEvent_NoPointsElement>(true)!.Object.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_warning_about_full_boxes_appears_only_after_plays_that_can_earn_coins(bool isOfShowdown)
    {
        if (isOfShowdown) stage.Setup.AssociatedLiveOpsEvent = new LiveOpsLeaderboardEventTemplate(stage.Config.Root);
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        // This player has no box slot into which the play's coins could go.
        screen.Setup(Result(0.5), null, null);
        Assert.Equal(!isOfShowdown, screen.GetInChildren<ResultsFullBoxesElement>(true)!.Object.Active);
    }

    [Fact]
    public void The_results_show_the_season_points_even_if_another_currency_is_configured_for_them()
    {
        var settings = stage.Get<SeasonSettingsTemplate>();
        var usual = settings.pointsCurrency;
        try
        {
            settings.pointsCurrency = stage.Get<GameConfig>().CommonCurrencies.StarsCurrency;
            var earned = stage.Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
            earned.AddStep(new CurrencyTransactionStep(settings.pointsCurrency!, 47, 0));
            var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
            screen.Setup(Result(0.7, earned: earned), () => { }, () => { });
            var shown = Assert.Single(screen.GetAllInChildren<CurrencyGainedResultElement>(true), element => element.Object.Active);
            Assert.Equal("SeasonPoints", shown.Object.Name);
        }
        finally
        {
            settings.pointsCurrency = usual;
        }
    }

    [Fact]
    public void Coins_for_record_boxes_are_shown_as_a_sum_that_counts_up()
    {
        var cash = stage.Add<ResultsCashRewardElement>(Template.Parse("cash", """
            <Template id="cash">
              <ResultsCashRewardElement activeRoot="#Shown" cashRewardText="#Shown"/><Object name="Shown"><TamberText/></Object>
            </Template>
            """));
        var label = cash.GetInChildren<TamberText>()!;
        cash.Setup(null!, Result(0.5));
        Assert.False(label.Object.Active);

        var earned = stage.Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        foreach (var amount in new[] { 30, 12 })
            earned.AddStep(new CampaignGachaBoxSlotTransactionStep(stage.Config.CampaignGachaBoxSlots[0], amount, 0));
        cash.Setup(null!, Result(0.5, earned: earned));
        cash.OnAddCashAmount(new(100, Tween: true));
        Assert.Equal((true, "42"), (label.Object.Active, label.Text));
        Assert.True(stage.Until(() => label.Text == "142"));
    }

    [Theory]
    [InlineData("<SongResultsScreen/>")]
    [InlineData("""<SongResultsScreen scoreSequence="#."/><ResultsScoreSequenceElement/><ResultsCashRewardElement/>""")]
    [InlineData("""
        <SongResultsScreen scoreSequence="#." masterChainSeqWithoutQuests="#."/><FlowChain steps="#Grades #Fill #Stars #Grade"/>
        <CoroutineChainStep id="Grades"/><CoroutineChainStep id="Stars"/><CoroutineChainStep id="Grade"/>
        <MotionChainStep id="Fill" animSequencer="#Rise"/><ImageFillCustomAction id="Up"/>
        <FlowMotion id="Rise" Activation="Never"><Step Duration="0.2"><Custom customActions="#Up"/></Step></FlowMotion>
        <ResultsScoreSequenceElement radialScore="#." waitForGradesStep="#Grades" waitForStarsStep="#Stars" gradeAchievedStep="#Grade"/>
        <ResultsScoreRadialElement scoreFillAction="#Up" gradeCheckpointPrefab="#Mark"/>
        <Object name="Mark" size="10 10"><ResultsScoreRadialGradeElement/></Object>
        """)]
    public void A_results_screen_whose_template_omits_parts_can_still_be_left(string parts)
    {
        var screen = stage.Add<SongResultsScreen>(Template.Parse("bare", $"""<Template id="bare" at="fill">{parts}</Template>"""));
        var hasLeft = false;
        screen.Setup(Result(0.85, previous: 0.3), () => hasLeft = true, null);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        screen.CloseNow();
        Assert.True(stage.Until(() => hasLeft));
    }

    [Fact]
    public void The_medal_and_the_banner_for_a_new_best_score_appear_immediately_if_no_animation_shows_them()
    {
        var sequence = stage.Add<ResultsScoreSequenceElement>(Template.Parse("still", """
            <Template id="still">
              <ResultsScoreSequenceElement gradeAchievedElement="#Won" newBestElement="#Best"/>
              <Use template="songs/grade" name="Won"/><Object name="Best"/>
            </Template>
            """));
        sequence.Setup(Result(0.85, previous: 0.3));
        Assert.Equal((true, true), (sequence.Object.Find("Won")!.Active, sequence.GetNewBestElement()!.Active));
        sequence.Setup(Result(0.01, previous: 0.3));
        Assert.Equal((false, false), (sequence.Object.Find("Won")!.Active, sequence.GetNewBestElement()!.Active));
    }

    [Fact]
    public void Season_points_on_the_ring_can_stay_hidden_until_the_ring_is_filled_up_to_them()
    {
        var points = stage.Add<ResultsScoreRadialCurrencyGroupElement>(Template.Parse("heap", """
            <Template id="heap">
              <ResultsScoreRadialCurrencyGroupElement currencyElementPrefab="#Point" group="#."/><CanvasGroup/>
              <Object name="Point"><ResultsScoreRadialCurrencyElement/></Object>
            </Template>
            """));
        foreach (var (amount, isHidden) in new[] { (5, false), (2, true) })
        {
            points.Setup(null, amount, isHidden);
            stage.Frames(1);
            Assert.Equal(amount, points.GetAllInChildren<ResultsScoreRadialCurrencyElement>().Count());
            Assert.Equal(isHidden ? 0 : 1, points.Object.Get<CanvasGroup>()!.Alpha);
        }
        points.ProgressHit();
        Assert.Equal(1, points.Object.Get<CanvasGroup>()!.Alpha);
    }

    [Fact]
    public void Every_grade_has_a_sound() =>
        Assert.All(stage.Config.Grades, static grade => Assert.NotNull(grade.rewardedAudioEvent));

    /// <summary>The ring's animation starts the stars' animations, which only begin to move a frame later.</summary>
    [Fact]
    public void A_flying_star_starts_at_its_grade_on_the_ring()
    {
        var screen = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen");
        screen.Setup(Result(0.85), static () => { }, static () => { });
        screen.Enter();
        Dictionary<SceneObject, float> distances = [];
        Assert.True(stage.Until(() =>
        {
            foreach (var star in screen.Object.Find("Sequence")!.Children.Where(static child => child.Active && child.Name == "Flying"))
                distances.TryAdd(star, screen.GetAllInChildren<ResultsScoreRadialGradeElement>()
                    .Min(grade => Vector3.Distance(grade.Object.Position, star.Position)));
            return screen.State == ScreenState.Active;
        }));
        Assert.Equal(4, distances.Count);
        Assert.All(distances.Values, static distance => Assert.InRange(distance, 0, 1));
    }

    [Fact]
    public void The_ring_shows_medals_only_if_the_score_has_earned_all_stars()
    {
        // Configures the two best grades as medals.
        stage.Config.FrontEndConfig.MedalGrades = [.. stage.Config.Grades.OrderBy(grade => grade.rank).TakeLast(2)];
        var dial = stage.Add<SongResultsScreen>("results/rhythm_game_results_screen").GetInChildren<ResultsScoreRadialElement>(true)!;
        foreach (var (score, grades, lastStar) in new[] { (0.3, 3, 1f), (0.7, 5, 0.6f) })
        {
            dial.Setup(Result(score));
            stage.Frames(10);
            Assert.Equal(grades, dial.GetAllInChildren<ResultsScoreRadialGradeElement>(true).Count(grade => grade.Object.Active));
            Assert.Equal(lastStar, dial.GetScoreFillFromFraction(0.6f), 0.001f);
        }
    }

    [Fact]
    public void The_song_ends_when_the_countdown_of_the_continue_screen_runs_out()
    {
        var screen = stage.Add<RhythmGameContinueScreen>("results/rhythm_game_continue_screen");
        List<RhythmGameContinueScreenResult> results = [];
        stage.Setup.ContinueScreenCountDownOverrideSec = 100;
        screen.Setup(results.Add, stars: 9, finishCount: 2);
        screen.Enter();
        // Each press of the back key takes a second off the countdown.
        for (var i = 0; i < 99; i++) Assert.True(screen.OnBackButton());
        stage.Frames(2);
        Assert.Empty(results);
        Assert.True(stage.Until(() => results.Count > 0));
        stage.Frames(30);
        Assert.Equal([new(RhythmGameContinueScreenResult.ResultType.End, 0, 9, 2)], results);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(3, true)]
    public void The_continue_screen_shows_a_gem_only_if_continuing_costs_gems(int stars, bool costs)
    {
        var screen = stage.Add<RhythmGameContinueScreen>("results/rhythm_game_continue_screen");
        screen.Setup(null, stars, finishCount: 1);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        Assert.Equal(costs, screen.GetAllInChildren<Image>(true).First(image => image.Name == "Currency").Object.Active);
    }

    [Theory]
    [InlineData(0, true, false)]
    [InlineData(1000, false, true)]
    public void Players_who_cannot_pay_to_continue_can_always_leave(int gems, bool canLeave, bool canContinue)
    {
        stage.Config.TopOfFunnelConfig.RetryCountdown = 0;
        stage.Get<UserCurrencies>().Increase(
            new CurrencyAmountTO(stage.Config.Root) { currency = stage.Config.CommonCurrencies.HardCurrency, amount = gems }, null);
        var screen = stage.Add<RhythmGameContinueScreen>("results/rhythm_game_continue_screen");
        screen.Setup(null, stars: 3, finishCount: 1, blockExit: true);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        UIButton Button(string name) => screen.GetAllInChildren<UIButton>(true).First(button => button.Name == name);
        Assert.Equal((canLeave, canContinue), (Button("Exit").Object.Active, Button("Continue").Interactable));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    [InlineData(true, 2, true)]
    public void A_player_must_tap_twice_to_leave_a_song_whose_points_would_be_lost(bool isOfTour, int taps, bool putsQuestionAway = false)
    {
        stage.Config.TopOfFunnelConfig.RetryCountdown = 0;
        if (isOfTour) stage.Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate(stage.Config.Root);
        var screen = stage.Add<RhythmGameContinueScreen>("results/rhythm_game_continue_screen");
        screen.Setup(null, stars: 3, finishCount: 1);
        screen.Enter();
        Assert.True(stage.Until(() => screen.State == ScreenState.Active));
        var exit = screen.GetAllInChildren<UIButton>().First(static button => button.Name == "Exit");
        for (var tap = 1; tap <= taps; tap++)
        {
            Assert.Equal(ScreenState.Active, screen.State);
            exit.OnTapped();
            if (putsQuestionAway) screen.GetAllInChildren<TamberText>(true).First(static text => text.Name == "Sure").Object.Active = false;
        }
        Assert.NotEqual(ScreenState.Active, screen.State);
    }
}
