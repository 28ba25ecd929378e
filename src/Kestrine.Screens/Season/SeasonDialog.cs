using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Season;

/// <summary>
/// Shows the season's levels with their rewards. If the player has reached new levels since their last visit, these are shown first, one
/// after another.
/// </summary>
public sealed class SeasonDialog : UIDialog, Season_LevelsFiller.InteractionController
{
    const float LongestWay = 4;

    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly PremiumSeasonPassShopSystem premiumSeasonPassShopSystem = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;

    [Authored] SeasonElement passElement = null!;
    [Authored] SeasonLevelProgressBar? progressBar = null;
    [Authored] Season_LevelsFiller levelsFiller = null!;
    [Authored] SeasonDialogStickyElement nextRewardStickyElement = null!;
    [Authored] UIButton purchasePremiumButton = null!;
    /// <summary>Opens the list of the pass's rewards. Visible if the player already has the pass, or can't buy it now.</summary>
    [Authored] UIButton showPremiumRewardsButton = null!;
    /// <summary>Covers the column of the pass's rewards if the player doesn't have the pass.</summary>
    [Authored] SceneObject? passLock = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton seasonBoxDetailsBtn = null!;
    [Authored] RewardDetailsPopup? rewardDetailPopup = null;
    [Authored] FlowMotion? expiringSoonAni = null;
    [Authored] FlowMotion premiumPassNowActiveAni = null!;
    /// <summary>
    /// Played while the bar fills: <see cref="levelbar_digitChangedAni"/> for each point, and <see cref="levelbar_leveledUpAni"/> for each
    /// completed level.
    /// </summary>
    [Authored] FlowMotion? levelbar_digitChangedAni = null, levelbar_leveledUpAni = null;
    /// <summary>Played when a full bar is emptied for the next level.</summary>
    [Authored] FlowMotion? levelbar_nextLevelRefreshAni = null;

    /// <summary>If the player speeds up the level animation, it becomes faster by this factor.</summary>
    [Authored] float SkipSpeed = 6;
    /// <summary>How long it takes to show one new level, in seconds.</summary>
    [Authored] float levelUpScrollDuration = 0.5f;
    /// <summary>Whether the dialog closes when the player wins a song, since the home screen shows new songs.</summary>
    [Authored] bool closeDialogOnSongUnlock = false;

    QLLocker.LockToken? playSongScreenShowToken;
    Action? onClosedAction;
    bool isBarFull;

    public float ShownLevel { get; private set; }
    /// <summary>The index of the last level that the player has seen. -1 if they haven't seen the first one yet.</summary>
    public int LastSeenLevelIndex => (int)MathF.Floor(ShownLevel);

    /// <summary>No sound is played, since the animation of the levels begins with one.</summary>
    protected override AudioTrigger? GetOpenPopupSound() => null;
    protected override AudioTrigger? GetClosePopupSound() => null;

    float ReachedLevel => GetLevelAt(userSeasons.SeasonPoints);
    bool HasLevelsToShow => LastSeenLevelIndex < userSeasons.LevelIndex;

    [Inject]
    void Listen(Signal<Season_PremiumPassClaimed> passClaimed, Signal<TransactionStepUnseenEvent<SongAddedTransactionStep>> songAdded)
    {
        songAdded.Add(_ =>
        {
            if (closeDialogOnSongUnlock) TryClose();
        }, this);
        passClaimed.Add(_ =>
        {
            if (State == ScreenState.Active) StartRoutine(WelcomePassHolder());
        }, this);
        if (rewardDetailPopup) rewardDetailPopup.Object.Active = false;
        seasonBoxDetailsBtn.AddListener(OnSeasonBoxDetailsPressed);
        passElement.SeasonBoxButtonClickCallback = OnSeasonBoxDetailsPressed;
        AddExits(closeButtons);
        purchasePremiumButton.AddListener(OnPurchasePremiumPressed);
        showPremiumRewardsButton.AddListener(OnShowPremiumRewardsPressed);
    }

