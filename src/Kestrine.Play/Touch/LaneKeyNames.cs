namespace Kestrine.Play.Touch;

/// <summary>Shows the names of the lanes' keys on the player's keyboard.</summary>
public sealed class LaneKeyNames : Component
{
    [Authored] TamberText label = null!;
    /// <summary>The key that the label shows. If it is None, the label has a text that contains several keys.</summary>
    [Authored] Key key = Key.None;

    protected override void OnEnabled()
    {
        if (key == Key.None) LaneKeys.Show(label, label.LocalisedKey);
        else label.SetText(LaneKeys.NameOf(key));
    }
}
