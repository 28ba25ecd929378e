/*
 * Handles a store payment by its product template, without needing an item in the shop. Execute
 * rejects incomplete input and payments already claimed, and then lets either GivePromised or
 * GiveConfigured fill one transaction. Both replace withdrawn songs through MakeUpFor and tell
 * whether the payment was honoured. Only then is it claimed, which enters it in the history that
 * IsAlreadyClaimed reads, and the ad profile and the shop are updated afterwards.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>
/// Gives the content of a store product: the rewards that were promised when the payment began, or otherwise the currently configured ones.
/// </summary>
sealed class ClaimIAP_MorvicAuditCmd(
    IAPClaimingProcess iapClaimingProcess, SongLegalStatusUtils songLegalStatusUtils, IRewardSystem rewardSystem, ShopSystem shopSystem,
    UserBeatmaps userBeatmaps,
    UserShopIAPState userShopIAPState, CampaignSongsSystem campaignSongs, FeatureFlags featureFlags,
    VideoAdsProfileSystem videoAdsProfileSystem)
    : AuditCommand<ClaimIAP_MorvicAudit>
{
    public override MorvicResult Execute(ClaimIAP_MorvicAudit audit)
    {
        if (audit.IAPTemplate is not { } template) return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.IAPTemplate is null.");
        if (template.rewards == null) return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.IAPTemplate.rewards is null.");
        if (audit.PurchasesProduct is not { } product)
            return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.PurchasesProduct is null.");
        if (iapClaimingProcess.IsAlreadyClaimed(product))
        {
            iapClaimingProcess.AnnounceClaimed(product);
            return MorvicResult.SuccessfulResult;
        }

        var transaction = rewardSystem.CreateTransaction(RewardSource.ShopItemList);
        transaction.Analytics_AddBalances = true;
        // Stored data decides the branch, even if its reward list turns out empty; there is no
        // second try with the configured rewards. If nothing was given, the command succeeds but
        // the payment is not claimed, so a later report of it is processed again.
        if (!(userShopIAPState.HasDataForIAPTemplate(template) ? GivePromised(template, transaction)
            : GiveConfigured(template, transaction)))
            return MorvicResult.SuccessfulResult;
        // Follows the giving of rewards, because it counts the premium currency in the transaction
        // as bought.
        iapClaimingProcess.Cmd_ClaimIAPItem(transaction, product);

        var hasSteps = transaction.HasTransactionSteps();
        if (featureFlags.IAPDontAddEmptyGachaStepFixEnabled)
            Logger.LogCh("Shop", hasSteps ? "There were steps inside the transaction. Marking it as Complete()"
                : "There were NO steps inside the transaction. Not marking it Complete()");
        // With the flag on, a transaction without steps is left uncompleted. This can happen when
        // all rewards were withdrawn songs. With the flag off, it is completed in either case.
        if (hasSteps || !featureFlags.IAPDontAddEmptyGachaStepFixEnabled) transaction.Complete();

        videoAdsProfileSystem.Cmd_UpdateVideoAdsProfileIfNecessary();
        shopSystem.Cmd_RefreshShop(audit.timestamp);
        return MorvicResult.SuccessfulResult;
    }

    /// <returns>Whether there was anything to give or to compensate.</returns>
    bool GivePromised(IAPTemplate template, Transaction transaction)
    {
        if (userShopIAPState.GetPendingPurchaseRewards(template) is not { Rewards.Count: > 0 } promised) return false;
        var withdrawn = songLegalStatusUtils.CheckRewardsTOLegalState(promised);
        MakeUpFor(withdrawn);
        // Withdrawn songs go first, by taking the sanitised list, and then songs outside the
        // player's campaign. OfType removes the nulls that ReduceToPlayableSongs returns for
        // rewards with nothing left.
        List<BaseRewardTO> rewards = [.. (withdrawn?.SanitisedRewardTOList ?? promised.Rewards).Select(ReduceToPlayableSongs)
            .OfType<BaseRewardTO>()];
        rewardSystem.AddRewardsFromTO(rewards, transaction, null);
        // A single promised song that was withdrawn leaves 0 rewards but still returns true, since
        // MakeUpFor has dealt with it. If that song is merely not playable, the result is false
        // and the payment stays unclaimed.
        return rewards.Count > 0 || withdrawn != null;
    }

    bool GiveConfigured(IAPTemplate template, Transaction transaction)
    {
        var withdrawn = songLegalStatusUtils.CheckRewardsLegalState(template.rewards);
        MakeUpFor(withdrawn);
        // Execute has already refused a template without rewards, which is why the null check is
        // suppressed here.
        var rewards = withdrawn?.SanitisedRewardList ?? template.rewards!.Rewards.ToList();
        rewardSystem.AddRewardsFromTemplate(rewards, transaction, null);
        return rewards.Count > 0 || withdrawn != null;
    }

    void MakeUpFor(SongLegalStatusUtils.LegalStateResult? withdrawn)
    {
        // Creates one removal transaction for each withdrawn song, apart from the transaction of
        // this claim. A null result means that there is nothing to replace.
        foreach (var id in withdrawn?.InvalidBeatmapIds ?? []) userBeatmaps.CreateSongRemovedTransaction(id);
    }

    /// <summary>
    /// Removes songs that the player can't play any more, since their campaign may have changed. Returns null if no song is left.
    /// </summary>
    BaseRewardTO? ReduceToPlayableSongs(BaseRewardTO? reward)
    {
        var playable = campaignSongs.AllUserPlayableBeatmaps;
        switch (reward)
        {
            case BeatmapRewardTO song: return playable.HasBeatmap(song.Beatmap) ? song : null;
            case GachaBoxRewardTO boxReward:
                // These two kinds are returned unchanged before a selection is asked for. Any
                // other box without a selection is dropped by the next check.
                if (boxReward.GachaBox.IsToFill() || boxReward.GachaBox.IsCardRewards()) return reward;
                if (boxReward.GachaBox is not { beatmapSelection: { } selection } box) return null;
                // Builds a new selection with the same seed instead of shortening the lists in
                // place, so the rewards stored in the profile keep their full content.
                BeatmapSelectionTO reduced = new(selection.Root)
                {
                    seed = selection.seed, beatmaps = selection.beatmaps.FindAll(playable.HasBeatmap),
                    beatmapPool = selection.beatmapPool.FindAll(playable.HasBeatmap),
                };
                // Both lists must keep at least one song. With 2 playable songs in beatmaps and
                // none in beatmapPool, the whole box is dropped.
                if (reduced.beatmaps.Count == 0 || reduced.beatmapPool.Count == 0) return null;
                GachaBoxTO given = new(box.Root) { box = box.box, beatmapSelection = reduced };
                return new GachaBoxRewardTO(box.Root) { Source = boxReward.Source, GachaBox = given };
            default: return reward;
        }
    }
}
