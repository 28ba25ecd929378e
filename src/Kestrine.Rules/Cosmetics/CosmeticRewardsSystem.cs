/*
 * Works out which cosmetics the player can still get, and gives them. A box is expanded into the
 * cosmetics that it names and those with its tags, reduced to what the player doesn't own, and one
 * of these is drawn with a seed from the player's randoms. The system for that kind of cosmetic
 * then does the unlocking. The same tag and ownership checks produce the fallback lists for
 * replacement boxes. Kinds are told apart by type switches, so a new kind needs a case in each of
 * them and a place in the content lists.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>The kind of a cosmetic box, which determines its picture and texts.</summary>
public enum CosmeticBoxType { MixedMerch = 0, TrackSkin = 1, Emote = 2, Banner = 3, Avatar = 4 }

/// <summary>
/// Gives cosmetics of any kind, directly or from boxes. A box gives one of several cosmetics that the player doesn't own yet.
/// </summary>
public sealed class CosmeticRewardsSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsCallingCardsConfig callingCards = null!;
    [Inject] readonly LiveOpsProfileIconConfig profileIcons = null!;
    [Inject] readonly LiveOpsTrackSkinConfig trackSkins = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly UserEmojis userEmojis = null!;
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly UserProfileIcons userProfileIcons = null!;
    [Inject] readonly CallingCardSystem callingCardSystem = null!;
    [Inject] readonly EmojiSystem emojiSystem = null!;
    [Inject] readonly TrackSkinSystem trackSkinSystem = null!;
    [Inject] readonly ProfileIconsSystem profileIconSystem = null!;
    /// <summary>
    /// Supplies the seeds for draws. One is taken only when there is something to draw.
    /// </summary>
    [Inject] readonly UserRandoms userRandoms = null!;

    /// <summary>Whether the item is a cosmetic that the player doesn't own.</summary>
    public bool CanGive(TesselItem? cosmetic) => cosmetic switch
    {
        CallingCardTemplate card => !userCallingCards.IsCallingCardUnlocked(card),
        EmojiTemplate emoji => !userEmojis.IsEmojiUnlocked(emoji),
        LiveOpsTrackSkinTemplate skin => !userTrackSkins.IsTrackSkinUnlocked(skin),
        LiveOpsProfileIconTemplate icon => !userProfileIcons.IsProfileIconUnlocked(icon),
        _ => false,
    };

    /// <summary>
    /// Doesn't check whether the player already owns the cosmetic; CanGive answers that beforehand.
    /// An item of any other type matches no case, and nothing happens.
    /// </summary>
    public void Cmd_Unlock(TesselItem cosmetic, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        switch (cosmetic)
        {
            case CallingCardTemplate card: callingCardSystem.Cmd_UnlockCallingCard(card, transaction, parentStep, rewardSource); break;
            case EmojiTemplate emoji: emojiSystem.Cmd_UnlockEmoji(emoji, transaction, parentStep, rewardSource); break;
            case LiveOpsTrackSkinTemplate skin: trackSkinSystem.Cmd_UnlockTrackSkin(skin, transaction, parentStep, rewardSource); break;
            case LiveOpsProfileIconTemplate icon: profileIconSystem.Cmd_UnlockProfileIcon(
                icon, transaction, parentStep, rewardSource); break;
        }
    }

    /// <summary>
    /// The content is enumerated lazily, so this stops at the first cosmetic that can be given.
    /// </summary>
    public bool HasContentToBeRewarded(CosmeticGachaBoxRewardTemplate rewardTemplate) => GetContentToBeRewarded(rewardTemplate).Any();

    /// <summary>Returns one of the cosmetics that the box may give, to show it as the box's content.</summary>
    public TesselItem? FindContentToBeRewarded(CosmeticGachaBoxRewardTemplate rewardTemplate) =>
        GetContentToBeRewarded(rewardTemplate).FirstOrDefault();

    /// <summary>
    /// Ownership is checked while the result is enumerated, so copy the result before unlocking
    /// anything. CanGive also rejects null entries. Distinct keeps a cosmetic that is both named
    /// and tagged from counting twice in the draw: a box that names A and B and has a tag of B and
    /// C gives B and C if A is owned.
    /// </summary>
    public IEnumerable<TesselItem> GetContentToBeRewarded(CosmeticGachaBoxRewardTemplate rewardTemplate) =>
        GetContent(rewardTemplate).Where(CanGive).Distinct()!;

    /// <summary>Gives one of the cosmetics that the box can still give. If there is none, no seed is used up.</summary>
    public void Cmd_UnlockCosmetic(
        CosmeticGachaBoxRewardTemplate rewardTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        // The copy makes sure that the length and the index below refer to the same list.
        TesselItem[] left = [.. GetContentToBeRewarded(rewardTemplate)];
        if (left.Length == 0) return;
        // The seed picks a position, not a cosmetic. With A, B and C left, position 1 is B; once A
        // is owned, it is C.
        var drawn = left[new MorvicRandom(userRandoms.GetNextRandomGachaSeed()).Range(0, left.Length)];
        // Without a transaction, the cosmetic is still unlocked, but no step records it.
        transaction?.AddStep(new CosmeticRewardTransactionStep(gameConfig.Root, drawn, rewardTemplate), parentStep, rewardSource);
        // The step above already announces the cosmetic.
        Cmd_Unlock(drawn, transaction: null, parentStep, rewardSource);
    }

    public CosmeticBoxType GetCosmeticBoxType(CosmeticGachaBoxRewardTemplate cosmeticGachaBoxRewardTemplate)
    {
        // Takes the whole content, including what the player owns, so that the type doesn't change
        // as cosmetics are collected. Null entries are dropped. Two banners give Banner, a banner
        // and an emoji give MixedMerch, and so does an empty box, which has no kind at all.
        CosmeticBoxType[] kinds = [.. GetContent(cosmeticGachaBoxRewardTemplate).OfType<TesselItem>().Select(GetBoxType).Distinct()];
        return kinds.Length == 1 ? kinds[0] : CosmeticBoxType.MixedMerch;
    }

    // Creates the box that replaces a cosmetic which the player already owns: it gives another one of the same kind. The box may be empty.

    public CosmeticGachaBoxRewardTemplate? CreateReplacementBox(CosmeticType kind) => kind switch
    {
        CosmeticType.Emoji => TryCreateReplacementCosmeticGachaBoxForEmoji(),
        CosmeticType.CallingCard => TryCreateReplacementCosmeticGachaBoxForCallingCard(),
        CosmeticType.ProfileIcon => TryCreateReplacementCosmeticGachaBoxForProfileIcon(),
        CosmeticType.TrackSkin => TryCreateReplacementCosmeticGachaBoxForTrackSkin(),
        _ => null,
    };

    /// <summary>
    /// Leaves out the given emoji even if the player doesn't own it yet; null leaves out nothing.
    /// The result is never null but can be empty, so check it with HasContentToBeRewarded before
    /// giving it.
    /// </summary>
    public CosmeticGachaBoxRewardTemplate TryCreateReplacementCosmeticGachaBoxForEmoji(EmojiTemplate? emojiTemplate = null) =>
        new(gameConfig.Root) { emotes = Without(GetUnownedFallbackEmojis(), emojiTemplate) };
    public CosmeticGachaBoxRewardTemplate TryCreateReplacementCosmeticGachaBoxForCallingCard(
        CallingCardTemplate? callingCardTemplate = null) =>
        new(gameConfig.Root) { banners = Without(GetUnownedFallbackCallingCards(), callingCardTemplate) };
    public CosmeticGachaBoxRewardTemplate TryCreateReplacementCosmeticGachaBoxForProfileIcon(
        LiveOpsProfileIconTemplate? profileIconTemplate = null) =>
        new(gameConfig.Root) { profileIcons = Without(GetUnownedFallbackProfileIcons(), profileIconTemplate) };
    public CosmeticGachaBoxRewardTemplate TryCreateReplacementCosmeticGachaBoxForTrackSkin(
        LiveOpsTrackSkinTemplate? trackSkinTemplate = null) =>
        new(gameConfig.Root) { trackSkins = Without(GetUnownedFallbackTrackSkins(), trackSkinTemplate) };

    /// <summary>
    /// The tags in the cosmetic settings decide what may serve as a replacement. If there are none,
    /// nothing matches and the list is empty.
    /// </summary>
    public List<EmojiTemplate> GetUnownedFallbackEmojis() =>
        GetEmojisWithRewardTags(gameConfig.CosmeticSettings.fallbackRewardTags, unownedOnly: true);
    public List<CallingCardTemplate> GetUnownedFallbackCallingCards() =>
        GetCallingCardsWithRewardTags(gameConfig.CosmeticSettings.fallbackRewardTags, unownedOnly: true);
    public List<LiveOpsProfileIconTemplate> GetUnownedFallbackProfileIcons() =>
        GetProfileIconsWithRewardTags(gameConfig.CosmeticSettings.fallbackRewardTags, unownedOnly: true);
    public List<LiveOpsTrackSkinTemplate> GetUnownedFallbackTrackSkins() =>
        GetTrackSkinsWithRewardTags(gameConfig.CosmeticSettings.fallbackRewardTags, unownedOnly: true);

    /// <summary>
    /// With unownedOnly set to false, emojis that the player already has are listed too.
    /// </summary>
    public List<EmojiTemplate> GetEmojisWithRewardTags(IEnumerable<CosmeticRewardTag?> rewardTags, bool unownedOnly) =>
        WithTags(gameConfig.Emojis, rewardTags, unownedOnly);
    public List<CallingCardTemplate> GetCallingCardsWithRewardTags(IEnumerable<CosmeticRewardTag?> rewardTags, bool unownedOnly) =>
        WithTags(callingCards.CallingCards, rewardTags, unownedOnly);
    public List<LiveOpsProfileIconTemplate> GetProfileIconsWithRewardTags(IEnumerable<CosmeticRewardTag?> rewardTags, bool unownedOnly) =>
        WithTags(profileIcons.LiveOpsProfileIcons, rewardTags, unownedOnly);
    public List<LiveOpsTrackSkinTemplate> GetTrackSkinsWithRewardTags(IEnumerable<CosmeticRewardTag?> rewardTags, bool unownedOnly) =>
        WithTags(trackSkins.LiveOpsTrackSkins, rewardTags, unownedOnly);

    /// <summary>For logs.</summary>
    public static string ToRewardString(TesselItem? item) => item switch
    {
        CallingCardTemplate card => $"{card.idLabel} ({card.id})",
        EmojiTemplate emoji => $"{emoji.idLabel} ({emoji.id})",
        LiveOpsTrackSkinTemplate skin => $"{skin.idLabel} ({skin.id})",
        LiveOpsProfileIconTemplate icon => $"{icon.idLabel} ({icon.id})",
        _ => "{ unsupported reward}",
    };

    /// <summary>Returns the cosmetics that the box names, then those with its tags. Draws depend on this order.</summary>
    IEnumerable<TesselItem?> GetContent(CosmeticGachaBoxRewardTemplate box) =>
        ((IEnumerable<TesselItem?>)box.banners).Concat(box.emotes).Concat(box.trackSkins).Concat(box.profileIcons)
            .Concat(box.rewardTags.SelectMany(GetTagged));

    /// <summary>
    /// Goes through the kinds in the same order as GetContent does for named cosmetics. An item is
    /// returned once for each of the box's tags that it has; GetContentToBeRewarded removes the
    /// repeats.
    /// </summary>
    IEnumerable<TesselItem> GetTagged(CosmeticRewardTag? tag) => ((IEnumerable<TesselItem>)callingCards.CallingCards)
        .Concat(gameConfig.Emojis).Concat(trackSkins.LiveOpsTrackSkins).Concat(profileIcons.LiveOpsProfileIcons)
        .Where(item => HasTag(item, tag));

    /// <summary>
    /// One matching tag is enough, and an item with several of them is still listed once, in
    /// catalogue order. The tags are enumerated anew for each item, so pass a collection and not a
    /// sequence that can be read only once.
    /// </summary>
    List<T> WithTags<T>(IEnumerable<T> catalogue, IEnumerable<CosmeticRewardTag?> tags, bool unownedOnly) where T : TesselItem =>
        [.. catalogue.Where(item => tags.Any(tag => HasTag(item, tag)) && (!unownedOnly || CanGive(item)))];

    static bool HasTag(TesselItem item, CosmeticRewardTag? tag)
    {
        IEnumerable<CosmeticRewardTag?> tags = item switch
        {
            CallingCardTemplate card => card.rewardTags,
            EmojiTemplate emoji => emoji.rewardTags,
            LiveOpsTrackSkinTemplate skin => skin.rewardTags,
            LiveOpsProfileIconTemplate icon => icon.rewardTags,
            _ => [],
        };
        // Compares ids, so separate objects for the same tag match. A null tag matches nothing,
        // and has to be ruled out before its id is read; the item's own list may contain nulls as
        // well.
        return tag != null && tags.Any(own => own?.id == tag.id);
    }

    /// <summary>
    /// An unknown type counts as MixedMerch, so a box that contains one is mixed whatever else is
    /// in it.
    /// </summary>
    static CosmeticBoxType GetBoxType(TesselItem? item) => item switch
    {
        CallingCardTemplate => CosmeticBoxType.Banner,
        EmojiTemplate => CosmeticBoxType.Emote,
        LiveOpsTrackSkinTemplate => CosmeticBoxType.TrackSkin,
        LiveOpsProfileIconTemplate => CosmeticBoxType.Avatar,
        _ => CosmeticBoxType.MixedMerch,
    };

    /// <summary>
    /// T is known only as a class here, so the comparison is by reference: to be left out, the item
    /// has to be the same object as the one in the list.
    /// </summary>
    static T[] Without<T>(List<T> items, T? item) where T : class => [.. items.Where(other => other != item)];
}
