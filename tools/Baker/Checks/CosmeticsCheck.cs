namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds cosmetics that players would see in their collection, but could never get: no reward names them, or one of their tags.
/// </summary>
sealed class CosmeticsCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        var ways = content.Records.Where(static record => record is BaseRewardTemplate).ToList();
        HashSet<object> given = [
            .. ways.SelectMany(static reward => RecordSchema.Of(reward.GetType()).Values.Where(static field => field.IsReference)
                .SelectMany(field => field.Get(reward) switch
                {
                    System.Collections.IEnumerable several => several.OfType<object>(),
                    { } one => [one],
                    null => [],
                })),
            .. content.Game.CosmeticSettings.fallbackRewardTags,
            .. content.Get<LiveOpsCallingCardsConfig>().CallingCardSettings?.StartingCallingCards ?? [],
            .. content.Get<LiveOpsTrackSkinConfig>().TrackSkinSettings?.startingTrackSkins ?? [],
            .. content.Get<LiveOpsProfileIconConfig>().ProfileIconSettings?.startingProfileIcons ?? [],
            .. content.Game.EmojiSettings.StartingEmojis,
        ];
        var empty = ways.OfType<CosmeticGachaBoxRewardTemplate>()
            .Where(static box => !RecordSchema.Of(box.GetType()).Values.Any(field => field.IsSet(box))).ToList();
        foreach (var box in empty.Where(box => !content.HasUnread(box)))
            content.Error(box, $"{content.NameOf(box)} needs its {nameof(box.rewardTags)}, or the names of what may be in it");
        // An empty box, or a reward that names no cosmetic, has been reported already. A cosmetic that nothing else gives may be meant for
        // it, so the cosmetic isn't reported, too.
        if (empty.Count > 0) return;
        var unnamed = ways.SelectMany(static reward => RecordSchema.Of(reward.GetType()).Values.Where(
            field => field is { IsReference: true, IsList: false } && !field.IsSet(reward))).Select(static field => field.Type).ToHashSet();
        foreach (var card in content.Get<LiveOpsCallingCardsConfig>().CallingCards) Check(card, card.idLabel, card.rewardTags);
        foreach (var skin in content.Get<LiveOpsTrackSkinConfig>().LiveOpsTrackSkins) Check(skin, skin.idLabel, skin.rewardTags);
        foreach (var icon in content.Get<LiveOpsProfileIconConfig>().LiveOpsProfileIcons) Check(icon, icon.idLabel, icon.rewardTags);
        foreach (var emoji in content.Game.Emojis) Check(emoji, emoji.idLabel, emoji.rewardTags);

        void Check(ProtoItem cosmetic, string name, IEnumerable<CosmeticRewardTag> tags)
        {
            if (!given.Contains(cosmetic) && !tags.Any(given.Contains) && !unnamed.Contains(cosmetic.GetType()))
                content.Error(cosmetic, $"Nobody can get {name}: it needs rewardTags that a reward has,"
                    + " or an offer or another reward that names it");
        }
    }
}
