namespace Kestrine.Play.Touch;

/// <summary>Makes a label show the lanes' keys by their names on the player's keyboard.</summary>
public sealed class LaneKeyNames : Component
{
    [Authored] TamberText label = null!;
    /// <summary>The only key that the label shows. If there is none, the label's own text names the keys.</summary>
    [Authored] Key key = Key.None;

    protected override void OnEnabled()
    {
        if (key == Key.None) LaneKeys.Show(label, label.LocalisedKey);
        else label.SetText(LaneKeys.NameOf(key));
    }
}
