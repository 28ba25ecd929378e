using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>
/// Lists the running A/B tests, in groups of tests that a player can be in at the same time. Only one group can be chosen.
/// </summary>
public sealed class SelectABTestScreen : UIScreen
{
    [Authored] SceneObject loadingRoot = null!;
    [Authored] SceneObject groups = null!;
    [Authored] UIButton cancelButton = null!;
    [Authored] UIButton applyButton = null!;

    readonly List<ABTestItemGroup> items = [];
    Action<ABTestUserAllocation[]> allocate = null!;
    Action? onComplete;

    /// <summary>Whether the tester has chosen variants. The server then needs a moment to apply them.</summary>
    public bool HasAllocated { get; private set; }
    public IReadOnlyList<ABTestItemGroup> Items => items;

    /// <summary>Returns one group with all ordinary tests, and one for each isolated test.</summary>
    public static List<List<ABTest>> GroupABTests(IEnumerable<ABTest> tests)
    {
        List<ABTest> together = [];
        List<List<ABTest>> grouped = [together];
        foreach (var test in tests)
        {
            if (test.isolated) grouped.Add([test]);
            else together.Add(test);
        }
        if (together.Count == 0) grouped.RemoveAt(0);
        return grouped;
    }

    /// <param name="onComplete">Called only once, even if several buttons are pressed.</param>
    public void Setup(IEnumerable<ABTest> abTests, bool isNewUser, Action<ABTestUserAllocation[]> allocate, Action onComplete)
    {
        this.allocate = allocate;
        this.onComplete = onComplete;

        var prefab = Assets.Load<Template>("workshop/ab_test_group")!.Original;
        foreach (var group in GroupABTests(abTests))
        {
            var item = vantorFactory!.InstantiateFromPrefab<ABTestItemGroup>(prefab, groups)!;
            item.Setup(group, isNewUser);
            item.Toggle!.AddToggleChangedEvent(change =>
            {
                if (change.NowOn) TurnOffOthers(item);
            });
            items.Add(item);
        }

        cancelButton.AddListener(Complete);
        applyButton.AddListener(ApplyTests);
        applyButton.Interactable = items.Count > 0;
    }

    void TurnOffOthers(ABTestItemGroup chosen)
    {
        foreach (var item in items)
            if (item != chosen) item.Toggle!.IsOn = false;
    }

    void ApplyTests()
    {
        if (onComplete == null) return;
        var chosen = items.Find(static item => item.Toggle!.IsOn);
        ABTestUserAllocation[] allocations = chosen is { } group && group
            ? [.. group.ABTestItems.Where(static item => item.CanChangeABTest).Select(static item => item.ToAllocation())] : [];
        if (allocations.Length > 0)
        {
            HasAllocated = true;
            allocate(allocations);
        }
        Complete();
    }

    void Complete()
    {
        loadingRoot.Active = true;
        var complete = onComplete;
        onComplete = null;
        complete?.Invoke();
    }
}
