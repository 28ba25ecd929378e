using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeStage;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Shows all rewards in transactions that the player hasn't seen yet, each in a suitable way. If the player still has to decide something
/// about a reward, it stays unseen until they have done so.
/// </summary>
public sealed class GenericRewardProcess
{
    public enum LocationForRewardingType { Untracked = 0, RewardWheel = 1 }

    public record struct GenericRewardProcessSetup
    {
        public IReadOnlyList<Transaction>? Transactions;
        public Transaction? Transaction { init => Transactions = value == null ? null : [value]; }
        /// <summary>Called after everything was shown.</summary>
        public Action? OnComplete;
        /// <summary>Whether currencies are shown on a screen of their own instead of flying to the bar.</summary>
        public bool HandleCurrencyRewardAsPopup;
        /// <summary>Whether hard gate passes are shown before currencies and boxes.</summary>
        public bool HandleHardGateRewardAtStart;
        /// <summary>The place from which currencies fly.</summary>
        public UIRect? CurrencySourceTransform;
        /// <summary>The parent for the song collection, if it opens because of a wishlist box.</summary>
        public UIRect? OverridingParentTransform;
        /// <summary>Types of transaction steps that aren't shown, since the caller shows them itself.</summary>
        public IReadOnlyList<Type>? TransactionStepTypesToIgnore;
        public LocationForRewardingType LocationForRewarding;

        public readonly PostOpenRecordBoxDestinationType PostOpenRecordBoxDestination =>
            LocationForRewarding == LocationForRewardingType.RewardWheel
                ? PostOpenRecordBoxDestinationType.EventWheel : PostOpenRecordBoxDestinationType.Unknown;
    }

    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly IBoxOpener boxOpener = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly ShopSettings shopSettings = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;
    [Inject(Optional = true)] readonly HomePopups? homePopups = null;
    [Inject(Optional = true)] readonly Signal<MainScreenEvent>? mainScreen = null;
    [Inject(Optional = true)] readonly UserCampaignSongsProfile? campaignSongsProfile = null;
    [Inject(Optional = true)] readonly UserCurrencies? userCurrencies = null;

    /// <summary>
    /// Clears the flag that is set while a reward dialog is open. After a start, it is still set if the game was closed during such a
    /// dialog.
    /// </summary>
    [Inject]
    void ClearRewardFlag()
    {
        if (gameConfig.FtueConfig.trackSkinRewardDialogActiveFlag is { } flag && ftueFlags.IsFlagSet(flag))
            morvicClient.Execute(new SetFtueFlag_MorvicAudit(gameConfig.Root) { Flag = flag, Value = false });
    }

    public IEnumerator ShowRewardsProcess(GenericRewardProcessSetup setup)
    {
        var onShow = homePopups?.RewardsOnShow.Retain();
        try
        {
            if (setup.Transactions is not { } transactions) yield break;
            yield return ShowPresents(transactions, setup);
            rewardHelper.SendTransactionStepsSeenAudit([.. FindToShow<GachaBoxTransactionStep>(transactions, setup).Where(IsEmptyByNow)]);

            // Depending on a feature flag, hard gate passes from a pack aren't shown now, but when the home screen next looks for new
            // rewards.
            var withPasses = featureFlags.CheckForUnlimitedPlayDuringCaseAndBoxFlows ? transactions
                : [.. transactions.Where(static one => !one.FindUnseenStepsOfType<GenericBoxTransactionStep>().Any())];
            if (playSongScreenController is { Active: true } home)
            {
                var won = SumOf(FindHardGatePasses(withPasses, setup));
                if (won > TimeSpan.Zero) home.RewindHardGatePassBoughtAnimation(won);
            }
            if (setup.HandleHardGateRewardAtStart) yield return ShowHardGatePasses(withPasses, setup);

            // Currencies from a pack are shown after the pack's box.
            if (!setup.HandleCurrencyRewardAsPopup)
                yield return CollectCurrencies(
                    [.. transactions.Where(static one => !one.RawSteps.OfType<GenericBoxTransactionStep>().Any())], setup);
            yield return OpenBoxes(transactions, setup);
            if (!setup.HandleCurrencyRewardAsPopup) yield return CollectCurrencies(transactions, setup);

            foreach (var step in GetSteps(transactions))
            {
                if (!IsToShow(step, setup)) continue;
                // Coins that only fill a box open no dialog, so they needn't wait for currencies that are still flying.
                if (step is not CampaignGachaBoxSlotTransactionStep || rewardHelper.ToReward(step) != null)
                    yield return currencyCollector.WaitUntilLanded();
                yield return ShowRewardProcess(step, setup);
            }

            yield return ShowHardGatePasses(withPasses, setup);
            if (FindToShow<SeasonPremiumPassUnlockTransansactionStep>(transactions, setup)
                .Any(static pass => pass.SeasonTemplate != null)) GoHome();
        }
        finally
        {
            onShow?.Release();
            setup.OnComplete?.Invoke();
        }
    }

