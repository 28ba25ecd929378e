/*
 * Decides whether a live ops bundle may be bought, works out its rewards and price, and hands the
 * rewards over after a payment. A request arrives as a payload; FindOffer matches it to an item of
 * the system's own list, and the purchase check, rewards and price then come from that item.
 * CanPurchaseBundle runs its checks in a fixed order and returns the first failure. GetRewards
 * turns reward templates into rewards, both for the check whether songs are left and for the real
 * handover. Completion marks the bundle as bought and then drops the cached list of items on sale.
 */
namespace Kestrine.Rules.Shop;

/// <summary>
/// CanPurchaseResult puts the member's name into its failure text, so renaming a member changes
/// that text. Invalid_Null stands for a missing item, Invalid_NullTemplate for a payload of another
/// kind or without a bundle.
/// </summary>
public enum CanPurchaseBundleResultType
{
    CanPurchase = 0,
    Invalid_NullTemplate = 1,
    Invalid_AlreadyPurchased = 2,
    Invalid_TimeInvalid = 3,
    Invalid_InvalidABGroup = 4,
    Invalid_RequirementFail = 5,
    Invalid_NotEnoughBeatmapsRemainingInBox = 6,
    Invalid_Null = 7,
    Invalid_NotBeingTracked = 8,
    Invalid_FeatureFlagIsOff = 9,
    Invalid_NotEnoughCasesForCardsGiven = 10,
    Invalid_DynamicGachaBoxDataSetNotApplicable = 11,
    Invalid_DynamicGachaBoxDataAnotherInProgress = 12,
    Invalid_CannotGiveMerch = 13,
}

// Whether a bundle can be bought, and what it contains
public sealed partial class LiveOpsBundlesSystem
{
    /// <summary>
    /// A bundle can be bought this long before its start and after its end, so that a tap at the last moment still succeeds.
    /// </summary>
    static readonly TimeSpan tolerance = TimeSpan.FromMinutes(1);

    /// <summary>
    /// Previews of boxes by bundle and box id, cached for one command. A player sees the same songs in a bundle each time they look.
    /// </summary>
    readonly Dictionary<(uint, uint), GachaBoxTO?> previewBoxes = [];
    /// <summary>
    /// The timestamp for which previewBoxes was filled. A call at another timestamp empties the
    /// dictionary first.
    /// </summary>
    DateTime previewedAt;

    public bool BundleValidForPurchase(LiveOpsBundleShopItem? item) => CanPurchaseBundle(item) == CanPurchaseBundleResultType.CanPurchase;

