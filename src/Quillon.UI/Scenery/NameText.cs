using Vantor.Text;

namespace Quillon.UI.Scenery;

/// <summary>The player's name, somewhere in a scene.</summary>
public sealed class NameText : Component
{
    const string NameKey = "CachedPlayerUsername";

    protected override void OnStarted()
    {
        if (Object.Get<WorldText>() is { } text) text.Text = Prefs.GetString(NameKey);
    }
}
