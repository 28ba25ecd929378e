namespace Quillon.UI.Layout;

/// <summary>Hides some objects while none of the others are active, such as a heading without rows.</summary>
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
