namespace Quillon.UI.Layout;

/// <summary>Gives a rectangle the position and size of another one, which has a different parent.</summary>
public sealed class MatchRectTransformElement : Component
{
    [Authored] bool matchOnCreated = false, matchOnStarted = true, matchOnEnabled = true, onChanged = false;
    [Authored] bool matchPosition = true, matchWidth = true, matchHeight = true;
    [Authored] UIRect source = null!, toMatch = null!;

    Vector3 previousPosition;

    protected override void OnCreated()
    {
        previousPosition = source.Object.Position;
        if (matchOnCreated) Match();
    }

    protected override void OnStarted()
    {
        if (matchOnStarted) Match();
    }

    protected override void OnEnabled()
    {
        if (matchOnEnabled) Match();
    }

    protected override void OnUpdate()
    {
        if (!onChanged) return;
        var isMoved = (source.Object.Position - previousPosition).LengthSquared() >= 1e-10f;
        if (isMoved || source.Width != toMatch.Width || source.Height != toMatch.Height) Match();
    }

    public void Match()
    {
        previousPosition = source.Object.Position;
        if (matchPosition) toMatch.Object.Position = previousPosition;
        if (matchWidth) toMatch.Width = source.Width;
        if (matchHeight) toMatch.Height = source.Height;
    }
}