    /// <param name="onClosedAction">Called when the dialog has closed. It isn't kept for the next time that the dialog opens.</param>
    public void Setup(Action? onClosedAction) => this.onClosedAction = onClosedAction;

    protected override IEnumerator TransitionIn()
    {
        ShownLevel = FindLastSeenPlace();
        passElement.PauseCarouselBehaviour(false);
        Refresh();
        levelsFiller.Refresh(this);
        levelsFiller.GoToLevel(
            !HasLevelsToShow && userSeasons.FindFirstUnclaimedLevel() is { } waiting ? waiting.LevelIndex : LastSeenLevelIndex);
        yield return base.TransitionIn();
        yield return WelcomePassHolder();
        yield return PlayAllLevelUpAnimations();
        if (expiringSoonAni && seasonsFrontEnd.TryMarkSeenExpiringSoonAlert()) expiringSoonAni.PlayFromStart();
        if (playSongScreenController.Active) playSongScreenShowToken ??= playSongScreenController.HideSongElements();
    }

    /// <summary>
    /// Closes the dialog if the season ends while it is open. The home screen then tells the player that the season has ended.
    /// </summary>
    protected override void OnUpdate()
    {
        if (CanClose() && !interactionLocker.Locked && !gameCanvas.HasOtherDialogsApartFrom(this) && userSeasons.ShouldChangeSeasonNow())
            Close();
    }

    protected override IEnumerator TransitionOut()
    {
        playSongScreenShowToken?.Release();
        playSongScreenShowToken = null;
        return base.TransitionOut();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        levelsFiller.Clear();
        MarkLevelsSeen();
        passElement.PauseCarouselBehaviour(true);
        passElement.Cleanup();
        playSongScreenController.PlayCurrentSong();
        nextRewardStickyElement.Clear();
        var closed = onClosedAction;
        onClosedAction = null;
        closed?.Invoke();
        if (playSongScreenController.Active) playSongScreenController.ShowPostTransitionPopupsIfNotAlready();
        else seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired();
    }

    protected override void OnDestroyed()
    {
        playSongScreenShowToken?.Release();
        base.OnDestroyed();
    }

    /// <summary>Returns the last level that the player has seen. The fraction is their progress towards the next level.</summary>
    float FindLastSeenPlace()
    {
        var place = GetLevelAt(Math.Min(seasonsFrontEnd.LastSeenPoints, userSeasons.SeasonPoints));
        for (var i = 1; i <= userSeasons.LevelIndex; i++)
            if (userSeasons.GetIsNewLevel(i)) return Math.Clamp(place, i - 1, i - 0.01f);
        return place;
    }

    float GetLevelAt(int points)
    {
        var level = userSeasons.FindLevelIndexForPoints(points);
        int from = userSeasons.GetPointsRequiredForIndex(level), length = userSeasons.GetPointsRequiredForIndex(level + 1) - from;
        return length < 1 ? level : level + (points - from) / (float)length;
    }

    float GetPointsAt(float level) =>
        float.Lerp(
            userSeasons.GetPointsRequiredForIndex((int)MathF.Floor(level)),
            userSeasons.GetPointsRequiredForIndex(Math.Min((int)MathF.Floor(level) + 1, userSeasons.MaxLevelIndex)),
            level - MathF.Floor(level));

    public void Refresh()
    {
        if (!this) return;
        RefreshTheme();
        if (progressBar) progressBar.Draw(GetPointsAt(ShownLevel));
        purchasePremiumButton.Object.Active = premiumSeasonPassShopSystem.GetActiveShopItem() != null;
        showPremiumRewardsButton.Object.Active = !purchasePremiumButton.Object.Active;
        GameObjectUtils.SetActiveIfExists(passLock, !userSeasons.PremiumPassActive);
        levelsFiller.RefreshActiveElements();
    }

    public void RefreshTheme() => passElement.Refresh();