    /// <summary>
    /// The order decides which reason is reported when several apply. It also lets a payment in
    /// progress skip the later checks, but not the feature flag or the check for an earlier
    /// purchase.
    /// </summary>
    public CanPurchaseBundleResultType CanPurchaseBundle(LiveOpsBundleShopItem? item)
    {
        if (item == null) return CanPurchaseBundleResultType.Invalid_Null;
        if (!IsEnabled) return CanPurchaseBundleResultType.Invalid_FeatureFlagIsOff;

        var bundle = item.Template;
        if (bundlesProfile.HasAlreadyBought(bundle)) return CanPurchaseBundleResultType.Invalid_AlreadyPurchased;
        // From here on, a started payment or a forced bundle succeeds even if its time is over,
        // its requirements fail or its contents have run out.
        if (item.IsPurchaseInProgress || bundlesProfile.IsForcedShown(bundle)) return CanPurchaseBundleResultType.CanPurchase;
        if (!IsInTime(bundle)) return CanPurchaseBundleResultType.Invalid_TimeInvalid;
        // An empty abGroups admits everyone. Otherwise the active group must be set and listed:
        // with abGroups ["a"], an active group of null, "" or "b" is refused.
        if (bundle.abGroups.Length > 0
            && !(gameConfig.LiveOpsBundleSettings.activeABGroup is { Length: > 0 } active && bundle.abGroups.Contains(active)))
            return CanPurchaseBundleResultType.Invalid_InvalidABGroup;
        if (!Array.TrueForAll(bundle.sharedRequirements, requirements.IsRequirementsMet))
            return CanPurchaseBundleResultType.Invalid_RequirementFail;

        if (!HasSongsToGive(item) || !HasBoxesToGive(bundle)) return CanPurchaseBundleResultType.Invalid_NotEnoughBeatmapsRemainingInBox;
        if (!HasCardsToGive(bundle)) return CanPurchaseBundleResultType.Invalid_NotEnoughCasesForCardsGiven;
        if (!HasMerchToGive(bundle)) return CanPurchaseBundleResultType.Invalid_CannotGiveMerch;
        // The cast relies on only dynamic gacha bundles having a data set; GenerateBundleShopItems
        // sets up items with a data set index for that kind alone.
        if (item.DynamicGachaBundleDataSet is { } dataSet && !EvaluateDynamicBundleSet((DynamicGachaLiveOpsBundleTemplate)bundle, dataSet))
            return CanPurchaseBundleResultType.Invalid_DynamicGachaBoxDataSetNotApplicable;
        // The items of a dynamic bundle share one template, so a payment for one data set blocks
        // the others. The item can't find itself here, because an item in progress has already
        // returned CanPurchase above.
        if (AllValidatedLiveOpsBundles.Exists(other => other.Template == bundle && other.IsPurchaseInProgress))
            return CanPurchaseBundleResultType.Invalid_DynamicGachaBoxDataAnotherInProgress;
        return CanPurchaseBundleResultType.CanPurchase;
    }

    /// <summary>
    /// The start is inclusive and the end exclusive, both widened by the tolerance. A bundle from
    /// 12:00 to 14:00 passes from 11:59 until just before 14:01.
    /// </summary>
    bool IsInTime(BaseLiveOpsBundleTemplate bundle) =>
        time.Timestamp >= LiveOpsBundleUtils.GetStartTime(bundle, liveOpsBundleConfig, time) - tolerance
        && time.Timestamp < LiveOpsBundleUtils.GetEndTime(bundle, liveOpsBundleConfig, time) + tolerance;

    /// <summary>
    /// Looks into the rewards only for curated and generic bundles. Card bundles pass, since
    /// HasCardsToGive checks them, and other kinds pass only with a data set, which
    /// EvaluateDynamicBundleSet checks later.
    /// </summary>
    bool HasSongsToGive(LiveOpsBundleShopItem item)
    {
        if (item.Template is not (CuratedLiveOpsBundleTemplate or GenericLiveOpsBundleTemplate))
            return item.Template is CardsLiveOpsBundleTemplate || item.DynamicGachaBundleDataSet != null;
        var rewards = GetRewards(item.Template, RewardSource.LiveOpsBundle, item.PurchaseDataWrapper.Payload);
        List<BeatmapTemplate> beatmaps = [];
        PurchasingUtils.GetBeatmapsFromRewardCollection(rewards, beatmaps);
        // The rewards don't contain songs that the player owns. Without songs, only a generic bundle may still contain other rewards.
        if (beatmaps.Count == 0)
            return item.Template is GenericLiveOpsBundleTemplate && rewards?.Rewards is [LiveOpsBundleRewardTO { rewards.Count: > 0 }];
        // One song that is neither owned nor part of a tracked purchase is enough. If two of three
        // songs are already being paid for, the third still makes the bundle worth buying.
        return beatmaps.Exists(beatmap => !userBeatmaps.IsOwned(beatmap) && !userPurchasing.IsTrackingBeatmap(beatmap));
    }

