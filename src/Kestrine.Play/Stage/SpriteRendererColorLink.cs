namespace Kestrine.Play.Stage;

/// <summary>Copies the source sprite's colour to the target sprites. They are hidden while this colour is transparent.</summary>
public sealed class SpriteRendererColorLink : Component
{
    [Authored] SpriteRenderer src = null!;
    [Authored] SpriteRenderer[] targets = [];

    Color? lastColor;

    protected override void OnLateUpdate()
    {
        if (src.Color == lastColor) return;
        lastColor = src.Color;
        foreach (var target in targets)
        {
            target.Enabled = src.Color.A > 0;
            if (target.Enabled) target.Color = src.Color;
        }
    }
}
