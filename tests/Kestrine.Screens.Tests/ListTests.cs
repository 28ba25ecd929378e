using Quillon.UI.Lists;

namespace Kestrine.Screens.Tests;

public sealed class NumberRow : BaseListItem<int>
{
    public override void Refresh() => GetInChildren<TamberText>(true)!.SetLoc(Config);
}

public sealed class NumberList : TamberListFiller<NumberRow, int>;

public sealed class ListTests : IDisposable
{
    readonly Stage stage = new(container => container.Bind<KestrinePooling>());

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_list_only_has_as_many_rows_as_are_visible()
    {
        TemplateValues.RegisterAssembly(typeof(NumberRow).Assembly);
        var template = Template.Parse("test/numbers", """
            <Template id="test/numbers" at="center" size="900 1000">
              <Image/>
              <FlowListScroll content="#Rows" horizontal="false"/>
              <NumberList prefab="#Row" flowListScroll="#."/>
              <Object name="Rows" at="top" height="0" pivot="0.5 1"/>
              <Object name="Row" at="top" height="100"><NumberRow/><TamberText/></Object>
            </Template>
            """);
        var list = stage.Factory.InstantiateFromPrefab<NumberList>(template.Original, stage.Canvas.TopLayer.Object)!;
        list.Setup([.. Enumerable.Range(1, 10_000)]);
        list.SetDirty();
        stage.Frames(3);
        Assert.InRange(list.ActiveElements.Count, 10, 14);
        Assert.Equal("1", list.ActiveElements[0].GetInChildren<TamberText>()!.Text);

        list.GetFlowList().NormalizedPosition = new(0, 0);
        stage.Frames(3);
        Assert.InRange(list.ActiveElements.Count, 10, 14);
        Assert.Contains("10,000", list.ActiveElements.Select(row => row.GetInChildren<TamberText>()!.Text));

        list.ClearAndForceRefresh();
        stage.Frames(2);
        Assert.Empty(list.ActiveElements);
    }

    [Fact]
    public void The_shared_object_pool_still_works_after_a_list_was_destroyed()
    {
        TemplateValues.RegisterAssembly(typeof(NumberRow).Assembly);
        var list = Template.Parse("test/numbers", """
            <Template id="test/numbers" at="fill">
              <FlowListScroll content="#Rows"/><NumberList flowListScroll="#."/><Object name="Rows" at="top"/>
            </Template>
            """).Instantiate(stage.Canvas.TopLayer.Object);
        stage.Factory.Inject(list);
        list.Destroy();
        stage.Frames(2);
        Assert.True(stage.Get<KestrinePooling>().IsAcceptingReturnedObjects);
    }
}