    /// <summary>
    /// Every card reward must be possible, so a single one that can't be given refuses the whole
    /// bundle. Bundles without card rewards pass, because All is true for an empty sequence.
    /// FinalCanPurchase uses this check again for card bundles.
    /// </summary>
    bool HasCardsToGive(BaseLiveOpsBundleTemplate bundle)
    {
        // A generic bundle may give a replacement for the cards.
        if (bundle is GenericLiveOpsBundleTemplate generic)
            return generic.rewards.OfType<CardRewardTemplate>().All(reward =>
                CanGiveCards(reward) || cardGachaBoxSystem.CanGiveReplacementCardReward(reward.card, reward.amount));
        return bundle is not CardsLiveOpsBundleTemplate cards || cards.rewards.OfType<CardRewardTemplate>().All(CanGiveCards);
    }

    /// <summary>
    /// A reward without a card or with an amount of 0 fails under either flag setting. With the
    /// flag on, the full amount must fit; with it off, the amount isn't considered, only whether
    /// more cards of this type can be received.
    /// </summary>
    bool CanGiveCards(CardRewardTemplate reward) =>
        reward is { card: not null, amount: not 0 } && (featureFlags.GiveLiveOpsCardsEvenIfNoSong
        ? cardGachaBoxSystem.CanGiveAllCards(reward.card, reward.amount) : casesSystem.CanGetMoreCardsOfType(reward.card));

    /// <summary>
    /// One piece of merch with nothing left to give refuses the whole generic bundle. Other kinds
    /// of bundle pass unchecked.
    /// </summary>
    bool HasMerchToGive(BaseLiveOpsBundleTemplate bundle) =>
        bundle is not GenericLiveOpsBundleTemplate generic || generic.rewards.Where(IsMerch).All(rewardSystem.HasContentToBeRewarded);

    /// <summary>Whether every box in the bundle has something left to give.</summary>
    bool HasBoxesToGive(BaseLiveOpsBundleTemplate bundle) => bundle is not GenericLiveOpsBundleTemplate generic
        || generic.rewards.OfType<GachaBoxRewardTemplate>().All(
            reward => reward.GachaBox is { } box && GenerateGachaBoxFromGachaBox(bundle.id, box) is { } preview
                && (!preview.IsToFill() || gachaBoxSystem.HasSongToGiveFromGachaBox(box)));

    /// <summary>
    /// HasMerchToGive skips reward types that aren't listed here, so a new cosmetic reward type
    /// must be added to be checked.
    /// </summary>
    static bool IsMerch(BaseRewardTemplate reward) =>
        reward is EmojiRewardTemplate or CallingCardRewardTemplate or ProfileIconRewardTemplate
        or TrackSkinRewardTemplate or CosmeticGachaBoxRewardTemplate;

    /// <summary>
    /// Whether the bundle is now sold with this data set. Each data set is for a certain number of songs that the player can still win in
    /// the box. If more songs are left, the data set with the highest number is used.
    /// </summary>
    bool EvaluateDynamicBundleSet(DynamicGachaLiveOpsBundleTemplate bundle, LiveOpsDynamicGachaBundleDataSet dataSet)
    {
        if (bundle.gachaBoxTemplate is not { } box) return false;
        var selection = GenerateGachaBoxFromGachaBox(bundle.id, box)?.beatmapSelection;
        // Without a valid selection there is no pool to count, so the data set doesn't apply.
        if (!selection.IsValid()) return false;
        var left = selection!.beatmapPool.Count;
        // Null if the bundle has no data sets. The comparisons with it are then false, and only an
        // exact match counts.
        var largest = bundle.dataSets?.dataSets.Max(set => set.remainingSongsInBox);
        // With data sets for 1, 2 and 3 songs, 2 songs left selects the set for 2, and 7 songs
        // left selects the set for 3. With sets for 1 and 3 only, 2 songs left selects none.
        return dataSet.remainingSongsInBox == left || dataSet.remainingSongsInBox == largest && largest < left;
    }

