using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>All running tests. Isolated ones exclude the others, so the tester chooses one group, and variants in it.</summary>
public sealed class SelectABTestScreen : UIScreen
{
    [Authored] SceneObject loadingRoot = null!;
    /// <summary>Inside the screen, and inactive.</summary>
    [Authored] ABTestItemGroup abTestItemGroupPrefab = null!;
    [Authored] UIButtonText cancelButton = null!;
    [Authored] UIButtonText applyButton = null!;
    [Authored] ToggleGroup itemToggleGroup = null!;

    readonly List<ABTestItemGroup> items = [];
    Action<IReadOnlyList<ABTestUserAllocation>>? onComplete;

    public IReadOnlyList<ABTestItemGroup> Items => items;

    /// <param name="whenDone">Called once, with what is to be sent; nothing when all stays as it is.</param>
    public void Setup(ABTest[] abTests, bool isNewUser, Action<IReadOnlyList<ABTestUserAllocation>> whenDone)
    {
        onComplete = whenDone;
        cancelButton.SetText("Leave it");
        applyButton.SetText("Choose");
        cancelButton.AddListener(() => Complete([]));
        applyButton.AddListener(Apply);
        foreach (var tests in GroupABTests(abTests))
        {
            var group = vantorFactory.InstantiateFromPrefab<ABTestItemGroup>(
                abTestItemGroupPrefab.Object, abTestItemGroupPrefab.Object.Parent)!;
            group.Object.Active = true;
            group.Setup(tests, isNewUser);
            group.Toggle!.SetGroup(itemToggleGroup);
            items.Add(group);
        }
        applyButton.Interactable = items.Count > 0;
        loadingRoot.Active = false;
    }

    public static List<List<ABTest>> GroupABTests(ABTest[] abTests)
    {
        List<List<ABTest>> groups = [[.. abTests.Where(static test => !test.isolated)]];
        groups.AddRange(abTests.Where(static test => test.isolated).Select(static test => new List<ABTest> { test }));
        if (groups[0].Count == 0) groups.RemoveAt(0);
        return groups;
    }

    void Apply() => Complete([.. items.Where(static group => group.Toggle!.IsOn).Take(1).SelectMany(static group => group.ABTestItems)
        .Where(static item => item.CanChangeABTest).Select(static item => item.ToAllocation())]);

    void Complete(IReadOnlyList<ABTestUserAllocation> allocations)
    {
        // Another press, while this is being sent.
        if (onComplete is not { } complete) return;
        onComplete = null;
        loadingRoot.Active = true;
        complete(allocations);
    }
}
