/*
 * Routes each purchase to the subsystem registered for its payload's type, and gives the rewards
 * once the purchase goes through. The queries, such as CanPurchase, GetRewards and GetSkuMapping,
 * are answered by that subsystem. MakePurchase repeats the final check, settles which rewards
 * apply and passes them to GivePurchaseSystemRewards, which fills the transaction and then tells
 * the subsystem that the purchase is complete. Purchases that began earlier are looked up in
 * UserPurchasingV2, whose stored rewards take precedence over newly calculated ones.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>
/// Handles purchases of offers that the rules create. The type of a purchase's payload determines which
/// <see cref="IPurchasingSubsystem"/> handles it.
/// </summary>
public sealed class PurchasingSystemV2
{
    const string Channel = "PurchasingV2";

    public enum CanPurchaseStatus { Success = 0, Fail = 1 }

    public readonly record struct CanPurchaseResult(CanPurchaseStatus Status, string? ErrorMessage)
    {
        public bool IsSuccessful => Status == CanPurchaseStatus.Success;
        /// <summary>
        /// The default value has status 0 and no message, so this works only as long as Success
        /// remains 0 in CanPurchaseStatus.
        /// </summary>
        public static CanPurchaseResult CreateSuccess() => default;
        public static CanPurchaseResult CreateFail(string error) => new(CanPurchaseStatus.Fail, error);
    }

    public enum PurchaseCompleteStatus { Success = 0, Fail = 1, FailedCouldNotDetermineRewards = 2, SuccessWithSongReplacements = 3 }

    public readonly record struct PurchaseCompleteData(
        PurchaseCompleteStatus Status, List<Transaction> AllTransactions, List<BaseRewardTO> RewardsGiven)
    {
        /// <summary>
        /// A purchase with replaced songs counts as successful too, so callers that need to tell
        /// the two apart must read Status.
        /// </summary>
        public bool IsSuccessful => Status is PurchaseCompleteStatus.Success or PurchaseCompleteStatus.SuccessWithSongReplacements;

        public static PurchaseCompleteData CreateWithState(PurchaseCompleteStatus status) => new(status, [], []);

        /// <summary>
        /// The last arm covers FailedCouldNotDetermineRewards and any status without an arm of its
        /// own, so a new status needs its own line here to be reported differently.
        /// </summary>
        public CompleteIAPPurchaseStatus ConvertToCompleteEventStatus() => Status switch
        {
            PurchaseCompleteStatus.Success => CompleteIAPPurchaseStatus.Success,
            PurchaseCompleteStatus.Fail => CompleteIAPPurchaseStatus.FailedHandlingPurchaseInSubsystem,
            PurchaseCompleteStatus.SuccessWithSongReplacements => CompleteIAPPurchaseStatus.SuccessWithSongReplacements,
            _ => CompleteIAPPurchaseStatus.FailedCouldNotDetermineRewards,
        };
    }

    /// <param name="CreateMainTransactionFunc">
    /// Returns an existing transaction to add the rewards to, such as the one with the payment. Null to create one.
    /// </param>
    public readonly record struct MakePurchaseSetup(
        ShopPurchaseDataWrapper? PurchaseDataWrapper, bool CompleteTransaction, Func<Transaction?>? CreateMainTransactionFunc = null,
        Action<Transaction>? AddAnalyticsToMainTransaction = null);

    public readonly record struct GivePurchaseSystemRewardsSetup(
        RewardSource PurchaseRewardSource, bool CompleteTransaction, Func<Transaction?>? CreateMainTransactionFunc,
        Action<Transaction>? AddAnalyticsToMainTransaction,
        Action? OnComplete, BaseRewardCollectionTO? RewardsToUse);

    [Inject] readonly UserPurchasingV2 userPurchasing = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly SongLegalStatusUtils songLegalStatusUtils = null!;
    [Inject] readonly PurchasingRefresher purchasingRefresher = null!;
    [Inject] readonly IMorvicTime time = null!;
    [Inject] readonly MappedSystemsInstaller<BasePurchaseDataPayload, IPurchasingSubsystem> purchasingSubSystems = null!;
    [Inject] readonly IMorvicDiContainer container = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    IReadOnlyList<IPurchasingSubsystem> SubSystems => purchasingSubSystems.GetSystems(container);

    /// <summary>
    /// Looks up the subsystem by the payload's runtime type. The result is null if the wrapper or
    /// its payload is null, so a subsystem that was found implies a payload. The methods below rely
    /// on this when they use Payload with the ! operator.
    /// </summary>
    public IPurchasingSubsystem? GetSubSystem(ShopPurchaseDataWrapper? wrapper) =>
        wrapper?.Payload is { } payload ? purchasingSubSystems.GetSystem(payload.GetType(), container) : null;

    public bool IsPurchaseAlreadyInProgress(IAPPurchaseData? purchase) => userPurchasing.IsTrackingPurchase(purchase);
    public bool IsPurchaseForSkuAlreadyInProgress(IAPSkuTemplate? sku) => userPurchasing.IsTrackingSku(sku);

    public BaseRewardCollectionTO? GetRewards(ShopPurchaseDataWrapper wrapper) => GetSubSystem(wrapper)?.GetRewards(wrapper.Payload!);
    public BaseSkuMapping? GetSkuMapping(ShopPurchaseDataWrapper wrapper) => GetSubSystem(wrapper)?.GetSkuMapping(wrapper.Payload!);

    /// <summary>
    /// A missing subsystem becomes a failure with a message instead of null, so callers can read
    /// the result without a null check.
    /// </summary>
    public CanPurchaseResult CanPurchase(ShopPurchaseDataWrapper wrapper) =>
        GetSubSystem(wrapper)?.CanPurchase(wrapper.Payload!)
        ?? CanPurchaseResult.CreateFail("PurchasingSystemV2: No Subsystem found for CanPurchase");

    /// <summary>Checks an offer again right before its rewards are given.</summary>
    public bool PassesFinalCheck(ShopPurchaseDataWrapper wrapper) =>
        !featureFlags.ExtraFinalPurchaseCheck || GetSubSystem(wrapper)?.FinalCanPurchase(wrapper.Payload!) == true;

    /// <summary>Returns every store product that may be offered in this session.</summary>
    public List<IAPPurchaseData> GetAllPossibleIAPPurchaseDataForSession() =>
        [.. SubSystems.SelectMany(system => system.GetAllPossibleIAPPurchaseDataForSession() ?? [])];

    public void Cmd_EnsureAllocatedBeatmapsValid()
    {
        foreach (var system in SubSystems) system.Cmd_EnsureAllocatedBeatmapsValid();
    }

    public void IAPSystemInitialised()
    {
        foreach (var system in SubSystems) system.IAPSystemInitialised();
    }

    /// <summary>
    /// Gives the rewards of a purchase. If a payment had begun, these are the rewards promised then, even if the offer has ended since.
    /// </summary>
    public PurchaseCompleteData MakePurchase(MakePurchaseSetup setup)
    {
        if (GetSubSystem(setup.PurchaseDataWrapper) is not { } system)
        {
            Logger.WarnWithCode(
                Channel, ErrorCodes.PurchasingFailedHandlingPurchaseInSubsystem,
                "Failed handling purchase in subsystem, null", setup.PurchaseDataWrapper == null ? "wrapper" : "subsystem");
            return PurchaseCompleteData.CreateWithState(PurchaseCompleteStatus.Fail);
        }

        var wrapper = setup.PurchaseDataWrapper!;
        var payload = wrapper.Payload!;
        // With the ExtraFinalPurchaseCheck flag off this passes at once. With it on, a refusal
        // ends the purchase before any transaction is requested or created here.
        if (!PassesFinalCheck(wrapper))
        {
            Logger.WarnWithCode(Channel, ErrorCodes.PurchasingFailedFinalCanPurchaseDidNotPass,
                "Failed the final can purchase check before giving the rewards");
            if (featureFlags.SendFailedToRecoverPurchaseAudit) system.SendFailedToRecoverPurchaseAudit(payload);
            return PurchaseCompleteData.CreateWithState(PurchaseCompleteStatus.Fail);
        }

        // Only store purchases can be found here. A purchase for game currency has no
        // IAPPurchaseData, so the id is null, nothing is tracked and the rewards are worked out
        // below.
        var tracked = userPurchasing.GetTrackedPurchase(wrapper.IAPPurchaseData?.id);
        // A tracked purchase uses the tracking data stored when it began, even if that is null.
        // The reward source is then Unknown, and the data of the new payload isn't consulted.
        var trackingData = tracked == null ? payload.trackingData : tracked.Purchase?.data?.trackingData;
        // Stored rewards skip CanPurchase, so an offer that has ended since the payment began
        // still pays out. Without stored rewards, the subsystem must allow the purchase now, or
        // the rewards stay null and the call below returns FailedCouldNotDetermineRewards.
        var rewards = tracked?.PreCalculatedRewards ?? (system.CanPurchase(payload).IsSuccessful ? system.GetRewards(payload) : null);
        if (rewards == null && wrapper.IsIAP() && featureFlags.SendFailedToRecoverPurchaseAudit)
            system.SendFailedToRecoverPurchaseAudit(payload);

        return GivePurchaseSystemRewards(new(
            trackingData?.rewardSource ?? RewardSource.Unknown, setup.CompleteTransaction, setup.CreateMainTransactionFunc,
            setup.AddAnalyticsToMainTransaction,
            () => system.OnPurchaseComplete(payload), rewards));
    }

    /// <summary>Gives the rewards, and compensates for songs that were removed from the game.</summary>
    public PurchaseCompleteData GivePurchaseSystemRewards(GivePurchaseSystemRewardsSetup setup)
    {
        // Returning here leaves the caller's transaction function and OnComplete uncalled, so the
        // subsystem isn't told of a completed purchase.
        if (setup.RewardsToUse == null)
        {
            Logger.WarnWithCode(Channel, ErrorCodes.PurchasingFailedCouldNotDetermineRewards, "Couldn't determine rewards");
            return PurchaseCompleteData.CreateWithState(PurchaseCompleteStatus.FailedCouldNotDetermineRewards);
        }

        var status = PurchaseCompleteStatus.Success;
        // A new transaction is created both when there is no function and when the function
        // returns null.
        var transaction = setup.CreateMainTransactionFunc?.Invoke() ?? rewardSystem.CreateTransaction(setup.PurchaseRewardSource);
        var withdrawn = songLegalStatusUtils.CheckRewardsTOLegalState(setup.RewardsToUse);
        // If songs were withdrawn, the cleaned list replaces the promised one. The spread makes a
        // new list in both cases, so the result doesn't share its list with the stored rewards.
        List<BaseRewardTO> given = [.. withdrawn?.SanitisedRewardTOList ?? setup.RewardsToUse.Rewards];
        rewardSystem.AddRewardsFromTO(given, transaction, null);
        // Runs once the rewards are in the transaction and before it completes.
        setup.AddAnalyticsToMainTransaction?.Invoke(transaction);

        if (withdrawn != null)
        {
            status = PurchaseCompleteStatus.SuccessWithSongReplacements;
            var box = transaction.FindStepOfType<GenericBoxTransactionStep>(YesNoAny.Any);
            // Each withdrawn song adds its own step to the same transaction, so it completes
            // together with the other rewards. These steps don't appear in RewardsGiven, which
            // holds only the cleaned list.
            foreach (var id in withdrawn.InvalidBeatmapIds) userBeatmaps.AddSongRemovedTransactionStep(id, transaction, box);
        }

        // When CompleteTransaction is false, completing the transaction is left to the caller.
        // OnComplete still runs in that case.
        if (setup.CompleteTransaction) transaction.Complete();
        setup.OnComplete?.Invoke();
        // Boxes, cases and offers are refreshed here only after songs were replaced. This comes
        // after OnComplete, so the subsystem has already handled the purchase.
        if (status != PurchaseCompleteStatus.Success) purchasingRefresher.RefreshAfterChangingAllocation(time.ExecutionTimestamp);
        return new(status, [transaction], given);
    }
}