    /// <summary>
    /// Generates a box once per timestamp, bundle and box, and returns the same object until the
    /// cache is emptied. Callers share that object, so they must not change it.
    /// </summary>
    public GachaBoxTO? GenerateGachaBoxFromGachaBox(uint bundleId, GachaBoxTemplate box)
    {
        if (previewedAt != time.Timestamp) previewBoxes.Clear();
        previewedAt = time.Timestamp;
        // A null result is stored too, so a box that can't be generated isn't tried again for the
        // same timestamp.
        if (previewBoxes.TryGetValue((bundleId, box.id), out var known)) return known;
        // The seed depends only on the profile's creation time and the bundle id, so a new command
        // repeats the same draw. The remainder keeps the long sum within the range of int: a sum
        // of 2147483650 gives 3.
        var seed = (int)((playerData.ProfileCreationTime.Ticks + bundleId) % int.MaxValue);
        return previewBoxes[(bundleId, box.id)] = gachaBoxSystem.GenerateGachaBox(box, new MorvicRandom(seed));
    }

    /// <summary>
    /// Judges a request by the matching offer. A payload without a bundle is reported first, even
    /// while the feature is off.
    /// </summary>
    public CanPurchaseBundleResultType CanPurchaseBundle(BasePurchaseDataPayload? payload)
    {
        if (payload is not LiveOpsBundlePurchaseDataPayload { liveOpsBundle: not null })
            return CanPurchaseBundleResultType.Invalid_NullTemplate;
        // With the flag off the list of offers is empty, so without this line the answer would be
        // Invalid_NotBeingTracked instead of the real reason.
        if (!IsEnabled) return CanPurchaseBundleResultType.Invalid_FeatureFlagIsOff;
        return FindOffer(payload) is { } item ? CanPurchaseBundle(item) : CanPurchaseBundleResultType.Invalid_NotBeingTracked;
    }

    public PurchasingSystemV2.CanPurchaseResult CanPurchaseResult(BasePurchaseDataPayload? payload)
    {
        var result = CanPurchaseBundle(payload);
        return result == CanPurchaseBundleResultType.CanPurchase ? PurchasingSystemV2.CanPurchaseResult.CreateSuccess()
            : PurchasingSystemV2.CanPurchaseResult.CreateFail("LiveOpsBundlesSystem Response:" + result);
    }

    /// <summary>Finds the offer that a request names. Price and rewards are taken from the offer, never from the request.</summary>
    LiveOpsBundleShopItem? FindOffer(BasePurchaseDataPayload? payload) => payload is not LiveOpsBundlePurchaseDataPayload wanted ? null
        : AllValidatedBundles.Find(item =>
            item.PurchaseDataWrapper.Payload is LiveOpsBundlePurchaseDataPayload offered && ComparePayloads(wanted, offered));

    /// <summary>
    /// The template is enough to identify most bundles. A dynamic bundle has one offer per data
    /// set, so the data sets must match as well, and a payload that names none matches no offer.
    /// </summary>
    static bool ComparePayloads(LiveOpsBundlePurchaseDataPayload a, LiveOpsBundlePurchaseDataPayload b)
    {
        if (a.liveOpsBundle != b.liveOpsBundle) return false;
        if (a.liveOpsBundle is not DynamicGachaLiveOpsBundleTemplate) return true;
        return a.liveOpsDynamicGachaBundleDataSet is { } setA && b.liveOpsDynamicGachaBundleDataSet is { } setB && setA.price == setB.price
            && setA.remainingSongsInBox == setB.remainingSongsInBox && setA.boxesToGive == setB.boxesToGive
            && setA.additionalRewards.Length == setB.additionalRewards.Length;
    }

