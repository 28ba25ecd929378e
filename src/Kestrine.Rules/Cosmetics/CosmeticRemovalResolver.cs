namespace Kestrine.Rules.Cosmetics;

/// <summary>Takes back, when a session starts, what has left the game, and notes it for the player.</summary>
public sealed class CosmeticRemovalResolver
{
    public void ResolveCosmeticsRemoved() { } // empty yet
}