    static List<TransactionStep> GetSteps(IReadOnlyList<Transaction> transactions) =>
        [.. transactions.SelectMany(static transaction => transaction.RawSteps)];

    static IEnumerable<T> FindToShow<T>(IReadOnlyList<Transaction> transactions, GenericRewardProcessSetup setup)
        where T : TransactionStep =>
        transactions.SelectMany(static transaction => transaction.FindUnseenStepsOfType<T>()).Where(step => IsToShow(step, setup));

    static bool IsToShow(TransactionStep step, GenericRewardProcessSetup setup) =>
        !step.Seen && !UserTransactions.ShouldLeaveTransactionStep(step, setup.TransactionStepTypesToIgnore);

    /// <summary>
    /// Shows gifts that the player got by a link or from the server. Since the player doesn't expect them, a dialog announces each gift
    /// first.
    /// </summary>
    IEnumerator ShowPresents(IReadOnlyList<Transaction> transactions, GenericRewardProcessSetup setup)
    {
        foreach (var step in GetSteps(transactions))
        {
            if (!IsToShow(step, setup)) continue;
            if (PromoRewardClaimDialog.FindReward(step) is not { } reward)
            {
                if (step is DeepLinkRewardCollectionTransactionStep or RewardGiftedTransactionStep
                    && step.GetUnseenChildTransactionSteps() is not [PlayerNameChangeTransactionStep, ..])
                    Logger.LogCh("DeeplinkRewards", "DeepLink Reward dialog, enter but transactions not right");
                // The gift is only a message, or contains a reward that is shown in another way.
                if (step is not RewardGiftedTransactionStep { Message: not null }) continue;
                yield return ShowMessage(step);
            }
            else if (IsTasteChange(reward))
            {
                yield return ShowMessage(step);
                yield return ShowTasteChange(reward);
            }
            else yield return screenManager.ShowDialog<PromoRewardClaimDialog>(dialog => dialog.Setup(reward));

            rewardHelper.SendTransactionStepSeenAudit(step);
        }
    }

    /// <summary>Shows the message that came with a gift, if there is one.</summary>
    IEnumerator ShowMessage(TransactionStep step)
    {
        if (step is RewardGiftedTransactionStep { Message: { } message })
            yield return screenManager.ShowDialog<InfoPopupDialog>(dialog => dialog.SetupMessage("dialog-gift-message-title", message));
    }

    /// <summary>Shows new currencies flying to the bar. Currencies from a box follow after the box was opened.</summary>
    IEnumerator CollectCurrencies(IReadOnlyList<Transaction> transactions, GenericRewardProcessSetup setup)
    {
        List<CurrencyTransactionStep> gains = [.. FindToShow<CurrencyTransactionStep>(transactions, setup)
            .Where(static step => !UserTransactions.StepHasParentOfType<GachaBoxTransactionStep>(step))];
        rewardHelper.SendTransactionStepsSeenAudit(gains);
        yield return currencyCollector.CollectCurrencies(setup.CurrencySourceTransform, gains);
    }

    /// <summary>Opens all boxes one after another, and then shows the songs that came without a box.</summary>
    IEnumerator OpenBoxes(IReadOnlyList<Transaction> transactions, GenericRewardProcessSetup setup)
    {
        // Boxes with cards that the player hasn't taken yet are opened last, since these cards are added after all others. In any other
        // order, the number of cards in a case would seem to fall.
        List<GachaBoxBoxProvider> boxes = [.. FindToShow<GachaBoxTransactionStep>(transactions, setup)
            .Select(static step => new GachaBoxBoxProvider(step)).OrderBy(static box => box.HasUnclaimedCards)];
        HashSet<TransactionStep> inBoxes = [.. boxes.Where(static box => box.CardOptions.Count == 0)
            .SelectMany(static box => box.StepsWithin<SongAddedTransactionStep>())];

        List<SongAddedTransactionStep> songs =
            [.. FindToShow<SongAddedTransactionStep>(transactions, setup).Where(step => !inBoxes.Contains(step))];
        var alone = songs.FindAll(IsShownAlone);
        songs.RemoveAll(alone.Contains);

        if (songs.Count > 0)
            boxes.Add(new(
                songs.Select(FindBoxFor).FirstOrDefault(static visual => visual != null),
                [.. songs.Select(static step => step.Beatmap).OfType<BeatmapTemplate>()])
            {
                LeadsHome = songs.Exists(static step => step.ParentStep is FeaturedSongTransactionStep),
            });

        if (boxes.Count + alone.Count == 0) yield break;
        yield return currencyCollector.WaitUntilLanded();
        yield return boxOpener.Show(boxes, setup.PostOpenRecordBoxDestination);
        rewardHelper.SendTransactionStepsSeenAudit(songs);
        foreach (var song in alone) yield return ShowAlone(song);
    }

