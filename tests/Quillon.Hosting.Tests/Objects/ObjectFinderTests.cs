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
    [InlineData("Canvas|Shop/.../Row2#1", "")]
    [InlineData("Shop/Row2/...", "Row2 Button")]
    [InlineData("Canvas/.../Canvas", "Canvas")]
    [InlineData("Hidden", "")]
    [InlineData("?Hidden", "Hidden")]
    [InlineData("Canvas/!Hidden", "Hidden")]
    [InlineData("Canvas/!Shop", "")]
    [InlineData("Old", "Old")]
    public void A_path_can_find_objects_by_name_or_wildcard_or_index(string path, string names) =>
        Assert.Equal(names, Names(ObjectFinderUtilsDynamicPath.CreatePathFromString(path)));

    /// <summary>A plain path also finds inactive objects. Characters such as # and ! have no special meaning in it.</summary>
    [Theory]
    [InlineData("canvas/Shop/Row", "Row row")]
    [InlineData("/Canvas", "")]
    [InlineData("Canvas//Shop", "")]
    [InlineData("Canvas/", "")]
    [InlineData("Nobody/Row", "")]
    [InlineData("Canvas/Hidden", "Hidden")]
    [InlineData("!Hidden", "")]
    [InlineData("Canvas/Shop/Row#1", "")]
    [InlineData("Canvas/Shop/Row|Row2", "Row row")]
    [InlineData("Shop/../Button", "")]
    [InlineData(".../Button", "Button Button Button")]
    [InlineData("Canvas/.../Canvas", "Canvas")]
    [InlineData("Shop/Row2/...", "Row2 Button")]
    [InlineData("Old", "Old")]
    public void A_plain_path_finds_the_expected_objects(string path, string names) =>
        Assert.Equal(names, Names(ObjectFinderUtilsDynamicPath.CreatePlainPath(path)));

    [Fact]
    public void Two_wildcards_in_a_row_are_reported_as_an_error()
    {
        Assert.Equal("", Names(ObjectFinderUtilsDynamicPath.CreatePlainPath("Canvas/.../.../Button")));
        Assert.Equal("Invalid path contains 2 wildcards in a row: Canvas/.../.../Button", Assert.Single(TakeErrors()).Message);
    }

    [Fact]
    public void Components_can_be_found_by_name_or_by_the_type_of_a_parent_component()
    {
        Assert.Equal("Row2", ObjectFinderUtils.GetComponent("row.+", [typeof(LayoutElement)])!.Name);
        SceneObject.FindInScenes("Shop")!.Add<Canvas>();
        Assert.Equal("Shop", ObjectFinderUtils.GetComponentWithParentOfType<LayoutElement, Canvas>()!.Name);
        Assert.Equal(7, ObjectFinderUtils.GetComponentsWithParentOfType<LayoutElement, Canvas>().Count);
    }

    static string Names(ObjectFinderUtilsDynamicPath path) =>
        string.Join(' ', ObjectFinderUtils.GetComponents<LayoutElement>(path).Select(static found => found.Name));

    [Fact]
    public void A_path_with_an_instance_id_finds_only_that_object()
    {
        var row = SceneObject.FindInScenes("Shop/row")!;
        ObjectFinderUtilsDynamicPath[] paths = [.. ((string[])["Shop/Row", ".../Row"]).Select(path =>
            ObjectFinderUtilsDynamicPath.CreatePathFromString($"{path}!@{row.InstanceId}"))];
        Assert.All(paths, path => Assert.Same(row, Assert.Single(ObjectFinderUtils.GetComponents<LayoutElement>(path)).Object));
        row.DestroyNow();
        Assert.All(paths, static path => Assert.Empty(ObjectFinderUtils.GetComponents<LayoutElement>(path)));
    }
}
