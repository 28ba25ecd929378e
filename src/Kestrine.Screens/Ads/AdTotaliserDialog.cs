using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Ads;

/// <summary>The ad ladder: each ad that the player watches completes a step, and the reward at the top is a song.</summary>
public sealed class AdTotaliserDialog : UIDialog
{
    const int TooManyRewards = 9054;

    [Inject] readonly UserAdTotaliser userAdTotaliser = null!;
    [Inject] readonly AdTotaliserClient adTotaliserClient = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly GenericRewardProcess rewardProcess = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly UIContainer uiContainer = null!;

    [Authored] UIButton closeButton = null!;
    [Authored] UIButton watchAdButton = null!;
    [Authored] SceneObject activeState = null!, cooldownState = null!;
    /// <summary>The song at the top of the ladder.</summary>
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] TamberText numberOfAdsRequiredLabel = null!;
    [Authored] SceneObject adsNotAvailableLabel = null!;
    [Authored] ScrollView scrollRect = null!;
    [Authored] AdTotaliserElement totaliserElementPrefab = null!;
    /// <summary>Holds the ladder's steps. If null, they are placed beside their prefab.</summary>
    [Authored] SceneObject? totaliserParent = null;
    /// <summary>The text below the lowest step, which explains how the ladder works.</summary>
    [Authored] SceneObject? totaliserDescriptionContainer = null;
    [Authored] TimeElement cooldownTimeElement = null!;
    [Authored] FlowMotion cooldownToActiveStateAnimation = null!;
    [Authored] FlowMotion finalRewardUnlockedAnimation = null!;
    /// <summary>The point of the player's step that is scrolled to the middle of the view: 0 is its lower edge, 1 its upper one.</summary>
    [Authored] float elementCentreHotspot = 0.9f;

    readonly List<AdTotaliserElement> totaliserElements = [];
    TotaliserTemplate? currentTotaliser;
    int adsWatchedCount;
    bool inCooldownState, isAnimating, hasWonSong;

    [Inject]
    void Listen(Signal<AdTotaliserUpdatedEvent> adTotaliserUpdated, Signal<TransactionStepUnseenEvent<SongAddedTransactionStep>> songAdded)
    {
        AddExits(closeButton);
        watchAdButton.AddListener(HandleWatchAdSelected);
        // Any step of the ladder may give a song, not only the top one: its reward may be cards that fill a case.
        songAdded.Add(_ => hasWonSong = true, this);
        adTotaliserUpdated.Add(_ =>
        {
            if (State != ScreenState.Inactive && !adTotaliserClient.CurrentlyWatchingAd && !isAnimating) Refresh();
        }, this);
    }

    protected override IEnumerator TransitionIn()
    {
        inCooldownState = false;
        isAnimating = false;
        hasWonSong = false;
        SetupTotaliser();
        Refresh();
        coroutineRunner.StartCoroutine(WaitAndThenScrollToNextElement());
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        // If a song was won, its own music plays next.
        if (!hasWonSong) playSongScreenController.PlayCurrentSong();
        return base.TransitionOut();
    }

    /// <summary>Builds the ladder's steps, the top one first.</summary>
    void SetupTotaliser()
    {
        foreach (var element in totaliserElements) element.Object.Destroy();
        totaliserElements.Clear();
        currentTotaliser = userAdTotaliser.CurrentTotaliser;
        adsWatchedCount = userAdTotaliser.NumberOfAdsWatchedInCurrentTotaliser;

        var ladder = totaliserParent ? totaliserParent : totaliserElementPrefab.Object.Parent;
        totaliserElementPrefab.Object.Active = true;
        for (var required = currentTotaliser?.totalCountRequired ?? 0; required > 0; required--)
        {
            var element = vantorFactory.InstantiateFromPrefab(totaliserElementPrefab, ladder)!;
            element.Setup(required);
            totaliserElements.Add(element);
        }
        totaliserElementPrefab.Object.Active = false;

        if (totaliserDescriptionContainer) totaliserDescriptionContainer.SiblingIndex = int.MaxValue;
        SetupIntermediateRewards();
    }

    /// <summary>Shows the rewards on the way to the top, alternating between right and left. The reward at the top is the song.</summary>
    void SetupIntermediateRewards()
    {
        var isLeft = false;
        foreach (var element in totaliserElements)
            foreach (var reward in userAdTotaliser.CurrentTotaliserRewards ?? [])
            {
                if (reward.countRequired != element.AdsRequiredCount) continue;
                if (reward.countRequired == currentTotaliser!.totalCountRequired) continue;
                element.SetupReward(isLeft, reward.reward);
                if (reward.countRequired <= adsWatchedCount) element.SetRewardCollected();
                isLeft = !isLeft;
            }
    }

    void Refresh()
    {
        if (userAdTotaliser.TopRewardBeatmap is { } top) songInfoElement.Setup(top);
        var isOnCooldown = userAdTotaliser.IsOnCooldown();
        if (isOnCooldown) cooldownTimeElement.InitialiseWithDebugOffset(userAdTotaliser.GetAdTotaliserCooldownEndTime());
        else if (inCooldownState || currentTotaliser != userAdTotaliser.CurrentTotaliser)
        {
            SetupTotaliser();
            cooldownToActiveStateAnimation.PlayFromStart();
            coroutineRunner.StartCoroutine(WaitAndThenScrollToNextElement());
        }

        inCooldownState = isOnCooldown;
        cooldownState.Active = isOnCooldown;
        activeState.Active = !isOnCooldown;
        numberOfAdsRequiredLabel.SetLoc(
            TamberLang.GetTranslator("ad-ladder-text").Bind("count", currentTotaliser?.totalCountRequired ?? 0));

        if (!isOnCooldown) PlaySong();
        FillTotaliser();
    }

    void PlaySong()
    {
        if (userAdTotaliser.TopRewardBeatmap?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    void FillTotaliser()
    {
        foreach (var element in totaliserElements)
        {
            element.SetFilled(element.AdsRequiredCount <= adsWatchedCount);
            element.SetTopConnectorUI(element.AdsRequiredCount < adsWatchedCount);
        }
    }

    /// <summary>Shows or hides the button for watching an ad. Ads may become available or unavailable at any time.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Inactive) return;
        var isAdAvailable = adTotaliserClient.IsAdAvailable && userAdTotaliser.IsActive();
        watchAdButton.Object.Active = isAdAvailable && !isAnimating && !adTotaliserClient.CurrentlyWatchingAd;
        adsNotAvailableLabel.Active = !isAdAvailable && !adTotaliserClient.CurrentlyWatchingAd;
    }

    // Watching ads

    void HandleWatchAdSelected()
    {
        if (!CanClose() || adTotaliserClient.CurrentlyWatchingAd || isAnimating || !userAdTotaliser.IsActive()) return;
        adTotaliserClient.CurrentlyWatchingAd = true;
        appMusicSelector.StopMusic();
        adTotaliserClient.ShowAdTotaliserAd(HandleAdWatchSuccess, () =>
        {
            adTotaliserClient.CurrentlyWatchingAd = false;
            if (this) PlaySong();
        });
    }

    /// <summary>Shows what was won, even if the dialog has closed by then.</summary>
    void HandleAdWatchSuccess()
    {
        adTotaliserClient.CurrentlyWatchingAd = false;
        coroutineRunner.StartCoroutine(ShowStep());
    }

    IEnumerator ShowStep()
    {
        isAnimating = true;
        adsWatchedCount++;
        var completed = totaliserElements.Find(element => element.AdsRequiredCount == adsWatchedCount);
        List<Transaction> won = [.. userTransactions.GetUnseenSteps<TransactionStep>(RewardSource.AdTotaliserReward)
            .Select(static step => step.ParentTransaction).Distinct()];
        if (won.Count > 2)
            Logger.WarnWithCode("VideoAds", TooManyRewards,
                "There should be fewer than 3 reward transaction from each ad totaliser step. There are currently: " + won.Count);

        if (this && State == ScreenState.Active && completed)
        {
            if (won.Count == 0) PlaySong();
            FillTotaliser();
            ScrollTo(completed.Object);
            yield return completed.TotaliserFillAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
            var unlocking = adsWatchedCount == currentTotaliser?.totalCountRequired
                ? finalRewardUnlockedAnimation : completed.RewardUnlockedAnimation;
            if (won.Count > 0 && unlocking) yield return unlocking.PlayCoroutine(SequenceEventActions.PlayFromStart);
        }

        if (won.Count > 0)
        {
            // The dialog closes for a new song, so that the player can play it at home.
            if (hasWonSong && this && CanClose()) yield return CloseCoroutine();
            yield return rewardProcess.ShowRewardsProcess(new() { Transaction = won[0], HandleCurrencyRewardAsPopup = true });
            // Currencies that are shown in a popup don't fly to the HUD, so the HUD is updated here.
            if (uiContainer.GetScreen<CurrencyHUD>() is { } bar)
                bar.UpdateCurrenciesToLastSeenValue(TransactionStepRewarderHelper.GetAllCurrenciesChanged(won[0]));
            if (completed) completed.SetRewardCollected();
        }

        isAnimating = false;
        if (!this || State != ScreenState.Active) yield break;

        // After the last step, there is no ladder until the next one begins.
        if (userAdTotaliser.IsActive() && !hasWonSong) Refresh();
        else Close();
    }

    IEnumerator WaitAndThenScrollToNextElement()
    {
        yield return null;
        if (!this) yield break;
        // Players who haven't watched an ad yet see the explanation first.
        if (adsWatchedCount == 0 && totaliserDescriptionContainer) ScrollTo(totaliserDescriptionContainer);
        // After the first ad, the next step is shown, or the top one if all are done.
        else if (totaliserElements.Count > 0)
            ScrollTo(totaliserElements[Math.Max(0, totaliserElements.Count - adsWatchedCount - 1)].Object);
    }

    void ScrollTo(SceneObject step) => scrollRect.NormalizedPosition =
        new(0, scrollRect.GetNormalizedVerticalScrollPositionFor(step.Rect!, elementCentreHotspot));

    public void Debug_RefreshAfterCheat() => HandleAdWatchSuccess();
}
