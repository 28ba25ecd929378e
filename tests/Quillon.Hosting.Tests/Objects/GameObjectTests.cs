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
    public void Children_and_parents_are_listed_in_order()
    {
        Assert.Equal(["A", "A1", "A2", "B", "B1"], root.GetChildren().Select(child => child.Name));
        var found = root.FindInChildren("B1")!;
        Assert.Equal("root/B/B1", GameObjectUtils.GetHierarchicalPath(found));
        Assert.Equal(["B", "root"], found.GetParents().Select(parent => parent.Name));
        Assert.Null(root.FindInChildren("root"));
    }

    [Fact]
    public void Destroyed_children_can_be_removed_from_their_parent_before_the_frame_ends()
    {
        GameObjectUtils.DestroyChildren((SceneObject?)null);
        GameObjectUtils.DestroyChildren(root.FindInChildren("A"), removeFromParent: true);
        GameObjectUtils.DestroyChildren(root.FindInChildren("B"));
        Assert.Equal(["A", "B", "B1"], root.GetChildren().Select(child => child.Name));
        Frames();
        Assert.Equal(["A", "B"], root.GetChildren().Select(child => child.Name));
    }

    [Fact]
    public void A_child_can_be_attached_at_the_position_of_its_parent()
    {
        root.LocalPosition = new Vector3(1, 2, 3);
        root.LocalScale = new Vector3(2, 2, 2);
        SceneObject child = new("child") { LocalPosition = new Vector3(9, 9, 9) };
        child.SetParentLocal(root);
        Assert.Equal((Vector3.Zero, Vector3.One), (child.LocalPosition, child.LocalScale));
        Assert.Same(child.AddMissingComponent<VantorCoroutineRunner>(), child.AddMissingComponent<VantorCoroutineRunner>());
    }

    [Fact]
    public void Extension_methods_set_the_position_and_layer_of_an_object_and_ignore_null()
    {
        ((SceneObject?)null).SetLocalX(1);
        var (a, b) = (root.FindInChildren("A")!, root.FindInChildren("B")!);
        (a.LocalPosition, a.LocalScale) = (new(1, 2, 3), new(2));
        b.Set(a);
        b.SetLocalX(0);
        b.SetLocalZ(0);
        Assert.Equal((new(0, 2, 0), new(2)), (b.LocalPosition, b.LocalScale));
        a.SetLayerAndChildLayers(5);
        Assert.Equal([5, 5, 5, 0, 0], root.GetChildren().Select(child => child.Layer));
        Assert.True(Vector3.Distance(new(0, 1, 7), new Vector3(1, 0, 7).RotateInZ(MathF.PI / 2)) < 1e-6f);
        root.HideIfParented();
        a.HideIfParented(b);
        Assert.Equal((true, false, b), (root.Active, a.Active, a.Parent));
    }

    [Fact]
    public void Repeated_pulses_end_at_the_original_scale()
    {
        root.Pulse();
        Frames(3);
        Assert.NotEqual(Vector3.One, root.LocalScale);
        root.Pulse();
        Frames(60);
        Assert.Equal(Vector3.One, root.LocalScale);
    }
}
