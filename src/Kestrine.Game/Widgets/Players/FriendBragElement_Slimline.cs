using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Cosmetics;

namespace Kestrine.Game.Widgets.Players;

/// <summary>A player with their score, and the emoji they sent about it.</summary>
public sealed class FriendBragElement_Slimline : UIElement
{
    [Authored] ProfileElement? profileElement = null;
    [Authored] TamberText? scoreLabel = null;
    [Authored] EmojiElement? emojiElement = null;

    public void Setup(SocialPlayer player, BeatmapScore? score, EmojiTemplate? emote)
    {
        if (profileElement) profileElement.Setup(player);
        if (scoreLabel) scoreLabel.SetLoc(score?.absoluteScore ?? 0);
        if (emojiElement && emote != null) emojiElement.Setup(emote);
    }
}
