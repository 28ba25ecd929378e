namespace Kestrine.Rules.Giving;

public sealed partial class RewardSystem
{
    /// <summary>Older versions of the rules can't read a template in a stored reward.</summary>
    const int FirstVersionWithTemplatesInRecords = 1400;

    public BaseRewardTO? CalculateRewardTOFromTemplate(BaseRewardTemplate? rewardTemplate)
    {
        var root = gameConfig.Root;
        BaseRewardTO? reward = rewardTemplate switch
        {
            null => null,
            BeatmapRewardTemplate song => new BeatmapRewardTO(root) { Beatmap = song.Beatmap },
            CurrencyRewardTemplate currency =>
                new CurrencyRewardTO(root) { Currency = new(root) { currency = currency.Currency, amount = currency.Amount } },
            GachaBoxRewardTemplate box =>
                new GachaBoxRewardTO(root) { GachaBox = box.GachaBox == null ? null : gachaBoxSystem.GenerateGachaBox(box.GachaBox) },
            FeaturedSongRewardTemplate songs => new FeaturedSongRewardTO(root)
            {
                BeatmapPicker = songs.BeatmapPicker,
                BeatmapSelection = songs.BeatmapPicker == null ? null
                    : beatmapPickerSystem.Evaluate(songs.BeatmapPicker, container.CreateInstance<FeaturedSongBeatmapRatingEvaluator>()),
            },
            EmojiRewardTemplate emoji => new EmojiRewardTO(root) { emojiTemplate = emoji.emoji },
            ProfileIconRewardTemplate icon => new ProfileIconRewardTO(root) { profileIconTemplate = icon.profileIcon },
            CallingCardRewardTemplate card => new CallingCardRewardTO(root) { callingCardTemplate = card.callingCard },
            TrackSkinRewardTemplate skin => new TrackSkinRewardTO(root) { trackSkinTemplate = skin.trackSkin },
            CosmeticGachaBoxRewardTemplate box => new CosmeticGachaBoxRewardTO(root) { cosmeticGachaBoxTemplate = box },
            _ =>
                playerData.GameLogicVersion < FirstVersionWithTemplatesInRecords
                    ? null : new BasicTemplateRewardTO(root) { rewardTemplate = rewardTemplate },
        };

        if (reward != null) reward.Source = RewardSource.IAP;
        return reward;
    }

    public bool HasContentToBeRewarded(BaseRewardTemplate? rewardTemplate) => rewardTemplate switch
    {
        null => false,
        GachaBoxRewardTemplate box => box.GachaBox != null && gachaBoxSystem.HasSongToGiveFromGachaBox(box.GachaBox),
        CardRewardTemplate card => casesSystem.CanGetMoreCardsOfType(card.card),
        CallingCardRewardTemplate card => cosmeticRewards.CanGive(card.callingCard),
        EmojiRewardTemplate emoji => cosmeticRewards.CanGive(emoji.emoji),
        TrackSkinRewardTemplate skin => cosmeticRewards.CanGive(skin.trackSkin),
        ProfileIconRewardTemplate icon => cosmeticRewards.CanGive(icon.profileIcon),
        BeatmapRewardTemplate song => CanGiveSong(song.Beatmap),
        CosmeticGachaBoxRewardTemplate box => cosmeticRewards.HasContentToBeRewarded(box),
        SeasonSongRewardTemplate => userSeasons.SongsLeft.Any(),
        _ => true,
    };

    public bool HasContentToBeRewarded(BaseRewardTO? rewardTO) => rewardTO switch
    {
        null => false,
        GachaBoxRewardTO box => box.GachaBox != null && gachaBoxSystem.HasSongToGiveFromGachaBoxTO(box.GachaBox),
        BeatmapRewardTO song => CanGiveSong(song.Beatmap),
        _ => true,
    };

    public bool HasReplacementReward(BaseRewardTemplate? rewardTemplate) => rewardTemplate switch
    {
        GachaBoxRewardTemplate box => cardGachas.CanGiveReplacementCardReward(box) || gachaBoxSystem.CanGiveReplacementReward(box),
        CardRewardTemplate card => cardGachas.CanGiveReplacementCardReward(card.card, card.amount),
        _ => false,
    };

    public BaseRewardTemplate? TryCreateReplacementRewardTemplate(BaseRewardTemplate? rewardTemplate)
    {
        switch (rewardTemplate)
        {
            case GachaBoxRewardTemplate box: return cardGachas.TryCreateReplacementRewardTemplate(box)
                ?? gachaBoxSystem.TryCreateReplacementRewardTemplate(box);
            case CardRewardTemplate card: return cardGachas.TryCreateReplacementRewardTemplate(card.card, card.amount);
        }

        var other = rewardTemplate switch
        {
            EmojiRewardTemplate emoji => cosmeticRewards.TryCreateReplacementCosmeticGachaBoxForEmoji(emoji.emoji),
            CallingCardRewardTemplate card => cosmeticRewards.TryCreateReplacementCosmeticGachaBoxForCallingCard(card.callingCard),
            ProfileIconRewardTemplate icon => cosmeticRewards.TryCreateReplacementCosmeticGachaBoxForProfileIcon(icon.profileIcon),
            TrackSkinRewardTemplate skin => cosmeticRewards.TryCreateReplacementCosmeticGachaBoxForTrackSkin(skin.trackSkin),
            _ => null,
        };
        return other != null && cosmeticRewards.HasContentToBeRewarded(other) ? other : null;
    }
}
