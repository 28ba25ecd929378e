using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Events;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Season;

/// <summary>Claims rewards and buys levels for the season's screens, and starts the next season for the player when it is due.</summary>
public sealed class SeasonsFrontEnd
{
    public readonly record struct Season_ShowSeasonStartedSequenceEvent(LiveOpsSeasonTemplate NewSeason);

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly Signal<Season_ShowSeasonStartedSequenceEvent> seasonStarted = null!;
    [Inject] readonly PlayerSupport playerSupport = null!;
    [Inject] readonly ContactCustomerSupport contactCustomerSupport = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly SeasonReplacementRewards replacementRewards = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;

    bool seenExpirySoonAlert;
    Routine? seasonChange;
    Action? onSeasonChanged;

    /// <summary>The number of season points up to which the player has seen their progress.</summary>
    public int LastSeenPoints { get; set; }

    [Inject]
    void OnInject() => LastSeenPoints = userSeasons.SeasonPoints;

    public bool IsChangingSeason => seasonChange is { IsDone: false };

    /// <summary>
    /// Raised when the player has claimed the last rewards of an ended season. From then on, that season isn't shown any more.
    /// </summary>
    public event Action? SeasonLeft;
    public void LeaveSeason() => SeasonLeft?.Invoke();

    /// <summary>Starts the change to another season. Returns false if no change is needed.</summary>
    /// <param name="onComplete">Called after the change. There may be no current season then.</param>
    public bool TryStartSeasonChangeSequenceIfRequired(Action? onComplete = null)
    {
        if (!userSeasons.ShouldChangeSeasonNow()) return false;
        onSeasonChanged += onComplete;
        // Both the home screen and the player can start the change, so it may already be running.
        if (!IsChangingSeason) seasonChange = coroutineRunner.StartCoroutine(ChangeSeason());
        return true;
    }

    IEnumerator ChangeSeason()
    {
        seenExpirySoonAlert = false;
        LastSeenPoints = 0;
        // Events that have ended are removed first. Otherwise, the home screen would show them again after the season's last dialog.
        yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
        // The season's last dialog is skipped if the season has no levels, or if the player has neither points nor unclaimed rewards.
        if (userSeasons.ActivePassLevels.Length > 0 && (userSeasons.SeasonPoints > 0 || userSeasons.FindFirstUnclaimedLevel() != null))
            yield return screenManager.ShowDialog<SeasonEndedDialog>();
        yield return UpdateSeasonAndShowRewards();
        var waiting = onSeasonChanged;
        onSeasonChanged = null;
        waiting?.Invoke();
    }

    /// <summary>
    /// Switches the player to the current season. Their unclaimed rewards from the previous season are given to them and shown.
    /// </summary>
    public IEnumerator UpdateSeasonAndShowRewards()
    {
        if (!userSeasons.ShouldChangeSeasonNow()) yield break;
        // Events can belong to a season, so they have to be updated first.
        yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
        while (morvicClient.WaitingForRpcResult) yield return null;
        if (!userSeasons.ShouldChangeSeasonNow()) yield break;
        var left = morvicClient.ExecuteAndCaptureEvent<Transaction>(new Season_UpdateSeason_MorvicAudit(seasonSettings.Root));
        replacementRewards.Clear();
        yield return ShowForUnseenTransactionTask(left.Value, null, null);
        if (userSeasons.ActiveSeason is { } season) seasonStarted.Dispatch(new(season));
        yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
    }

    /// <summary>
    /// Claims all rewards, beginning with the lowest level, and then shows them together, since there may be many boxes after a long
    /// season.
    /// </summary>
    public IEnumerator ClaimAllRewardsTask()
    {
        List<Transaction> claimed = [];
        while (userSeasons.FindFirstUnclaimedLevel() is { } next && Claim(next).Transaction is { } transaction) claimed.Add(transaction);
        return genericRewardProcess.ShowRewardsProcess(new() { Transactions = claimed });
    }

    /// <summary>Whether the player would get anything from the reward or from its replacement.</summary>
    public bool CanClaimReward(BaseRewardTemplate? reward) => userSeasons.CanClaimReward(reward, includeReplacement: true);

