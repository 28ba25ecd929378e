namespace Quillon.UI.Scenery;

/// <summary>
/// A second light for all lit materials. It shines in its object's forward direction. The object's position doesn't matter.
/// </summary>
public sealed class RimLight : Component
{
    const string Keyword = "RIM_LIGHT";
    static readonly int directionId = Shader.Property("_RimDirection"), colorId = Shader.Property("_RimColor");

    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public float Intensity { get; set; } = 1;

    protected override void OnEnabled() => Shader.SetKeyword(Keyword, true);
    protected override void OnDisabled() => Shader.SetKeyword(Keyword, false);

    protected override void OnLateUpdate()
    {
        Shader.SetGlobal(directionId, new Vector4(-Object.Forward, 0));
        Shader.SetGlobal(colorId, (Vector4)Color * Intensity);
    }
}