    /// <summary>
    /// Null means that no rewards can be determined: the feature is off, the bundle isn't among the
    /// validated ones, or it has no templates for this payload. A null bundle gives an empty
    /// collection instead. Whether the bundle is on sale isn't checked, so a paid bundle still gets
    /// its rewards after its end.
    /// </summary>
    public BaseRewardCollectionTO? GetRewards(
        BaseLiveOpsBundleTemplate? bundle, RewardSource rewardSource, BasePurchaseDataPayload? payload)
    {
        if (!IsEnabled) return null;
        if (bundle == null) return new(gameConfig.Root) { Rewards = [] };
        if (!ContainsTemplate(bundle) || GetRewardTemplates(bundle, payload) is not { } templates) return null;
        // Stays null for payloads without a data set, and FitTo then leaves the boxes as they are.
        var dataSet = (payload as LiveOpsBundlePurchaseDataPayload)?.liveOpsDynamicGachaBundleDataSet;
        // OfType drops the templates for which no reward was created, so the result may be shorter
        // than the list of templates.
        var rewards = templates
            .Select(template =>
                purchasingUtils.CreateReward(bundle!.id, template, new(RewardSource.LiveOpsBundle, BeatmapRewardSource.LiveOpsBundle)))
            .OfType<BaseRewardTO>().Select(reward => FitTo(dataSet, reward)).ToList();
        // Works on the list before it is wrapped, so that the collection holds the processed
        // rewards.
        ownedSongRefunds.Cmd_ProcessRewardsForRefund(rewards);
        // HasSongsToGive relies on this shape: a collection with exactly one
        // LiveOpsBundleRewardTO. The caller's rewardSource is set on this outer reward only; the
        // inner ones are created with RewardSource.LiveOpsBundle.
        LiveOpsBundleRewardTO whole = new(bundle!.Root)
        {
            liveOpsBundle = bundle, rewards = rewards, boxOpeningVisuals = bundle.openingVisual, Source = rewardSource,
        };
        return new(bundle.Root) { Rewards = [whole] };
    }

    /// <summary>Draws the box's songs again: as many as the data set says.</summary>
    BaseRewardTO FitTo(LiveOpsDynamicGachaBundleDataSet? dataSet, BaseRewardTO reward)
    {
        if (dataSet == null || reward is not GachaBoxRewardTO { GachaBox: { } preview } boxReward) return reward;
        // The new draw changes the selection in place. The copy keeps the preview unchanged for
        // others that hold it.
        var box = (GachaBoxTO)preview.DeepCopy();
        if (box.beatmapSelection is { } selection)
            beatmapPickerSystem.ReEvaluateWithFixedPullCount(
                selection, dataSet.boxesToGive, null, reEvaluateIfEmptyBeatmapList: false, forceReEvaluate: true);
        boxReward.GachaBox = box;
        return boxReward;
    }

    /// <summary>
    /// Returns null for a kind of bundle that can't be sold, and for a bundle with several data sets if the payload doesn't name one.
    /// </summary>
    public static BaseRewardTemplate[]? GetRewardTemplates(BaseLiveOpsBundleTemplate? bundle, BasePurchaseDataPayload? payload)
    {
        // A null bundle returns null without an error, so SendFailedToRecoverPurchaseAudit can
        // pass one. For other bundles a null result is logged, with a separate error code for a
        // dynamic bundle whose payload lacks a data set.
        var rewards = FindRewardTemplates(bundle, payload);
        if (rewards != null || bundle == null) return rewards;
        if (bundle is DynamicGachaLiveOpsBundleTemplate)
            Logger.ErrorCh(Channel, ErrorCodes.LiveOpsBundleNoPayloadForDynamicBundle,
                "No payload for dynamic bundle - need one to determine the rewards.");
        else Logger.ErrorCh(Channel, ErrorCodes.LiveOpsBundleWrongMethodCalled, "Unsupported live ops bundle", bundle);
        return null;
    }

