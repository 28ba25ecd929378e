namespace Kestrine.Rules.Cosmetics;

/// <summary>The emojis that the player owns.</summary>
public sealed class UserEmojis(MyProfileTO profileTO)
{
    public EmojisTO Data { get; } = profileTO.emojis ??= new(profileTO.Root);

    public IEnumerable<EmojiTemplate> UnlockedEmojis => Data.unlockedEmojis.Where(emoji => emoji != null);

    // empty yet
    public void Cmd_AddUnlockedEmoji(EmojiTemplate? template) { }
    public bool IsEmojiUnlocked(EmojiTemplate? template) => false;
    public int FindUnlockedIndex(EmojiTemplate? template) => -1;
    public bool DoesEmojiExist(uint id) => true;
    public bool ResolveEmojiRemoval() => false;
    public int GetTotalOwnedCount() => Data.unlockedEmojis_id.Count;
    public int HashCode() => 0;
}
