using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Home;

/// <summary>
/// Lets the last play's rewards fly to their places: stars to the song and from there to the star road, a new medal onto the song, and
/// currencies to the bar. Each reward is marked as seen when it arrives, so that none is lost if the game ends before.
/// </summary>
public sealed class PlayRewardsElement : UIElement
{
    [Inject] readonly PlaySongScreenModel model = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;

    [Authored] SongBestScoreElement? bestScoreElement = null;
    [Authored] UIRect songToSongElementOffscreenRect = null!;
    [Authored] UIRect currencyRewardSourceRect = null!;
    [Authored] UIRect? newMedalFlyInFrom = null, newMedalFlyInTo = null;
    [Authored] FlowMotion? newMedalLands = null;
    [Authored] CoroutineChainStep animateStarsToSongElementStep = null!;
    [Authored] CoroutineChainStep? newMedalFlyInCoroutineStep = null;
    [Authored] CoroutineChainStep animateCurrencyRewardsStep = null!;
    [Authored] CoroutineChainStep animateStarsToMilestoneElementStep = null!;
    [Authored] float delayBetweenAnimatingStarsToSongElement = 0.5f;
    [Authored] float delayBetweenAnimatingStarsToMilestoneElement = 0.3f;

    /// <summary>Seconds in which all stars leave for the star road, even if they come from several plays.</summary>
    const float MaxTimeForStars = 1;
    const float LeavingSpeed = 8, AtOnceSpeed = 1000;

    List<CurrencyTransactionStep> starSteps = [], currencySteps = [];
    GradeAchievedTransactionStep? newMedal;
    /// <summary>The song whose rewards are shown. Meanwhile the player may select another one.</summary>
    BeatmapTO? rewardedBeatmap;
    CurrencyHUD hud = null!;
    int totalStars, newStars;
    float speed = 1;

    public UIRect CurrencyRewardSourceRect => currencyRewardSourceRect;

    protected override void OnCreated()
    {
        animateStarsToSongElementStep.ActionCall = AnimateStarsToSongElement;
        animateStarsToSongElementStep.SkipCallback = Hurry;
        animateCurrencyRewardsStep.SkipCallback = Hurry;
        if (newMedalFlyInCoroutineStep) newMedalFlyInCoroutineStep.ActionCall = MedalFlyInCoroutine;
        animateCurrencyRewardsStep.ActionCall = AnimateCurrencyRewards;
        animateStarsToMilestoneElementStep.ActionCall = AnimateStarsToMilestoneElement;
    }

    /// <summary>Speeds up the flying rewards and all that follow, after the player has tapped to skip.</summary>
    void Hurry(BaseChainStep.SkipOverrideSettings? settings)
    {
        speed = settings is { SkipType: BaseChainStep.SkipType.Immediate } ? AtOnceSpeed : settings?.SkipSpeed ?? 1;
        flyingCurrencies.Hurry(speed);
    }

    /// <summary>Shows the song's stars and medal, and the player's currencies, as they were before the play.</summary>
    public void Prepare(CurrencyHUD currencyHUD)
    {
        hud = currencyHUD;
        speed = 1;
        rewardedBeatmap = model.CurrentBeatmapTO;

        var gains = userTransactions.GetUnseenSteps<CurrencyTransactionStep>(RewardSource.SongEnd)
            .Where(static step => step.AmountGained > 0).ToLookup(IsStars);
        starSteps = [.. gains[true]];
        currencySteps = [.. gains[false]];
        // If the player started a song while rewards were flying, some of them had already been added to the counters. The counters go back
        // to what the player saw last, and all rewards are shown again.
        ShowLastSeen();

        totalStars = rewardedBeatmap.GetTotalStarsAchieved();
        // After several plays in a row, only the new stars of the last play are animated. If another song is selected by now, it can't show
        // more new stars than it has.
        var lastPlay = userTransactions.GetUnseenSteps<TransactionStep>(RewardSource.SongEnd)
            .MaxBy(static step => step.Uid)?.ParentTransaction;
        var starsOfLastPlay = starSteps.Where(step => step.ParentTransaction == lastPlay).Sum(static step => step.AmountGained);
        newStars = Math.Min(starsOfLastPlay, totalStars);
        if (newStars > 0 && bestScoreElement) bestScoreElement.TemporarilyShowStarCount(totalStars - newStars);

        List<GradeAchievedTransactionStep> medals = [.. userTransactions.GetUnseenSteps<GradeAchievedTransactionStep>(RewardSource.SongEnd)
            .Where(step => step.BeatmapTemplate == model.CurrentBeatmapTemplate)];
        newMedal = medals.MaxBy(static step => (step.GradeAfter?.rank ?? 0, step.IsPerfectGrade));
        if (newMedal != null && newMedalFlyInCoroutineStep && bestScoreElement)
            bestScoreElement.SetMedal(medals.MinBy(static step => step.GradeBefore?.rank ?? 0)!.GradeBefore, false);
    }

