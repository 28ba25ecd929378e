using System.Collections;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Season;

public sealed class SeasonHomeScreenElementState : TypedFlowMultiToggle<SeasonHomeScreenElementState.State>
{
    public enum State
    {
        Active, ReachedEndNoRewards, PremiumActive, HasClaimableRewards, RequirementLocked, HasUpcomingSeason, HasNothing,
    }
}

/// <summary>
/// Shows the season on the home screen: a ring for the player's progress with the next reward in it, and the number of rewards that can be
/// claimed.
/// </summary>
public sealed class SeasonHomeScreenElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly Signal<TransactionStepSeenEvent<CurrencyTransactionStep>> currencySeen = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly Signal<Season_LevelRewardClaimedEvent> claimed = null!;
    [Inject] readonly Signal<Season_PremiumPassClaimed> passClaimed = null!;
    [Inject] readonly Signal<Season_SeasonChangedEvent> seasonChanged = null!;
    [Inject] readonly Signal<SeasonsFrontEnd.Season_ShowSeasonStartedSequenceEvent> seasonStarted = null!;

    static readonly TimeSpan earliestAnnouncement = TimeSpan.FromDays(14);

    /// <summary>Hidden if there is no current season and none is announced.</summary>
    [Authored] SceneObject? visuals = null;
    [Authored] SceneObject? running = null, comingSoon = null;
    /// <summary>
    /// <see cref="reachedEndNoRewards"/> is visible if all rewards of the season have been claimed, and <see cref="premiumActive"/> if the
    /// player has the season's pass.
    /// </summary>
    [Authored] SceneObject? reachedEndNoRewards = null, premiumActive = null;
    [Authored] SeasonHomeScreenElementState? states = null;
    [Authored] SeasonElement? passElement = null;
    [Authored] TamberText? seasonTitleTxt = null;
    /// <summary>The trigger for a tutorial that starts after a new season has been shown.</summary>
    [Authored] string seasonStartedAniEndedFtueTrigger = "";
    [Authored] UIButton openDialogBtn = null!;
    /// <summary>A badge with the number of rewards that can be claimed. If null, the button's own badge shows this number.</summary>
    [Authored] Rooster? claimRooster = null;
    [Authored] Season_LevelRewardElement? rewardElement = null;
    [Authored] SeasonLevelProgressBar? progressBar = null;
    [Authored] FlowMotion? seasonStartedAni = null;

    bool IsComingSoon => !userSeasons.HasActiveSeason && userSeasons.IsRequirementsMet()
        && userSeasons.FindSeasonNowOrUpcoming()?.startTime < userSeasons.ExecutionTimestampWithOffset + earliestAnnouncement;

    [Inject]
    void Listen()
    {
        claimed.Add(_ => Refresh(), this);
        passClaimed.Add(_ => Refresh(), this);
        seasonChanged.Add(_ => RefreshWithBar(), this);
        seasonStarted.Add(_ =>
        {
            if (!Object.ActiveInHierarchy) return;
            RefreshWithBar();
            if (seasonStartedAni) StartRoutine(ShowSeasonStarted(seasonStartedAni));
        }, this);
        seasonsFrontEnd.SeasonLeft += Refresh;
        if (progressBar) progressBar.Drawn += Refresh;
        if (!progressBar || !progressBar.CountsByItself) currencySeen.Add(_ => RefreshWithBar(), this);
        openDialogBtn.AddListener(OpenDialog);
    }

    protected override void OnDestroyed()
    {
        if (seasonsFrontEnd != null) seasonsFrontEnd.SeasonLeft -= Refresh;
    }

    public override void TransitionIn() => Refresh();

    /// <summary>Refreshes the element when it becomes visible again, since it isn't updated while the home screen hides it.</summary>
    protected override void OnEnabled()
    {
        if (userSeasons != null) Refresh();
    }

    void RefreshWithBar()
    {
        if (progressBar) progressBar.InitialiseCurrencyValue();
        else Refresh();
    }

    /// <summary>Refreshes the element. New points are included only after the player has seen them arrive.</summary>
    public void Refresh()
    {
        if (passElement) passElement.TryRefresh();

        // While the season changes, the old one counts as over, since the player has already seen its last dialog.
        var isRunning = userSeasons.HasActiveSeason && !(seasonsFrontEnd.IsChangingSeason && userSeasons.ShouldChangeSeasonNow());
        GameObjectUtils.SetActiveIfExists(running, isRunning);
        // A season that has already begun isn't announced, since it is about to appear with an animation of its own.
        var isAnnounced = IsComingSoon && !userSeasons.ShouldChangeSeasonNow();
        GameObjectUtils.SetActiveIfExists(comingSoon, isAnnounced);
        GameObjectUtils.SetActiveIfExists(visuals, isRunning || isAnnounced);
        GameObjectUtils.SetActiveIfExists(premiumActive, isRunning && userSeasons.PremiumPassActive);
        UIUtils.TrySetLoc(seasonTitleTxt, isRunning ? TamberLang.GetTranslator("season-homescreen-title")
            .Bind("name", SeasonElement.GetLocalisedName(userSeasons.ActiveSeason)) : TamberLang.GetTranslator("season-tile"));

        if (!isRunning)
        {
            ShowWaiting(0);
            GameObjectUtils.SetActiveIfExists(reachedEndNoRewards, false);
            if (rewardElement) rewardElement.Object.Active = false;
            ShowState(hasClaimableRewards: false);
            return;
        }

        var points = progressBar ? progressBar.DrawnPoints ?? 0 : userCurrencies.GetLastSeenValue(userSeasons.SeasonPointsCurrency);
        var waiting = userSeasons.GetAllClaimableRewards();
        if (waiting is [var lowest, ..] && lowest.Level!.pointsRequired > points) waiting = [];
        ShowWaiting(waiting.Count);
        var isDone = waiting.Count == 0 && userSeasons.ReachedEndLevel();
        GameObjectUtils.SetActiveIfExists(reachedEndNoRewards, isDone);
        ShowState(waiting.Count > 0);

        var shown = waiting is [var first, ..] ? first : FindNext(userSeasons.FindLevelIndexForPoints((int)points) + 1);
        if (!rewardElement) return;
        rewardElement.Setup(shown, isReachedYet: !userSeasons.GetIsNewLevel(shown.LevelIndex));
        if (isDone) rewardElement.Object.Active = false;
    }

    void ShowWaiting(int count)
    {
        if (claimRooster) claimRooster.SetNewRooster(count > 0, count);
        else openDialogBtn.EnableNewRooster(count > 0, count);
    }

    void ShowState(bool hasClaimableRewards)
    {
        if (!states) return;
        states.Setup();
        states[SeasonHomeScreenElementState.State.Active] = userSeasons.HasActiveSeason;
        states[SeasonHomeScreenElementState.State.ReachedEndNoRewards] = !hasClaimableRewards && userSeasons.ReachedEndLevel();
        states[SeasonHomeScreenElementState.State.PremiumActive] = userSeasons.PremiumPassActive;
        states[SeasonHomeScreenElementState.State.HasClaimableRewards] = hasClaimableRewards;
        states[SeasonHomeScreenElementState.State.RequirementLocked] =
            !userSeasons.HasActiveSeason && !userSeasons.IsRequirementsMet();
        states[SeasonHomeScreenElementState.State.HasUpcomingSeason] = IsComingSoon;
        states[SeasonHomeScreenElementState.State.HasNothing] = !IsComingSoon;
    }

    UserSeasons.LevelRewardPointer FindNext(int level)
    {
        var free = userSeasons.CreateRewardPointer(level, UserSeasons.RewardType.Free);
        return free.GetReward() != null ? free : userSeasons.CreateRewardPointer(level, UserSeasons.RewardType.Premium);
    }

    IEnumerator ShowSeasonStarted(FlowMotion motion)
    {
        using (eventBus.LockInteraction("SeasonStartedAni"))
        {
            // A season may already have rewards to claim when it begins. They are shown only after the animation.
            ShowState(hasClaimableRewards: false);
            yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
            Refresh();
        }
        if (seasonStartedAniEndedFtueTrigger != "")
            ftueTriggers.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, seasonStartedAniEndedFtueTrigger, createResult: true));
    }

    void OpenDialog()
    {
        if (seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired(TellIfNoSeasonRuns)) return;
        if (userSeasons.HasActiveSeason) screenManager.RequestDialog<SeasonDialog>(dialog => dialog.Setup(OnSeasonDialogClosed));
        else TellIfNoSeasonRuns();
    }

    /// <summary>Refreshes the element, since the player has now seen the new levels.</summary>
    void OnSeasonDialogClosed()
    {
        if (this) Refresh();
    }

    void TellIfNoSeasonRuns()
    {
        if (userSeasons.HasActiveSeason || !userSeasons.IsRequirementsMet()) return;
        popupSignal.Dispatch(new()
        {
            PrefabAsset = Config.GameConfig.UIConfig.Screens.PopupBoxScreen,
            DescriptionLoc = TamberLang.GetTranslator("season-inactive-dialog-body"),
            ButtonALoc = TamberLang.GetTranslator("season-inactive-dialog-btn"),
        });
    }
}