    /// <summary>
    /// Whether a song is shown on a screen of its own. The configuration can define such a screen for songs that come without a box.
    /// </summary>
    bool IsShownAlone(SongAddedTransactionStep song) =>
        gameConfig.UIConfig.Screens.SongUnlockedDialog != null && song.Beatmap != null && FindBoxFor(song) == null;

    IEnumerator ShowAlone(SongAddedTransactionStep song)
    {
        rewardHelper.SendTransactionStepSeenAudit(song);
        yield return screenManager.ShowDialog<GenericRewardScreen>(gameConfig.UIConfig.Screens.SongUnlockedDialog, vantorFactory,
            screen => screen.Setup(new BeatmapRewardTemplate(gameConfig.Root) { Beatmap = song.Beatmap }));
        if (song.ParentStep is FeaturedSongTransactionStep) GoHome();
    }

    /// <summary>Whether a box is empty, or promises cards that can't be given any more. Such a box isn't opened.</summary>
    bool IsEmptyByNow(GachaBoxTransactionStep box) =>
        new GachaBoxBoxProvider(box) is { IsValid: false } empty && !empty.StepsWithin<TransactionStep>().Any()
        || featureFlags.CheckHasSongToGiveInGachaBoxValidToShow && box.HasCardRewards()
        && !box.ParentTransaction.FindUnseenStepsOfType<SongAddedTransactionStep>().Any()
        && !gachaBoxSystem.HasSongToGiveFromGachaBoxTO(box.GachaBox);

    static List<BasicRewardTransactionStep> FindHardGatePasses(IReadOnlyList<Transaction> transactions, GenericRewardProcessSetup setup) =>
        [.. FindToShow<BasicRewardTransactionStep>(transactions, setup).Where(static step => step.IsHardGatePassStep())];

    static TimeSpan SumOf(List<BasicRewardTransactionStep> passes) => passes.Aggregate(
        TimeSpan.Zero, static (time, pass) => time + pass.TryGetBasicRewardTemplate<HardGatePassRewardTemplate>()!.duration);

    /// <summary>
    /// Shows the total duration of all hard gate passes: on the home screen by counting up the remaining time, elsewhere in a dialog.
    /// </summary>
    IEnumerator ShowHardGatePasses(IReadOnlyList<Transaction> transactions, GenericRewardProcessSetup setup)
    {
        var passes = FindHardGatePasses(transactions, setup);
        if (passes.Count == 0) yield break;
        rewardHelper.SendTransactionStepsSeenAudit(passes);
        var total = SumOf(passes);
        if (total <= TimeSpan.Zero) yield break;

        // A player who has bought boosters is about to start a song, so no dialog is shown.
        if (passes.TrueForAll(CameWithBoosters))
        {
            playSongScreenController?.AddQueuedHardGateTimespan(total);
            yield break;
        }

        if (featureFlags.HardGateEnabled && playSongScreenController is { Active: true } home)
        {
            home.RewindHardGatePassBoughtAnimation(total);
            yield return new WaitSeconds(shopSettings.HardGateRewadingProcessDelaySecs);
            yield return home.ShowHardGatePassBoughtAnimationCoroutine(total);
            yield break;
        }

        yield return currencyCollector.WaitUntilLanded();
        HardGatePassRewardTemplate sum = new(gameConfig.Root) { duration = total };
        yield return screenManager.ShowDialog<GenericRewardScreen>(screen => screen.Setup(sum));
    }

    static bool CameWithBoosters(TransactionStep step) => step.Source == Model.Player.RewardSource.TotaliserEventBoosterShop;

    /// <summary>Opens the home screen, which shows new songs and everything that a new season pass gives.</summary>
    void GoHome()
    {
        if (playSongScreenController is { Active: true }) playSongScreenController.ShowPostTransitionPopupsIfNotAlready();
        else mainScreen?.Dispatch(default);
    }

    static BoxOpeningVisual? FindBoxFor(SongAddedTransactionStep song) =>
        song.GachaBoxVisual?.OpeningVisual ?? (song.ParentStep as IBoxOpeningVisualsTransactionStepWrapper)?.BoxOpeningVisual;