    /// <summary>
    /// Tells the sound system how many stars the song has, since the sounds that follow may depend on that. Each new star also has its own
    /// sound when it lands.
    /// </summary>
    public void SetupTotalStarAudio()
    {
        var audio = gameConfig.Audio;
        AudioTrigger?[] targets =
            [audio.TargetStars0, audio.TargetStars1, audio.TargetStars2, audio.TargetStars3, audio.TargetStars4, audio.TargetStars5];
        eventBus.Fire(new PostAudioTrigger(targets[Math.Min(totalStars, targets.Length - 1)]));
        if (newStars == 0) eventBus.Fire(new PostAudioTrigger(audio.NewStars0));
    }

    StarElement? GetStar(int index) => bestScoreElement ? bestScoreElement.GetStar(index) : null;

    bool IsStars(CurrencyTransactionStep step) => step.Currency == gameConfig.CommonCurrencies.StarsCurrency;

    IEnumerator AnimateStarsToSongElement()
    {
        if (newStars == 0 || gameConfig.Audio.StarsFlyToSongFlyingCurrency is not { } pile) yield break;

        var flying = 0;
        for (var i = 0; i < newStars; i++)
        {
            var number = totalStars - newStars + i;
            if (GetStar(number) is not { } star) continue;
            flying++;
            flyingCurrencies.AnimateCurrency(new()
            {
                FlyingCurrencyDefinition = pile, Source = songToSongElementOffscreenRect, Destination = star.StarSourceRectTransform,
                Delay = delayBetweenAnimatingStarsToSongElement * i,
                OnComplete = () =>
                {
                    flying--;
                    if (star && model.CurrentBeatmapTO == rewardedBeatmap) star.Setup(true);
                    eventBus.Fire(new PostAudioTrigger(GetStarSound(number)));
                },
            });
        }

        while (flying > 0) yield return null;
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.StarsFinishAwardingToSong));
    }

    /// <summary>Returns the sound of a star. Each star of a song has a higher sound than the one before.</summary>
    AudioTrigger? GetStarSound(int number) => number switch
    {
        0 => gameConfig.Audio.NewStars1,
        1 => gameConfig.Audio.NewStars2,
        2 => gameConfig.Audio.NewStars3,
        3 => gameConfig.Audio.NewStars4,
        _ => gameConfig.Audio.NewStars5,
    };

    IEnumerator MedalFlyInCoroutine()
    {
        if (newMedal == null || model.CurrentBeatmapTO != rewardedBeatmap) yield break;

        if (newMedalFlyInFrom && newMedalFlyInTo
            && (newMedal.GradeAfter?.flyingCurrenciesToMainMenuHolder ?? newMedal.GradeAfter?.flyingCurrenciesToHolder) is { } flight)
        {
            var hasArrived = false;
            flyingCurrencies.AnimateCurrency(new()
            {
                FlyingCurrencyDefinition = flight, Source = newMedalFlyInFrom, Destination = newMedalFlyInTo,
                OnComplete = () => hasArrived = true,
            });
            while (!hasArrived) yield return null;
            if (model.CurrentBeatmapTO != rewardedBeatmap) yield break;
        }

        if (bestScoreElement) bestScoreElement.SetMedal(newMedal.GradeAfter, newMedal.IsPerfectGrade);
        eventBus.Fire(new PostAudioEvent(
            newMedal.IsPerfectGrade ? gameConfig.FrontEndConfig.perfectGradeRewardAudio : newMedal.GradeAfter?.rewardedAudioEvent));
        if (newMedalLands)
        {
            RunMedalPercentageUpdater(newMedalLands.Duration);
            yield return newMedalLands.PlayCoroutine(SequenceEventActions.PlayFromStart);
        }

        rewardHelper.SendTransactionStepSeenAudit(newMedal);
    }

    /// <summary>Lets the medal's sound change during its animation. Can also be called by the template's own animations.</summary>
    public void RunMedalPercentageUpdater(float duration) =>
        StartRoutine(eventBus.PostProgress(gameConfig.Audio.RTPCCurrencyMedalFlockSeqPercent, duration, static () => Time.Delta));

    /// <summary>Lets the currencies fly to the bar. Each currency flies as a single amount, even if it was won in several steps.</summary>
    IEnumerator AnimateCurrencyRewards()
    {
        var flying = 0;
        foreach (var gains in GetUnseen(currencySteps).GroupBy(static step => step.Currency!))
        {
            flying++;
            hud.UpdateCurrency(
                Collect(gains.Key, gains.First().AmountBefore, gains.Sum(static step => step.AmountGained), gains.First().Uid),
                currencyRewardSourceRect, onComplete: () => flying--);
        }
        while (flying > 0) yield return null;
        rewardHelper.SendTransactionStepsSeenAudit(currencySteps);
    }

    IEnumerator AnimateStarsToMilestoneElement()
    {
        var steps = GetUnseen(starSteps);
        if (steps is not [var first, ..] || first.Currency is not { } stars) yield break;

        var gained = steps.Sum(static step => step.AmountGained);
        var flying = gained;
        var lastUid = steps.Max(static step => step.Uid);
        for (var i = 0; i < gained; i++)
        {
            // If these stars already count as seen, the player has left the home screen between two of them, and the bar has counted the
            // remaining ones.
            if (first.Seen) yield break;
            var from = GetStar(Math.Max(0, totalStars - gained) + i);
            hud.UpdateCurrency(
                Collect(stars, first.AmountBefore + i, 1, lastUid + i), from ? from.StarSourceRectTransform : null,
                onComplete: () => flying--);
            yield return new WaitSeconds(Math.Min(delayBetweenAnimatingStarsToMilestoneElement, MaxTimeForStars / gained) / speed);
        }

        while (flying > 0) yield return null;
        rewardHelper.SendTransactionStepsSeenAudit(starSteps);
    }

    /// <summary>Leaves out steps that have been seen in the meantime: the player may have left home and come back at once.</summary>
    static List<CurrencyTransactionStep> GetUnseen(List<CurrencyTransactionStep> steps) => steps.FindAll(static step => !step.Seen);

    /// <summary>Creates a step that is only used for display.</summary>
    static CurrencyTransactionStep Collect(CurrencyDefinition currency, int before, int gained, int uid)
    {
        CurrencyTransactionStep step = new(currency, gained, before);
        step.BaseStepTO!.uid = uid;
        return step;
    }

    /// <summary>
    /// Speeds up the flying rewards, and marks all rewards as seen that need no screen of their own. Boxes and songs are shown later, on
    /// their own screens.
    /// </summary>
    public IEnumerator Settle()
    {
        flyingCurrencies.Hurry(LeavingSpeed);
        while (flyingCurrencies.AnimatingCurrencies) yield return null;
        flyingCurrencies.ResetSpeedMultiplier();
        List<TransactionStep> left = [.. userTransactions.GetUnseenSteps<TransactionStep>(RewardSource.SongEnd)
            .Where(static step => step is CurrencyTransactionStep or CampaignGachaBoxSlotTransactionStep or GradeAchievedTransactionStep)];
        if (left.Count > 0) Logger.InfoCh("Transactions", "HandleNextTransitionEndPopup removing songEndTransaction that has steps in");
        rewardHelper.SendTransactionStepsSeenAudit(left);
        if (bestScoreElement) bestScoreElement.Draw();
        newStars = 0;
        newMedal = null;
        ShowLastSeen();
    }

    void ShowLastSeen() =>
        hud.UpdateCurrenciesToLastSeenValue(currencySteps.Concat(starSteps).Select(static step => step.Currency!).Distinct());
}
