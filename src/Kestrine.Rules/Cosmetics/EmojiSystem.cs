/*
 * Adds emojis to the profile through UserEmojis, as starting emojis at session start or as
 * rewards. A reward can also add a transaction step, and it adds a rooster under the emoji's own
 * key. A clean-up pass marks steps whose emoji is null as seen.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives emojis.</summary>
public sealed class EmojiSystem
{
    [Inject] readonly GameConfig config = null!;
    [Inject] readonly UserEmojis userEmojis = null!;
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly UserTransactions transactions = null!;

    public void Cmd_OnSessionStarted()
    {
        // Can run every session without duplicates, because the add skips emojis that are already
        // owned.
        foreach (var emoji in config.EmojiSettings.StartingEmojis) userEmojis.Cmd_AddUnlockedEmoji(emoji);
    }

    /// <summary>Marks rewards as seen if their emoji has left the game, since no screen can show them.</summary>
    public void Cmd_SanitiseEmojis()
    {
        foreach (var step in transactions.GetSteps<EmojiUnlockedTransactionStep>().Where(step => step.Emoji == null).ToList())
            transactions.MarkTransactionStepSeen(step);
    }

    public void Cmd_UnlockEmoji(
        EmojiTemplate emojiTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        // Without a transaction the emoji is still given, just with no step recorded.
        transaction?.AddStep(new EmojiUnlockedTransactionStep(config.Root, emojiTemplate.id), parentStep, rewardSource);
        userEmojis.Cmd_AddUnlockedEmoji(emojiTemplate);
        roosters.Cmd_Add(UserEmojis.GetNewRoosterQueryFor(emojiTemplate));
    }
}