    /// <summary>
    /// Returns the reward of a level, or the reward that it really gave if it has been claimed. Only the device that claimed a random song
    /// knows which song it was.
    /// </summary>
    public BaseRewardTemplate? FindRewardToShow(UserSeasons.LevelRewardPointer levelReward)
    {
        var reward = userSeasons.FindRewardToShow(levelReward);
        if (!userSeasons.HasClaimed(levelReward)) return reward;
        if (replacementRewards.Find(levelReward) is { } replacement) return replacement;
        return reward is SeasonSongRewardTemplate ? new BeatmapRewardTemplate(reward.Root) : reward;
    }

    /// <summary>
    /// Claims a level's reward. The routine ends when the player has seen the reward, or at once if the rules refuse the claim.
    /// </summary>
    public IEnumerator ClaimLevelAndWait(UserSeasons.LevelRewardPointer levelReward)
    {
        if (Claim(levelReward).Transaction is { } transaction) yield return ShowForUnseenTransactionTask(transaction, null, null);
    }

    /// <param name="source">The place from which currencies fly.</param>
    /// <param name="promised">
    /// The reward that was shown to the player, if it wasn't the level's own. In this case, no dialog explains the replacement.
    /// </param>
    /// <returns>The transaction that gives the reward. Null if the rules refused the claim; then nothing is shown.</returns>
    public Transaction? ClaimLevel(
        UserSeasons.LevelRewardPointer levelReward, UIRect? source, Action? onComplete, BaseRewardTemplate? promised = null)
    {
        var claimed = Claim(levelReward);
        if (claimed.Transaction is not { } transaction) return null;
        coroutineRunner.StartCoroutine(ShowClaimed(claimed, source, onComplete, promised));
        return transaction;
    }

    IEnumerator ShowClaimed(Season_LevelRewardClaimedEvent claimed, UIRect? source, Action? onComplete, BaseRewardTemplate? promised)
    {
        if (claimed.LevelRewardPointer.GetReward() is { } own && own != claimed.RewardTemplate && (promised ?? own) == own)
            yield return screenManager.ShowDialog<ReplacementRewardDialog>(dialog => dialog.Setup(own, claimed.RewardTemplate));
        yield return ShowForUnseenTransactionTask(claimed.Transaction, source, onComplete);
    }

    /// <summary>Claims a reward. If the rules refuse the claim, the returned event has no transaction.</summary>
    Season_LevelRewardClaimedEvent Claim(UserSeasons.LevelRewardPointer levelReward)
    {
        var audit = new Season_ClaimLevel_MorvicAudit(seasonSettings.Root)
        {
            levelIndex = levelReward.LevelIndex, premiumReward = levelReward.RewardType == UserSeasons.RewardType.Premium,
        };
        var claimed = morvicClient.ExecuteAndCaptureEvent<Season_LevelRewardClaimedEvent>(audit).Value;
        if (claimed.Transaction is { } transaction && FindGiven(claimed.RewardTemplate, transaction) is var given
            && given != levelReward.GetReward()) replacementRewards.Add(levelReward, given);
        return claimed;
    }

    /// <summary>Returns the reward that the player really got. For a random reward, this is its content.</summary>
    BaseRewardTemplate FindGiven(BaseRewardTemplate reward, Transaction transaction) => reward switch
    {
        SeasonSongRewardTemplate => new BeatmapRewardTemplate(reward.Root)
        {
            Beatmap = transaction.FindAllStepsOfType<SongAddedTransactionStep>().FirstOrDefault()?.Beatmap,
        },
        CosmeticGachaBoxRewardTemplate =>
            transaction.FindAllStepsOfType<CosmeticRewardTransactionStep>().Select(rewardHelper.ToReward).FirstOrDefault() ?? reward,
        _ => reward,
    };

    public void ShowForUnseenTransaction(Transaction? transaction, UIRect? source) =>
        coroutineRunner.StartCoroutine(ShowForUnseenTransactionTask(transaction, source, null));

    public IEnumerator ShowForUnseenTransactionTask(Transaction? transaction, UIRect? source, Action? onComplete) =>
        genericRewardProcess.ShowRewardsProcess(
            new() { Transaction = transaction, CurrencySourceTransform = source, OnComplete = onComplete });

