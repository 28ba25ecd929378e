namespace Kestrine.Screens.Friends;

/// <summary>Replaces a label's text where the other players are people, and not simulated by the game.</summary>
public sealed class FriendsEnabledText : Component
{
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] TamberText label = null!;
    [Authored] string text = "";

    protected override void OnStarted()
    {
        if (featureFlags.FriendListEnabled) label.SetLoc(text);
    }
}
