using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>
/// A group of A/B tests that a player can be in at the same time. Its variants can be changed only while its toggle is on.
/// </summary>
public sealed class ABTestItemGroup : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    /// <summary>An inactive child of the group, which is copied for each test.</summary>
    [Authored] ABTestItem? abTestItemPrefab = null;
    [Authored] UIToggle? toggle = null;
    [Authored] SceneObject[] enabledObjects = [];
    [Authored] SceneObject[] disabledObjects = [];

    readonly List<ABTestItem> abTestItems = [];

    public IReadOnlyList<ABTestItem> ABTestItems => abTestItems;
    public UIToggle? Toggle => toggle;

    protected override void OnCreated()
    {
        if (!toggle) return;
        toggle.IsOn = false;
        toggle.AddToggleChangedEvent(change => SetEnabled(change.NowOn));
    }

    public void Setup(IReadOnlyList<ABTest>? abTests, bool isNewUser)
    {
        foreach (var item in abTestItems) item.Object.Destroy();
        abTestItems.Clear();
        if (abTestItemPrefab)
        {
            abTestItemPrefab.Object.Active = true;
            foreach (var test in abTests ?? [])
            {
                var item = vantorFactory.InstantiateFromPrefab<ABTestItem>(abTestItemPrefab.Object, abTestItemPrefab.Object.Parent)!;
                item.Setup(test, isNewUser);
                abTestItems.Add(item);
            }
            abTestItemPrefab.Object.Active = false;
        }
        if (toggle) SetEnabled(toggle.IsOn);
    }

    public void SetEnabled(bool enabled)
    {
        foreach (var item in abTestItems) item.SetEnabled(enabled);
        foreach (var shown in enabledObjects) shown.Active = enabled;
        foreach (var shown in disabledObjects) shown.Active = !enabled;
    }
}
