using Kestrine.Model.RemoteConfiguration;
using Kestrine.Workshop.Controls;
using Kestrine.Workshop.Overlay;
using Vantor;

namespace Kestrine.Workshop.Tests;

public sealed class ABTestPickerTests : ToolsTest
{
    static ABTest Create(string id, ABTestTarget target) => new()
    {
        id = id, targetType = target, variants = [new() { id = "usual" }, new() { id = "other" }],
    };

    [Fact]
    public void Isolated_tests_exclude_the_others()
    {
        ABTest alone = Create("alone", ABTestTarget.ABTestAllUsers);
        alone.isolated = true;
        Assert.Single(SelectABTestScreen.GroupABTests([alone]));
        SelectABTestScreen screen = null!;
        IReadOnlyList<ABTestUserAllocation>? sent = null;
        Session<VantorFactory>().InstantiateUIScreen<SelectABTestScreen>(
            new VantorAsset { id = "workshop/select_ab_test_screen" }, Session<GameCanvas>().TransitionLayer, made => screen = made!);
        Until(() => screen != null);
        screen.Setup([alone, Create("prices", ABTestTarget.ABTestAllUsers), Create("welcome", ABTestTarget.ABTestNewUsers)], false,
            allocations => sent = allocations);
        screen.Enter();
        Frames(5);
        screen.Items[1].Toggle!.Toggle();
        screen.Items[0].Toggle!.Toggle();
        Assert.False(screen.Items[1].Toggle!.IsOn);
        Press(screen.Object, "Apply");
        Assert.Equal("prices", Assert.Single(sent!).abTestId);
        screen.Object.DestroyNow();
    }

    [Fact]
    public void Testers_choose_variants_in_the_group_that_is_on()
    {
        var group = Session<VantorFactory>().InstantiateFromPrefab<ABTestItemGroup>(
            Assets.Load<Template>("workshop/ab_test_group")!.Original, Session<GameCanvas>().DebugLayer.Object)!;
        group.Setup([Create("gone", ABTestTarget.ABTestAllUsers)], isNewUser: false);
        group.Setup(
            [Create("prices", ABTestTarget.ABTestAllUsers), Create("welcome", ABTestTarget.ABTestNewUsers)], isNewUser: false);
        Frames(2);
        Assert.Equal([true, false], group.ABTestItems.Select(static item => item.CanChangeABTest));
        Assert.Equal(2, group.Object.GetAllInChildren<ABTestItem>().Count());

        bool[] Open() => [.. group.ABTestItems.Select(static item => item.Object.GetInChildren<ToolDropDown>()!.Interactable)];
        Assert.Equal([false, false], Open());
        group.Toggle!.Toggle();
        Assert.Equal([true, false], Open());

        var prices = group.ABTestItems[0];
        Assert.Equal(("prices", "usual"), (prices.ToAllocation().abTestId, prices.ToAllocation().variantId));
        prices.Object.GetInChildren<ToolDropDown>()!.Choose(1);
        Assert.Equal("other", prices.ToAllocation().variantId);
    }
}
