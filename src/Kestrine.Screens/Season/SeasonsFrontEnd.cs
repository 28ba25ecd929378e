using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Events;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Season;

/// <summary>
/// What the season's screens do for the player: claim rewards, buy levels, and go on to the next season when its time has come.
/// </summary>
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

    /// <summary>The points up to which the season's screen has shown the player's progress.</summary>
    public int LastSeenPoints { get; set; }

    [Inject]
    void OnInject() => LastSeenPoints = userSeasons.SeasonPoints;

    public bool IsChangingSeason => seasonChange is { IsDone: false };

    /// <summary>Raised when the player has claimed an ended season's last rewards, and doesn't expect to see that season again.</summary>
    public event Action? SeasonLeft;
    public void LeaveSeason() => SeasonLeft?.Invoke();

    /// <summary>Starts the change to another season. Returns false, and does nothing, if the player is in the right one.</summary>
    /// <param name="onComplete">Called when the change is over. There may be no season then.</param>
    public bool TryStartSeasonChangeSequenceIfRequired(Action? onComplete = null)
    {
        if (!userSeasons.ShouldChangeSeasonNow()) return false;
        onSeasonChanged += onComplete;
        // Home and the player may both ask for the change.
        if (!IsChangingSeason) seasonChange = coroutineRunner.StartCoroutine(ChangeSeason());
        return true;
    }

    IEnumerator ChangeSeason()
    {
        seenExpirySoonAlert = false;
        LastSeenPoints = 0;
        // Events that are over, too, would otherwise be seen at home once more after the season's farewell.
        yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
        // The season's farewell is skipped if the player has neither points nor rewards to claim, or if the season has no levels.
        if (userSeasons.ActivePassLevels.Length > 0 && (userSeasons.SeasonPoints > 0 || userSeasons.FindFirstUnclaimedLevel() != null))
            yield return screenManager.ShowDialog<SeasonEndedDialog>();
        yield return UpdateSeasonAndShowRewards();
        var waiting = onSeasonChanged;
        onSeasonChanged = null;
        waiting?.Invoke();
    }

    /// <summary>
    /// Moves the player to the season that runs now. Rewards that they hadn't claimed in the last one are given to them, and shown.
    /// </summary>
    public IEnumerator UpdateSeasonAndShowRewards()
    {
        if (!userSeasons.ShouldChangeSeasonNow()) yield break;
        // Events may belong to a season.
        yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
        while (morvicClient.WaitingForRpcResult) yield return null;
        if (!userSeasons.ShouldChangeSeasonNow()) yield break;
        var left = morvicClient.ExecuteAndCaptureEvent<Transaction>(new Season_UpdateSeason_MorvicAudit(seasonSettings.Root));
        replacementRewards.Clear();
        yield return ShowForUnseenTransactionTask(left.Value, null, null);
        if (userSeasons.ActiveSeason is { } season) seasonStarted.Dispatch(new(season));
        yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
    }

    /// <summary>The lowest level first. They are shown together: after a long season there are many boxes.</summary>
    public IEnumerator ClaimAllRewardsTask()
    {
        List<Transaction> claimed = [];
        while (userSeasons.FindFirstUnclaimedLevel() is { } next && Claim(next).Transaction is { } transaction) claimed.Add(transaction);
        return genericRewardProcess.ShowRewardsProcess(new() { Transactions = claimed });
    }

    /// <summary>Whether the reward, or its replacement, would give the player anything.</summary>
    public bool CanClaimReward(BaseRewardTemplate? reward) => userSeasons.CanClaimReward(reward, includeReplacement: true);

    /// <summary>Returns what a level gives, or gave. Which random song was won is only known on the device that claimed it.</summary>
    public BaseRewardTemplate? FindRewardToShow(UserSeasons.LevelRewardPointer levelReward)
    {
        var reward = userSeasons.FindRewardToShow(levelReward);
        if (!userSeasons.HasClaimed(levelReward)) return reward;
        if (replacementRewards.Find(levelReward) is { } replacement) return replacement;
        return reward is SeasonSongRewardTemplate ? new BeatmapRewardTemplate(reward.Root) : reward;
    }

    /// <summary>Ends when the player has seen it, or at once when the rules refuse.</summary>
    public IEnumerator ClaimLevelAndWait(UserSeasons.LevelRewardPointer levelReward)
    {
        if (Claim(levelReward).Transaction is { } transaction) yield return ShowForUnseenTransactionTask(transaction, null, null);
    }

    /// <param name="source">Where currencies fly from.</param>
    /// <param name="promised">
    /// The reward that was shown to the player, if not the level's own. Then no dialog explains the replacement.
    /// </param>
    /// <returns>Null when the rules refused; then nothing is shown.</returns>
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

    /// <summary>Claims a reward. The event has no transaction if the rules refuse.</summary>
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

    /// <summary>Returns the reward that was given: for a random one, what came out of it.</summary>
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

    /// <param name="onComplete">Once a level was bought.</param>
    /// <param name="onCloseStart">Called when the dialog begins to close, whatever the player chose.</param>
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

    /// <summary>False where levels aren't sold, or the player can't pay; they are told what is missing.</summary>
    public bool BuyLevel()
    {
        if (userSeasons.TryGetSkipLevelCost() is not { } cost || userSeasons.ShouldChangeSeasonNow()
            || !buyingHelper.CanAffordOrShowDialog(cost, IAPTrafficSource.SeasonBuyLevelWithGems)) return false;
        morvicClient.Execute(new Season_BuyLevel_MorvicAudit(seasonSettings.Root));
        UpdateCurrencyCount(cost.currency);
        // Bought points don't fly to the counters, which therefore must be told.
        UpdateCurrencyCount(userSeasons.SeasonPointsCurrency);
        return true;
    }

    public void UpdateCurrencyCount(CurrencyDefinition? currency)
    {
        if (currency != null && uiContainer.GetScreen<CurrencyHUD>() is { } hud && hud) hud.UpdateCurrencyToLastSeenValue(currency);
    }

    /// <param name="onClose">Called when the player has left the help desk. Called at once if there is only a mail to write.</param>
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

    /// <summary>Texts may name the season's number, and how many songs it brings.</summary>
    public TamberLangTranslator? CreateSeasonTranslator(Translation? translation) => translation == null ? null
        : TamberLang.GetTranslator(translation).Bind("seasonNum", userSeasons.ActiveSeason?.seasonNumber ?? 0).Bind(
            "numSongs", userSeasons.ActiveSeason?.beatmaps.Length ?? 0);

    /// <summary>Describes what the pass gives. Songs are only mentioned if some have come out of it, or still can.</summary>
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

    /// <summary>Returns true once a season, when that is about to end.</summary>
    public bool TryMarkSeenExpiringSoonAlert()
    {
        if (seenExpirySoonAlert) return false;
        var left = userSeasons.ActiveSeasonTimeLeft;
        if (left <= TimeSpan.Zero || left >= seasonSettings.nearEndTimerWarning) return false;
        seenExpirySoonAlert = true;
        return true;
    }
}