    IEnumerator PlayAllLevelUpAnimations()
    {
        var from = ShownLevel;
        var to = ReachedLevel;
        seasonsFrontEnd.LastSeenPoints = userSeasons.SeasonPoints;
        if (from >= to) yield break;

        using var inputLock = eventBus.LockInteraction("SeasonPassDialog.PlayAllLevelUpAnimations");
        if (progressBar) progressBar.SetFilling(true);
        var speed = 1f;

        // If there is no new level, the list doesn't scroll, and keeps showing the rewards that can be claimed.
        var scrolls = HasLevelsToShow;
        for (var passed = 0f; ShownLevel < to; passed += Time.Delta * speed)
        {
            yield return null;
            if (KeyNavigation.IsHurryAskedFor) speed = SkipSpeed;
            var level = Math.Min(to, from + passed * Math.Max(1 / levelUpScrollDuration, (to - from) / LongestWay));
            EmptyBarIfFull(speed);
            ShowWayTo(level);
            if (scrolls) levelsFiller.ShowPlace(level);
        }

        // The last step may show another row, which makes the list longer. So the position is set again in the next frame.
        yield return null;
        if (scrolls) levelsFiller.ShowPlace(ShownLevel);

        if (progressBar) progressBar.SetFilling(false);
        EmptyBarIfFull(speed);
        MarkLevelsSeen();
        Refresh();
    }

    void MarkLevelsSeen()
    {
        var news = UserSeasons.GetAnyNewSeasonLevelRoosterWildcardQuery();
        if (userRoosters.Contains(news))
            morvicClient.Execute(new MarkSeenRooster_MorvicAudit(gameConfig!.Root) { query = news.Query!, openEnded = news.OpenEnded });
    }

    void EmptyBarIfFull(float speed)
    {
        if (isBarFull && levelbar_nextLevelRefreshAni) levelbar_nextLevelRefreshAni.PlayFromStart(speed);
        isBarFull = false;
    }

