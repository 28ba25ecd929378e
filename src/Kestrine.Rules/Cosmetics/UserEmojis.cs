/*
 * Keeps the owned emojis in two lists, one of templates and one of ids. Ownership, counts and the
 * hash go by the ids, while UnlockedEmojis reads the templates and leaves out nulls. Removal
 * compares the ids with the config and reports each missing one.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>The emojis that the player owns.</summary>
public sealed class UserEmojis(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig config = null!;
    [Inject] readonly CosmeticRemovalSystem removals = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public EmojisTO Data { get; } = profileTO.emojis ??= new(profileTO.Root);

    /// <summary>The player's emojis, without those that have left the game.</summary>
    public List<EmojiTemplate> UnlockedEmojis => Data.unlockedEmojis.FindAll(emoji => emoji != null);

    public static RoosterQuery GetNewRoosterQueryFor(EmojiTemplate template) => new(UserRoosters.Emojis_Prefix + template.id, false);
    public static RoosterQuery GetAnyNewRoosterWildcardQuery() => new(UserRoosters.Emojis_Prefix, true);

    public int GetTotalOwnedCount() => Data.unlockedEmojis_id.Count;
    /// <summary>
    /// This is a position in the id list. With ids 4, 9 and 12 and a null template for 9, id 12 is
    /// at 2 here but at 1 in UnlockedEmojis.
    /// </summary>
    public int FindUnlockedIndex(EmojiTemplate? template) => template == null ? -1 : Data.unlockedEmojis_id.IndexOf(template.id);
    public bool IsEmojiUnlocked(EmojiTemplate? template) => FindUnlockedIndex(template) >= 0;
    public bool DoesEmojiExist(uint id) => config.GetEmojiById(id) != null;
    public int HashCode() => new HashBuilder().AddUintList(Data.unlockedEmojis_id);

    public void Cmd_AddUnlockedEmoji(EmojiTemplate? template)
    {
        // Ignoring owned emojis lets the starting set be added again each session.
        if (template == null || IsEmojiUnlocked(template)) return;
        Data.unlockedEmojis.Add(template);
        Data.unlockedEmojis_id.Add(template.id);
    }

    /// <summary>Removes emojis that have left the game.</summary>
    public bool ResolveEmojiRemoval()
    {
        // Works from ids, since a null template can't tell which emoji it stood for.
        var removed = Data.unlockedEmojis_id.FindAll(id => !DoesEmojiExist(id));
        Data.unlockedEmojis = UnlockedEmojis;
        foreach (var id in Enumerable.Reverse(removed))
        {
            events.Dispatch(new EmojiRemovedEvent(id));
            removals.Cmd_NoteRemoval("Emoji", CosmeticType.Emoji, id);
        }
        return removed.Count > 0;
    }
}