    /// <summary>
    /// Three kinds have a fixed list of rewards. A dynamic bundle's list is put together from the
    /// payload's data set, with the box after the additional rewards.
    /// </summary>
    static BaseRewardTemplate[]? FindRewardTemplates(BaseLiveOpsBundleTemplate? bundle, BasePurchaseDataPayload? payload) => bundle switch
    {
        CuratedLiveOpsBundleTemplate curated => curated.rewards,
        CardsLiveOpsBundleTemplate cards => cards.rewards,
        GenericLiveOpsBundleTemplate generic => generic.rewards,
        DynamicGachaLiveOpsBundleTemplate dynamic when payload is LiveOpsBundlePurchaseDataPayload
        {
            liveOpsDynamicGachaBundleDataSet: { } dataSet,
        } =>
            [.. dataSet.additionalRewards, new GachaBoxRewardTemplate(dynamic.Root) { GachaBox = dynamic.gachaBoxTemplate }],
        _ => null,
    };

    /// <summary>
    /// Calculates the rewards from the item's own payload and passes them on with a callback. The
    /// bundle is marked as bought only when that callback runs, not by this method itself.
    /// </summary>
    public PurchasingSystemV2.PurchaseCompleteData RewardLiveOpsBundle(
        LiveOpsBundleShopItem bundle, Transaction? transactionToUse, bool completeTransaction, RewardSource rewardSource)
    {
        var rewards = GetRewards(bundle.Template, rewardSource, bundle.PurchaseDataWrapper.Payload);
        return purchasingSystem.GivePurchaseSystemRewards(new(
            rewardSource, completeTransaction, () => transactionToUse, null, () => OnPurchaseComplete(bundle.Template), rewards));
    }

    /// <summary>
    /// Marks the bundle before dropping the cache, so that the next list takes the purchase into
    /// account.
    /// </summary>
    void OnPurchaseComplete(BaseLiveOpsBundleTemplate? bundle)
    {
        bundlesProfile.Cmd_SetAsBought(bundle);
        InvalidateCache();
    }

    /// <summary>
    /// Of the request, only the reward source is used, or Unknown if it has no tracking data.
    /// Returns null if no offer matches.
    /// </summary>
    public BaseRewardCollectionTO? GetRewards(BasePurchaseDataPayload purchaseDataPayload) =>
        FindOffer(purchaseDataPayload) is not { } item ? null
        : GetRewards(
            item.Template, purchaseDataPayload.trackingData?.rewardSource ?? RewardSource.Unknown, item.PurchaseDataWrapper.Payload);

    public BaseSkuMapping? GetSkuMapping(BasePurchaseDataPayload purchaseDataPayload) =>
        GetPrice(FindOffer(purchaseDataPayload)?.PurchaseDataWrapper.Payload as LiveOpsBundlePurchaseDataPayload);

    /// <summary>
    /// The price of the data set takes precedence, since the data sets of one bundle may cost
    /// different amounts. The bundle's own price point is used if there is no data set or it has no
    /// price.
    /// </summary>
    static BaseSkuMapping? GetPrice(LiveOpsBundlePurchaseDataPayload? payload) =>
        payload?.liveOpsDynamicGachaBundleDataSet?.price ?? payload?.liveOpsBundle?.pricePoint;

    /// <summary>
    /// Answers a null payload with a text of its own; CanPurchaseBundle would report it as
    /// Invalid_NullTemplate.
    /// </summary>
    public PurchasingSystemV2.CanPurchaseResult CanPurchase(BasePurchaseDataPayload? purchasePayload) => purchasePayload != null
        ? CanPurchaseResult(purchasePayload) : PurchasingSystemV2.CanPurchaseResult.CreateFail(
            "LiveOpsBundlesSystem: No purchase payload on the IAPPurchaseData for the Purchase");
    /// <summary>
    /// Takes the bundle from the payload without looking for an offer, so a bundle that has left
    /// the list can still be marked as bought.
    /// </summary>
    public void OnPurchaseComplete(BasePurchaseDataPayload purchaseDataPayload) =>
        OnPurchaseComplete((purchaseDataPayload as LiveOpsBundlePurchaseDataPayload)?.liveOpsBundle);
    /// <summary>
    /// Covers all configured bundles, including those that failed validation or aren't on sale now.
    /// Items without purchase data are left out, and the list is empty while the feature is off.
    /// </summary>
    public List<IAPPurchaseData> GetAllPossibleIAPPurchaseDataForSession() =>
        [.. AllCMSBundles.Select(item => item.PurchaseDataWrapper.IAPPurchaseData).OfType<IAPPurchaseData>()];
    public void Cmd_EnsureAllocatedBeatmapsValid() => InvalidateCache();