    /// <summary>Lights up all rewards of the pass. This happens once, after the player has got the pass.</summary>
    IEnumerator WelcomePassHolder()
    {
        // This may run inside a command, and commands can't be nested.
        yield return null;
        var news = UserSeasons.GetPremiumPassNotSeenQuery();
        if (!userRoosters.Contains(news)) yield break;
        morvicClient.Execute(new MarkSeenRooster_MorvicAudit(gameConfig!.Root) { query = news.Query! });
        // Marked as seen, so that the home screen doesn't open this dialog again. If the pass came too late for the season, the home screen
        // still has to say so.
        rewardHelper.SendTransactionStepsSeenAudit(
            userTransactions.GetUnseenSteps<SeasonPremiumPassUnlockTransansactionStep>().Where(static step => step.IsValidNow));
        Refresh();
        using var inputLock = eventBus.LockInteraction("PlayPremiumPassPurchasedCoroutine");
        yield return premiumPassNowActiveAni.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    void ShowWayTo(float level)
    {
        var before = LastSeenLevelIndex;
        var pointsBefore = (int)GetPointsAt(ShownLevel);
        ShownLevel = level;
        isBarFull = LastSeenLevelIndex > before;

        if (progressBar && isBarFull) progressBar.Draw(GetPointsAt(LastSeenLevelIndex), LastSeenLevelIndex);
        else if (progressBar) progressBar.Draw(GetPointsAt(level));
        if (levelbar_digitChangedAni && (int)GetPointsAt(level) != pointsBefore) levelbar_digitChangedAni.PlayFromStart();
        if (seasonSettings.levelBarProgressRtpc is { } parameter && progressBar && progressBar.FillPercent is { } fill)
            eventBus.Fire(new PostAudioRTPC(parameter, fill));

        foreach (var row in levelsFiller.ActiveElements)
            if (!isBarFull) row.ShowWay();
            else if (row.Config?.HasAnyOf(before + 1, LastSeenLevelIndex) == true) row.PlayLevelCompleted();
            else row.Refresh();

        if (!isBarFull) return;
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.SeasonLevelUnlockScroll));
        if (levelbar_leveledUpAni) levelbar_leveledUpAni.PlayFromStart();
    }

    public void OnRewardSelected(Season_LevelRewardElement reward)
    {
        var template = reward.Reward;
        if (reward.Status != UserSeasons.LevelStatus.CanClaim) OnDetailsClicked(reward);
        else if (seasonsFrontEnd.CanClaimReward(template)) Claim(reward);
        else if (rewardDetailPopup) rewardDetailPopup.SetupForNotClaimable(template, reward.DetailPointerArea);
    }

    public void OnDetailsClicked(Season_LevelRewardElement reward)
    {
        var pointer = reward.LevelRewardPointer;
        var template = reward.Reward;
        var anchor = reward.DetailPointerArea;
        if (template is SeasonSongRewardTemplate) OnSeasonBoxDetailsPressed();
        else if (rewardDetailPopup && !seasonsFrontEnd.CanClaimReward(template)) rewardDetailPopup.SetupForNotClaimable(template, anchor);
        else if (rewardDetailPopup && rewardDetailPopup.CanShowReward(template))
            rewardDetailPopup.Setup(template, pointer.GetReward(), anchor);
        else if (pointer.RewardType == UserSeasons.RewardType.Premium && !userSeasons.PremiumPassActive) OnPurchasePremiumPressed();
    }

    void Claim(Season_LevelRewardElement reward)
    {
        // The carousel pauses, since a box and its songs have their own music.
        passElement.PauseCarouselBehaviour(true);
        if (rewardDetailPopup) rewardDetailPopup.Hide();
        var template = reward.LevelRewardPointer.GetReward();
        if (template is HardGatePassRewardTemplate)
        {
            // The home screen shows this reward, so the dialog closes.
            seasonsFrontEnd.ClaimLevel(reward.LevelRewardPointer, null, null);
            Close();
            return;
        }
        if (seasonsFrontEnd.ClaimLevel(reward.LevelRewardPointer, reward.Rect, OnShown, reward.Reward) == null) GoOn();
        // Rewards with random contents aren't refreshed yet, since they would reveal their contents before the player has opened them.
        else if (reward.Reward is not (SeasonSongRewardTemplate or CosmeticGachaBoxRewardTemplate)) Refresh();

        void OnShown()
        {
            if (template is GachaBoxRewardTemplate or BeatmapRewardTemplate)
                eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.SeasonRewardOpenFinished));
            GoOn();
        }

        void GoOn()
        {
            if (!this) return;
            passElement.PauseCarouselBehaviour(false);
            Refresh();
        }
    }

    public void OnSkipLevelClicked() =>
        seasonsFrontEnd.ShowBuyLevelDialog(() => coroutineRunner.StartCoroutine(ShowBoughtLevel()), onCloseStart: Refresh);

    IEnumerator ShowBoughtLevel()
    {
        passElement.PauseCarouselBehaviour(true);
        yield return PlayAllLevelUpAnimations();
        if (this) passElement.PauseCarouselBehaviour(false);
    }

    void OnSeasonBoxDetailsPressed() => OpenAbove<SeasonBoxDetailsDialog>();

    void OnPurchasePremiumPressed()
    {
        if (userSeasons.ShouldChangeSeasonNow() || premiumSeasonPassShopSystem.GetActiveShopItem() is not { } pass) return;
        OpenAbove<SeasonPurchasePremiumPassDialog>(dialog => dialog.Setup(pass));
    }

    void OnShowPremiumRewardsPressed()
    {
        if (userSeasons.ShouldChangeSeasonNow()) return;
        OpenAbove<SeasonPurchasePremiumPassDialog>(static dialog => dialog.Setup(null), seasonSettings.premiumPassShopPreviewDialogAsset);
    }

    void OpenAbove<T>(Action<T>? setup = null, VantorAsset? own = null) where T : UIDialog =>
        coroutineRunner.StartCoroutine(ShowAbove(setup, own));

    IEnumerator ShowAbove<T>(Action<T>? setup, VantorAsset? own) where T : UIDialog
    {
        if (rewardDetailPopup) rewardDetailPopup.Hide();
        passElement.PauseCarouselBehaviour(true);
        yield return screenManager!.ShowDialog(own, vantorFactory, setup);
        if (!this) yield break;
        passElement.PauseCarouselBehaviour(false);
        Refresh();
    }
}
