using Vantor.UI;

namespace Quillon.Hosting.Tests.Objects;

public sealed class ObjectFinderTests : EngineTest
{
    public ObjectFinderTests()
    {
        var canvas = Add("Canvas", null);
        var shop = Add("Shop", canvas);
        foreach (var name in (string[])["Row", "row", "Row2"]) Add("Button", Add(name, shop));
        Add("Hidden", canvas).Active = false;
        Add("Old", null).Persistent = true;
    }

    static SceneObject Add(string name, SceneObject? parent)
    {
        SceneObject added = new(name, parent);
        added.Add<LayoutElement>();
        return added;
    }

    [Theory]
    [InlineData("canvas/Shop/Row", "Row row")]
    [InlineData("/Canvas//Shop/Row.*/", "Row row Row2")]
    [InlineData("Canvas/Shop/Row#1", "row")]
    [InlineData("Canvas/Shop/Row#9", "")]
    [InlineData("Canvas/Button", "")]
    [InlineData("Canvas/.../Button", "Button Button Button")]
    [InlineData("Canvas/.../Row#1", "row")]
    [InlineData("Canvas/.../Row#9", "")]
    [InlineData("Shop/Row2/...", "Row2 Button")]
    [InlineData("Canvas/.../Canvas", "Canvas")]
    [InlineData("Hidden", "")]
    [InlineData("?Hidden", "Hidden")]
    [InlineData("Canvas/!Hidden", "Hidden")]
    [InlineData("Canvas/!Shop", "")]
    [InlineData("Old", "Old")]
    public void A_path_finds(string path, string names) => Assert.Equal(names, string.Join(' ',
        ObjectFinderUtils.GetComponents<LayoutElement>(ObjectFinderUtilsDynamicPath.CreatePathFromString(path)).Select(found => found.Name)));

    [Fact]
    public void An_identity_finds_only_its_object()
    {
        var row = SceneObject.FindInScenes("Shop/row")!;
        ObjectFinderUtilsDynamicPath[] paths = [.. ((string[])["Shop/Row", ".../Row"]).Select(path =>
            ObjectFinderUtilsDynamicPath.CreatePathFromString($"{path}!@{row.InstanceId}"))];
        Assert.All(paths, path => Assert.Same(row, Assert.Single(ObjectFinderUtils.GetComponents<LayoutElement>(path)).Object));
        row.DestroyNow();
        Assert.All(paths, static path => Assert.Empty(ObjectFinderUtils.GetComponents<LayoutElement>(path)));
    }
}
