namespace Kestrine.Rules.Giving;

public sealed partial class RewardSystem
{
    void GiveBundleOnSale(LiveOpsBundleRewardTemplate reward, Grant to)
    {
        var bundle = liveOpsBundlesSystem.AllValidatedBundles.FirstOrDefault(item =>
            item.Template.id == reward.LiveOpsBundle_id
                && liveOpsBundlesSystem.CanPurchaseResult(item.PurchaseDataWrapper.Payload).IsSuccessful);
        if (bundle != null) liveOpsBundlesSystem.RewardLiveOpsBundle(bundle, to.Transaction, completeTransaction: false, to.Source);
    }

    void GiveBoughtBundle(LiveOpsBundleRewardTO bundle, Grant to)
    {
        switch (bundle.liveOpsBundle)
        {
            case CardsLiveOpsBundleTemplate:
                TransactionStep? lastCards = null;
                foreach (var cards in bundle.rewards.OfType<CardRewardTO>())
                    lastCards = GiveCards(cards.Card, cards.amount, bundle.boxOpeningVisuals, to);
                foreach (var reward in bundle.rewards)
                    if (reward is not CardRewardTO) Give(reward, to.Under(lastCards));
                break;
            case GenericLiveOpsBundleTemplate or CuratedLiveOpsBundleTemplate:
                GenericBoxTransactionStep box = new(gameConfig.Root, bundle.boxOpeningVisuals);
                to.Transaction.AddStep(box, to.ParentStep, to.Source);
                foreach (var reward in bundle.rewards) Give(reward, to.Under(box));
                break;
            case DynamicGachaLiveOpsBundleTemplate:
                GachaBoxCollectionTransactionStep boxes = new(gameConfig.Root);
                to.Transaction.AddStep(boxes, to.ParentStep, to.Source);
                foreach (var reward in bundle.rewards.OfType<GachaBoxRewardTO>())
                    GiveBundledBoxes(reward, bundle.boxOpeningVisuals, to.Under(boxes));
                foreach (var reward in bundle.rewards)
                    if (reward is not GachaBoxRewardTO) Give(reward, to.Under(null));
                break;
        }
    }

    /// <summary>Gives a separate box for each song of a bundle, since the bundle stores all its songs in a single box.</summary>
    void GiveBundledBoxes(GachaBoxRewardTO reward, BoxOpeningVisual? visuals, Grant to)
    {
        var bundled = reward.GachaBox;
        if (bundled.IsCardRewards())
        {
            Give(reward, to);
            return;
        }
        if (bundled?.beatmapSelection is not { } songs) return;
        if (!bundled.TestIsDeluxeBox())
        {
            foreach (var beatmap in songs.beatmaps) GiveBox(BoxOf(new(gameConfig.Root) { beatmaps = [beatmap] }), visuals, to);
            return;
        }
        for (var i = 0; i < songs.beatmaps.Count; i++)
        {
            // Each box gets a draw of its own, without songs that the player owns by then.
            BeatmapSelectionTO drawn = new(gameConfig.Root)
            {
                beatmapPool = songs.beatmapPool, beatmapsAreOptions = songs.beatmapsAreOptions,
            };
            beatmapPickerSystem.ReEvaluateWithFixedPullCount(
                drawn, bundled.box?.BeatmapPicker?.PullCount ?? 0, evaluator: null, reEvaluateIfEmptyBeatmapList: false,
                forceReEvaluate: true);
            Give(BoxOf(drawn), to);
        }

        GachaBoxRewardTO BoxOf(BeatmapSelectionTO selection) =>
            new(gameConfig.Root)
            {
                GachaBox = new(gameConfig.Root) { box = bundled.box, beatmapSelection = selection }, Source = reward.Source,
            };
    }
}
