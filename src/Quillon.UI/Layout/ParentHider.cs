namespace Quillon.UI.Layout;

/// <summary>Hides some objects, such as a heading, while none of the monitored objects, such as its rows, are active.</summary>
public sealed class ParentHider : Component
{
    [Authored] SceneObject[] ToMonitor = [];
    [Authored] SceneObject[] ToToggle = [];

    bool isShown = true;

    protected override void OnUpdate()
    {
        var isAnyThere = Array.Exists(ToMonitor, static monitored => monitored && monitored.Active);
        if (isAnyThere == isShown) return;
        isShown = isAnyThere;
        foreach (var shown in ToToggle) shown.Active = isAnyThere;
    }
}