    /// <param name="onComplete">Called after a level was bought.</param>
    /// <param name="onCloseStart">Called when the dialog begins to close, no matter what the player chose.</param>
    public void ShowBuyLevelDialog(Action onComplete, Action? onCloseStart = null)
    {
        if (userSeasons.TryGetSkipLevelCost() is not { } cost) return;
        screenManager.RequestDialog<SkipSeasonLevelConfirmationDialog>(dialog =>
        {
            dialog.Setup(cost, Buy, onCloseStart);

            void Buy()
            {
                if (dialog.CanClose() && BuyLevel()) dialog.Close(onComplete);
            }
        });
    }

    /// <summary>
    /// Buys the next level. Returns false if levels aren't sold, or if the player can't pay. In the second case, the player is told what is
    /// missing.
    /// </summary>
    public bool BuyLevel()
    {
        if (userSeasons.TryGetSkipLevelCost() is not { } cost || userSeasons.ShouldChangeSeasonNow()
            || !buyingHelper.CanAffordOrShowDialog(cost, IAPTrafficSource.SeasonBuyLevelWithGems)) return false;
        morvicClient.Execute(new Season_BuyLevel_MorvicAudit(seasonSettings.Root));
        UpdateCurrencyCount(cost.currency);
        // Bought points don't fly to the counters, so these are updated here.
        UpdateCurrencyCount(userSeasons.SeasonPointsCurrency);
        return true;
    }

    public void UpdateCurrencyCount(CurrencyDefinition? currency)
    {
        if (currency != null && uiContainer.GetScreen<CurrencyHUD>() is { } hud && hud) hud.UpdateCurrencyToLastSeenValue(currency);
    }

    /// <param name="onClose">
    /// Called when the player has left the help desk. If the player can only write an e-mail, it is called at once.
    /// </param>
    public void OpenCustomSupport(Action onClose)
    {
        if (playerSupport.IsEnabled())
        {
            interactionLocker.ForceUnlock();
            playerSupport.OpenSupportPanel(() =>
            {
                interactionLocker.ResumeLock();
                onClose();
            });
            return;
        }
        var sending = eventBus.LockInteraction("OptionsDialog_ContactCustomerSupport");
        contactCustomerSupport.SendMessageToCustomerSupport(sending.Dispose);
        onClose();
    }

    /// <summary>Translates a text that may contain the season's number, and the number of its songs.</summary>
    public TamberLangTranslator? CreateSeasonTranslator(Translation? translation) => translation == null ? null
        : TamberLang.GetTranslator(translation).Bind("seasonNum", userSeasons.ActiveSeason?.seasonNumber ?? 0).Bind(
            "numSongs", userSeasons.ActiveSeason?.beatmaps.Length ?? 0);

    /// <summary>
    /// Returns the description of the season's pass. It mentions songs only if the player has got some from the pass, or still can.
    /// </summary>
    public TamberLangTranslator? CreatePassTranslator()
    {
        var songs = Enumerable.Range(0, userSeasons.ActivePassLevels.Length)
            .Select(level => userSeasons.CreateRewardPointer(level, UserSeasons.RewardType.Premium))
            .Count(level => level.GetReward() is SeasonSongRewardTemplate
                && FindRewardToShow(level) is SeasonSongRewardTemplate or BeatmapRewardTemplate);
        return songs == 0 && userSeasons.GetAllRewardsOfType<SeasonSongRewardTemplate>().Any()
            ? TamberLang.GetTranslator("season-pass-text-no-songs")
            : CreateSeasonTranslator(seasonSettings.premiumPassRewardDescription)?.Bind("passSongs", songs);
    }

    /// <summary>Returns whether the season is about to end, but returns true only once per season.</summary>
    public bool TryMarkSeenExpiringSoonAlert()
    {
        if (seenExpirySoonAlert) return false;
        var left = userSeasons.ActiveSeasonTimeLeft;
        if (left <= TimeSpan.Zero || left >= seasonSettings.nearEndTimerWarning) return false;
        seenExpirySoonAlert = true;
        return true;
    }
}