    /// <summary>
    /// Only cards are checked again: they may have become useless since the payment began. A paid bundle that belongs to a group, or is
    /// gone, is given in any case.
    /// </summary>
    public bool FinalCanPurchase(BasePurchaseDataPayload purchaseDataPayload) =>
        purchaseDataPayload is not LiveOpsBundlePurchaseDataPayload { liveOpsBundle: CardsLiveOpsBundleTemplate cards }
            || !AllValidatedLiveOpsBundles.Exists(item => item.Template.id == cards.id) || HasCardsToGive(cards);

    /// <summary>
    /// Has to cope with incomplete data, since it reports a purchase that couldn't be recovered. It
    /// reads the payload directly instead of looking for an offer, and reports id 0 if there is no
    /// bundle.
    /// </summary>
    public void SendFailedToRecoverPurchaseAudit(BasePurchaseDataPayload purchaseDataPayload)
    {
        var payload = purchaseDataPayload as LiveOpsBundlePurchaseDataPayload;
        var bundle = payload?.liveOpsBundle;
        events.Dispatch(new PurchaseFailedToRecoverEvent(
            bundle?.id ?? 0, bundle?.idLabel, IAPSkuMappingLookupV2.GetIAPSku(GetPrice(payload))?.id,
            GetRewardTemplates(bundle, payload), payload?.liveOpsDynamicGachaBundleDataSet));
    }

    // The rewards that were promised when the current payment began

    List<BaseRewardTO>? GetTrackedRewards(LiveOpsBundleShopItem item) =>
        userPurchasing.GetTrackedPurchase(item.PurchaseDataWrapper.IAPPurchaseData?.id)?.PreCalculatedRewards?.Rewards;

    /// <summary>
    /// False also if no purchase is tracked or it has no rewards calculated in advance.
    /// </summary>
    public bool TryGetBeatmapsAreOptionsFromTrackedPurchase(LiveOpsBundleShopItem item) =>
        GetTrackedRewards(item)?.GetBeatmapsAreOptions() == true;

    /// <summary>
    /// Null means that there are no tracked rewards, while an empty list means that the tracked
    /// rewards contain no songs.
    /// </summary>
    public List<BeatmapTemplate>? TryGetBeatmapsFromTrackedPurchase(LiveOpsBundleShopItem item)
    {
        if (GetTrackedRewards(item) is not { } rewards) return null;
        List<BeatmapTemplate> beatmaps = [];
        PurchasingUtils.ExtractBeatmaps(rewards, beatmaps);
        return beatmaps;
    }

    /// <summary>
    /// Makes the same distinction between null and an empty list, but collects the pool of songs
    /// instead of the songs themselves.
    /// </summary>
    public List<BeatmapTemplate>? TryGetBeatmapPoolFromTrackedPurchase(LiveOpsBundleShopItem item)
    {
        if (GetTrackedRewards(item) is not { } rewards) return null;
        List<BeatmapTemplate> beatmaps = [];
        PurchasingUtils.ExtractBeatmapPool(rewards, beatmaps);
        return beatmaps;
    }

    /// <summary>
    /// Returns failedValue if there are no tracked rewards. A caller that passes -1 can tell this
    /// from a real total of 0.
    /// </summary>
    public int TryGetTotalCurrencyFromTrackedPurchase(LiveOpsBundleShopItem item, CurrencyDefinition currency, int failedValue) =>
        GetTrackedRewards(item) is { } rewards ? PurchasingUtils.ExtractTotalCurrencyAmount(rewards, currency) : failedValue;
}
