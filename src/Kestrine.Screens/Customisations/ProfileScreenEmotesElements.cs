/*
 * Lists emojis for the shared picker, grouped into sets, and tells it which ones are owned or new.
 * The methods only look things up in the settings, the season rewards and the player's emojis; no
 * command is sent from here, and no choice is kept.
 */
namespace Kestrine.Screens.Customisations;

/// <summary>Emojis that can be sent to rivals. On this page they can only be tried out.</summary>
public sealed class ProfileScreenEmotesElements : CosmeticSetPicker<EmojiTemplate>
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserEmojis userEmojis = null!;

    public override RoosterQuery NewItems => UserEmojis.GetAnyNewRoosterWildcardQuery();
    protected override int OwnedHash => userEmojis.HashCode();
    protected override bool CleansUp => featureFlags.CleanUpCustomisationEmotes;
    protected override bool CanBeWorn => false;

    /// <summary>
    /// An emoji that the player owns is listed even if the settings and the seasons leave it out.
    /// One found in several sources occurs more than once.
    /// </summary>
    protected override IEnumerable<EmojiTemplate?> FindItems() =>
        [.. gameConfig.EmojiSettings.EmojisToDisplayInCollection, .. userSeasons.GetAllRewardsOfType<EmojiRewardTemplate>()
            .Select(static reward => reward.emoji), .. userEmojis.UnlockedEmojis];

    protected override BaseActionTemplate? LockedBubble => gameConfig.CosmeticSettings.lockedCosmeticBubbleActionSeasonPassAndBox;
    protected override IEnumerable<CosmeticSet> Sets =>
        gameConfig.EmojiSets.Select(static set => new CosmeticSet(set.id, set.TitleLoc, set.SortOrder));
    /// <summary>
    /// The emoji's own set goes before the default one. Null if both are missing.
    /// </summary>
    protected override uint? GetSet(EmojiTemplate emoji) => (emoji.set ?? gameConfig.EmojiSettings.DefaultSet)?.id;
    protected override string GetLabel(EmojiTemplate emoji) => emoji.idLabel;
    protected override bool IsUnlocked(EmojiTemplate emoji) => userEmojis.IsEmojiUnlocked(emoji);
    protected override RoosterQuery GetNewRoosterQuery(EmojiTemplate emoji) => UserEmojis.GetNewRoosterQueryFor(emoji);
    protected override void Show(CosmeticElement element, EmojiTemplate emoji) => element.ShowEmoji(emoji);
}