    IEnumerator ShowRewardProcess(TransactionStep step, GenericRewardProcessSetup setup)
    {
        if (RemovalDialog.IsFor(step))
        {
            Transaction? given = null;
            yield return screenManager.ShowDialog<RemovalDialog>(RemovalDialog.FindOwn(step, gameConfig.UIConfig.Screens), vantorFactory,
                dialog => dialog.Setup(step, claimed => given = claimed));
            if (!step.StillOwes) rewardHelper.SendTransactionStepSeenAudit(step);
            yield return ShowRewardsProcess(setup with { Transaction = given, OnComplete = null });
        }
        else if (step is LikeSongsToOpenWishlistTransactionStep { StepTO: { gachaBox.box: { } box } wishlist })
        {
            if (CanWish) yield return EnsureEnoughSongsLikedForWishlistBox(box, setup.OverridingParentTransform);
            else
                Logger.WarnWithCode("Rewarding", ErrorCodes.RewardedWishlistBoxNoSongsToLike,
                    "LikeSongsToOpenWishlistTransactionStep - "
                    + "totalRequired to open box is 0 which means there are no more songs you can like");
            ContinueWithWishlistBoxOpen_MorvicAudit open = new(wishlist.Root) { likeSongsToOpenWishlistTransactionStep = wishlist };
            if (!LacksLikes) yield return ExecuteAndShow(open, setup);
            else
                Logger.WarnWithCode("Rewarding", ErrorCodes.RewardedWishlistBoxLikeFlowCompleteNoSongsToLike,
                    "LikeSongsToOpenWishlistTransactionStepTook - the user to like songs for box but on complete could not open box");
        }
        else if (IsTasteChange(step)) yield return ShowTasteChange(step);
        // Rewards that still wait for the player's decision aren't shown here. The home screen shows them on the next visit.
        else if (!step.StillOwes && !step.IsHardGatePassStep() && step is not SeasonPremiumPassUnlockTransansactionStep)
            yield return rewardHelper.ShowReward(step);
    }

    bool IsTasteChange(TransactionStep step) => step is CurrencyTransactionStep { AmountGained: > 0, Currency: { } currency }
        && currency == gameConfig.CommonCurrencies.MusicPreferenceChangeCurrency;

    /// <summary>Tells the player how many times they can change their music preferences now, since no counter shows this.</summary>
    IEnumerator ShowTasteChange(TransactionStep step)
    {
        if (campaignSongsProfile != null && userCurrencies != null)
        {
            var count = campaignSongsProfile.GetNumberOfChangesLeftForDisplay(userCurrencies.MusicPreferenceChangeCurrencyAmount);
            yield return screenManager.ShowDialog<InfoPopupDialog>(dialog => dialog.SetupBound(
                TamberLang.GetTranslator("change-music-preference-reward-title").Bind("count", count),
                TamberLang.GetTranslator("change-music-preference-reward-desc").Bind("count", count),
                "change-music-preference-reward-btn"));
        }
        rewardHelper.SendTransactionStepSeenAudit(step);
    }

    /// <summary>
    /// Whether there are songs left that the player can put on their wishlist. If there are none, a wishlist box gives something else.
    /// </summary>
    public bool CanWish => likedBeatmapsSystem.CanShowShowWishlistBoxDisplay();
    public bool LacksLikes => CanWish && !likedBeatmapsSystem.HasEnoughLikedSongsToOpen();
    public bool LacksLikesFor(GachaBoxTemplate? box) => box.TestIsWishlistBox() && LacksLikes;

    /// <summary>
    /// Asks the player to fill or check their wishlist, and opens the song collection if they agree. A wishlist box can't be opened until
    /// there are enough songs on the list.
    /// </summary>
    public IEnumerator EnsureEnoughSongsLikedForWishlistBox(GachaBoxTemplate? box, UIRect? uiContainer = null)
    {
        NotEnoughLikesForWishlistBoxDialog? question = null;
        yield return screenManager.ShowDialog<NotEnoughLikesForWishlistBoxDialog>(dialog =>
        {
            question = dialog;
            dialog.Setup(box);
        });
        if (!question || !question.IsConfirmed) yield break;

        analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(
            app_funnel_page, LacksLikes ? "wishlist_cardbox_edit_forced" : "wishlist_cardbox_edit"));

        var isClosed = false;
        eventBus.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OpeningWishlistBox = true, OnlyShowWishlistRelated = true,
            OnCloseCustomCallback = () => isClosed = true, UiContainer = uiContainer,
        });
        while (!isClosed) yield return null;
    }

    IEnumerator ExecuteAndShow(MorvicCmdAudit audit, GenericRewardProcessSetup setup) => ShowRewardsProcess(
        setup with { Transaction = morvicClient.ExecuteAndCaptureEvent<Transaction>(audit).Value, OnComplete = null });
}
