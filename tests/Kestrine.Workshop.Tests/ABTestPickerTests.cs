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
    public void The_chosen_group_of_AB_tests_is_sent_to_the_server_only_once()
    {
        ABTest[] tests = [Create("alone", ABTestTarget.ABTestAllUsers), Create("prices", ABTestTarget.ABTestAllUsers),
            Create("welcome", ABTestTarget.ABTestNewUsers)];
        tests[0].isolated = true;
        var screen = Session<VantorFactory>().InstantiateUIScreen<SelectABTestScreen>(
            Assets.Load<Template>("workshop/select_ab_test_screen")!.Original, Session<GameCanvas>().TransitionLayer)!;
        List<string> told = [];
        var completed = 0;
        screen.Setup(tests, isNewUser: false, sent => told.AddRange(sent.Select(static one => one.abTestId)), () => completed++);
        Frames(2);
        Assert.Equal([2, 1], screen.Items.Select(static group => group.ABTestItems.Count));
        screen.Items[1].Toggle!.Toggle();
        screen.Items[0].Toggle!.Toggle();
        Assert.False(screen.Items[1].Toggle!.IsOn);
        var apply = screen.Object.Find("Apply")!.Get<UIButton>()!;
        apply.OnTapped();
        apply.OnTapped();
        Frames(2);
        Assert.Equal(["prices"], told);
        Assert.Equal(1, completed);
    }

    [Fact]
    public void Testers_can_only_choose_variants_in_the_group_that_is_switched_on()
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
