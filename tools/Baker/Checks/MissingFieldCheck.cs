using Kestrine.Model.Cosmetics;
using Kestrine.Model.Tutorials;

namespace Kestrine.Baker.Checks;

/// <summary>Finds missing fields. They are empty or 0, so that a row would show nothing, give nothing or cost nothing.</summary>
sealed class MissingFieldCheck : ContentCheck
{
    static readonly Dictionary<Type, string[]> needed = new()
    {
        [typeof(CurrencyAmountTO)] = [nameof(CurrencyAmountTO.currency)],
        [typeof(CurrencyRewardTemplate)] = [nameof(CurrencyRewardTemplate.Currency)],
        [typeof(BeatmapRewardTemplate)] = [nameof(BeatmapRewardTemplate.Beatmap)],
        [typeof(FeaturedSongRewardTemplate)] = [nameof(FeaturedSongRewardTemplate.BeatmapPicker)],
        [typeof(GachaBoxRewardTemplate)] = [nameof(GachaBoxRewardTemplate.GachaBox)],
        [typeof(CardRewardTemplate)] = [nameof(CardRewardTemplate.card), nameof(CardRewardTemplate.amount)],
        [typeof(CardAndCountTO)] = [nameof(CardAndCountTO.card), nameof(CardAndCountTO.count)],
        [typeof(ProfileIconRewardTemplate)] = [nameof(ProfileIconRewardTemplate.profileIcon)],
        [typeof(CallingCardRewardTemplate)] = [nameof(CallingCardRewardTemplate.callingCard)],
        [typeof(EmojiRewardTemplate)] = [nameof(EmojiRewardTemplate.emoji)],
        [typeof(TrackSkinRewardTemplate)] = [nameof(TrackSkinRewardTemplate.trackSkin)],
        [typeof(VenueRewardTemplate)] = [nameof(VenueRewardTemplate.Venue)],
        [typeof(HardGatePassRewardTemplate)] = [nameof(HardGatePassRewardTemplate.duration)],
        [typeof(SeasonLevelRewardTemplate)] = [nameof(SeasonLevelRewardTemplate.NumLevels)],
        [typeof(LiveOpsBundleRewardTemplate)] = [nameof(LiveOpsBundleRewardTemplate.LiveOpsBundle)],
        [typeof(InGameCurrencyPurchasableTemplate)] = [nameof(InGameCurrencyPurchasableTemplate.Rewards)],
        [typeof(ShopItemTemplate)] = [nameof(ShopItemTemplate.TitleLoc)],
        [typeof(SkuMappingGameCurrency)] = [nameof(SkuMappingGameCurrency.currency)],
        [typeof(StarMilestoneTemplate)] = [nameof(StarMilestoneTemplate.reward)],
        [typeof(VenueTemplate)] =
        [
            nameof(VenueTemplate.nameLoc), nameof(VenueTemplate.badge), nameof(VenueTemplate.smallIconAsset),
            nameof(VenueTemplate.backgroundImage), nameof(VenueTemplate.numCampaignSongs),
        ],
        [typeof(CallingCardTemplate)] = [nameof(CallingCardTemplate.set), nameof(CallingCardTemplate.streamedImage)],
        [typeof(QuestionnaireAnswerTemplate)] =
            [nameof(QuestionnaireAnswerTemplate.textLoc), nameof(QuestionnaireAnswerTemplate.analyticsAnswerId)],
        [typeof(ShowTutorialPopupAction)] = [nameof(ShowTutorialPopupAction.prefab), nameof(ShowTutorialPopupAction.text)],
        [typeof(StreamableImage)] = [nameof(StreamableImage.width), nameof(StreamableImage.height)],
    };

    public override void Run(ContentSet content)
    {
        foreach (var record in content.Records.Where(record => !content.HasUnread(record)))
            foreach (var name in needed.GetValueOrDefault(record.GetType()) ?? [])
                if (!RecordSchema.Of(record.GetType())[name].IsSet(record))
                    content.Error(record, $"{content.NameOf(record)} needs its {name}");
    }
}
