using System.Numerics;

namespace Quillon.Hosting.Tests.Objects;

public sealed class GameObjectTests : EngineTest
{
    readonly SceneObject root = new("root");

    public GameObjectTests()
    {
        SceneObject a = new("A", root), b = new("B", root);
        _ = new SceneObject("A1", a);
        _ = new SceneObject("A2", a, active: false);
        _ = new SceneObject("B1", b);
    }

    [Fact]
    public void Walks_the_tree()
    {
        Assert.Equal(["A", "A1", "A2", "B", "B1"], root.GetChildren().Select(child => child.Name));
        var found = root.FindInChildren("B1")!;
        Assert.Equal("root/B/B1", GameObjectUtils.GetHierarchicalPath(found));
        Assert.Equal(["B", "root"], found.GetParents().Select(parent => parent.Name));
        Assert.Null(root.FindInChildren("root"));
    }

    [Fact]
    public void Children_leave_at_once_or_at_the_end_of_the_frame()
    {
        GameObjectUtils.DestroyChildren((SceneObject?)null);
        GameObjectUtils.DestroyChildren(root.FindInChildren("A"), removeFromParent: true);
        GameObjectUtils.DestroyChildren(root.FindInChildren("B"));
        Assert.Equal(["A", "B", "B1"], root.GetChildren().Select(child => child.Name));
        Frames();
        Assert.Equal(["A", "B"], root.GetChildren().Select(child => child.Name));
    }

    [Fact]
    public void A_child_takes_its_parents_place()
    {
        root.LocalPosition = new Vector3(1, 2, 3);
        root.LocalScale = new Vector3(2, 2, 2);
        SceneObject child = new("child") { LocalPosition = new Vector3(9, 9, 9) };
        child.SetParentLocal(root);
        Assert.Equal((Vector3.Zero, Vector3.One), (child.LocalPosition, child.LocalScale));
        Assert.Same(child.AddMissingComponent<VantorCoroutineRunner>(), child.AddMissingComponent<VantorCoroutineRunner>());
    }
}
