using Quillon.UI.Controls;

namespace Kestrine.Screens.Tests;

public sealed class ToggleTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_tab_reports_whenever_it_opens_or_closes()
    {
        var group = stage.Canvas.TopLayer.Object.Add<ToggleGroup>();
        List<string> heard = [];
        var (first, second) = (AddTab("first"), AddTab("second"));
        first.Toggle();
        // This has no effect: the first tab is already open, and one tab must always be open.
        first.Toggle();
        second.Toggle();
        first.Get<Toggle>()!.IsOn = true;
        Assert.Equal(["first opens", "first closes", "second opens", "second closes", "first opens"], heard);

        UIToggle AddTab(string name)
        {
            var tab = stage.Factory.InstantiateFromPrefab<UIToggle>(
                Assets.Load<Template>("controls/tab")!.Original, stage.Canvas.TopLayer.Object)!;
            tab.SetGroup(group);
            tab.AddToggleChangedEvent(change =>
            {
                Assert.NotEqual(change.LastOn, change.NowOn);
                heard.Add(name + (change.NowOn ? " opens" : " closes"));
            });
            return tab;
        }
    }

    /// <summary>Enter may also reach a locked toggle, since it presses the control that was tapped last.</summary>
    [Theory]
    [InlineData("controls/toggle"), InlineData("controls/tab"), InlineData("screens/customisations/item")]
    public void A_locked_toggle_ignores_taps_and_keys(string template)
    {
        var toggle = Assets.Load<Template>(template)!.Original.Instantiate(stage.Canvas.TopLayer.Object).Get<UIToggle>()!;
        toggle.Locked = true;
        toggle.OnTapped();
        foreach (var submit in toggle.Object.GetAll<ISubmit>()) submit.OnSubmit();
        Assert.False(toggle.IsOn);
    }

    [Fact]
    public void A_toggle_that_is_on_in_the_template_counts_towards_the_maximum_of_its_group()
    {
        var group = Template.Parse("test/chosen", """
            <Template id="test/chosen"><MultiToggleGroup toggles="#A #B"/>
              <Object name="A"><Toggle/></Object><Object name="B"><Toggle isOn="true"/></Object>
            </Template>
            """).Instantiate(stage.Canvas.TopLayer.Object).Get<MultiToggleGroup>()!;
        group.Object.Find("A")!.Get<Toggle>()!.IsOn = true;
        Assert.Equal("B", Assert.Single(group.GetSelected()).Name);
    }

    [Fact]
    public void The_other_toggles_of_a_group_are_disabled_while_the_maximum_number_is_on()
    {
        var parent = stage.Canvas.TopLayer.Object;
        var group = Template.Parse("test/group", """<Template id="test/group"><MultiToggleGroup maxActive="2"/></Template>""")
            .Instantiate(parent).Get<MultiToggleGroup>()!;
        Toggle[] toggles = [.. Enumerable.Range(0, 3)
            .Select(_ => Template.Parse("test/toggle", """<Template id="test/toggle"><Toggle isOn="true"/></Template>""")
                .Instantiate(parent).Get<Toggle>()!)];
        foreach (var toggle in toggles) group.AddToggle(toggle);
        var changes = 0;
        group.OnToggleChange += _ => changes++;
        (toggles[0].IsOn, toggles[1].IsOn) = (true, true);
        Assert.False(toggles[2].Interactable);
        toggles[2].IsOn = true;
        Assert.Equal([toggles[0], toggles[1]], group.GetSelected());
        toggles[0].IsOn = false;
        Assert.True(toggles[2].Interactable);
        Assert.Equal(4, changes);
    }
}
