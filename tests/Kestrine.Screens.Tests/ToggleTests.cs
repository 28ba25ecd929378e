using Vantor;
using Vantor.UI;

namespace Kestrine.Screens.Tests;

public sealed class ToggleTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_tab_tells_each_change_however_it_comes_about()
    {
        var group = stage.Canvas.TopLayer.Object.Add<ToggleGroup>();
        List<string> heard = [];
        var (first, second) = (AddTab("first"), AddTab("second"));
        first.Toggle();
        // It is open already, and one of them has to be.
        first.Toggle();
        second.Toggle();
        first.Get<Toggle>()!.IsOn = true;
        Assert.Equal(["first opens", "first closes", "second opens", "second closes", "first opens"], heard);

        UIToggle AddTab(string name)
        {
            var tab = stage.Factory.InstantiateFromPrefab<UIToggle>(Assets.Load<Template>("controls/tab")!.Original, stage.Canvas.TopLayer.Object)!;
            tab.SetGroup(group);
            tab.AddToggleChangedEvent(change =>
            {
                Assert.NotEqual(change.LastOn, change.NowOn);
                heard.Add(name + (change.NowOn ? " opens" : " closes"));
            });
            return tab;
        }
    }
}
