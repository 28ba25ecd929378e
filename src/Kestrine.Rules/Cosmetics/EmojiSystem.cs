namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives emojis.</summary>
public sealed class EmojiSystem
{
    // empty yet
    public void Cmd_OnSessionStarted() { }
    public void Cmd_SanitiseEmojis() { }
    public void Cmd_UnlockEmoji(EmojiTemplate emojiTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource) { }
}
