/*
 * Checks the life of scene objects and components: the order of their callbacks, destruction,
 * copying, searching and placement. Recorder writes a line to the static list Heard in each
 * callback, and Expect compares the list with the expected lines and empties it, so every call
 * covers only what happened since the last one. Activating, disabling and adding act at once,
 * while starting, updating and the effects of Destroy need a frame.
 */
using System.Numerics;

namespace Vantor.Tests.Core;

public sealed class LifecycleTests : EngineTest
{
    static readonly List<string> Heard = [];

    /// <summary>
    /// The list is static and outlives a test, so lines left by the previous one must go.
    /// </summary>
    public LifecycleTests() => Heard.Clear();

    interface INamed { string Label { get; } }

    class Recorder : Component, INamed
    {
        /// <summary>
        /// Label and Friend are marked as authored and State isn't, which decides what a copy takes
        /// over.
        /// </summary>
        [Authored] public string Label { get; set; } = "a";
        [Authored] public Component? Friend;
        public Action? Updating;
        public int State;

        protected override void OnCreated() => Heard.Add(Label + " created");
        protected override void OnEnabled() => Heard.Add(Label + " enabled");
        protected override void OnStarted() => Heard.Add(Label + " started");
        protected override void OnUpdate()
        {
            Heard.Add(Label + " update");
            // The line is added before the action runs, so the effects of the action are listed
            // after this update.
            Updating?.Invoke();
        }
        protected override void OnLateUpdate() => Heard.Add(Label + " late");
        protected override void OnDisabled() => Heard.Add(Label + " disabled");
        protected override void OnDestroyed() => Heard.Add(Label + " destroyed");
    }

    static void Expect(params string[] expected)
    {
        Assert.Equal(expected, Heard);
        Heard.Clear();
    }

    [Fact]
    public void A_component_gets_its_lifecycle_callbacks_in_order()
    {
        // The object starts inactive, so adding the component and running a frame cause no
        // callback until it is activated.
        var o = new SceneObject("o", active: false);
        var c = o.Add<Recorder>(r => r.Label = "x");
        Frames();
        Expect();
        o.Active = true;
        Expect("x created", "x enabled");
        Frames();
        Expect("x started", "x update", "x late");
        o.Active = false;
        o.Active = true;
        Frames();
        // Creation and start happen once only. Switching the object off and on repeats just the
        // disabled and enabled callbacks.
        Expect("x disabled", "x enabled", "x update", "x late");
        o.Destroy();
        // Destroy takes effect at the end of the next frame. Until then both still compare as
        // existing and get one more update.
        Assert.True(o != null && c != null);
        Frames();
        Expect("x update", "x late", "x disabled", "x destroyed");
        // The variables still hold their references. The comparison with null is overloaded and
        // reports a destroyed object as null.
        Assert.True(o == null && c == null);
        Assert.False(((object?)c).Exists());
    }

    [Fact]
    public void All_components_of_a_tree_are_created_before_any_is_enabled()
    {
        var root = new SceneObject("root", active: false);
        root.Add<Recorder>();
        new SceneObject("child", root).Add<Recorder>(r => r.Label = "b");
        new SceneObject("hidden", root, active: false).Add<Recorder>(r => r.Label = "c");
        root.Active = true;
        // The component "c" is missing because its own object is inactive, even though its parent
        // has been activated.
        Expect("a created", "b created", "a enabled", "b enabled");
    }

    [Fact]
    public void An_object_that_was_never_active_raises_Destroyed_but_does_not_notify_its_components()
    {
        var o = new SceneObject("o", active: false);
        o.Add<Recorder>();
        var told = 0;
        o.Destroyed += _ => told++;
        o.Destroy();
        // A second call before the frame must not raise the event again.
        o.Destroy();
        Frames();
        Expect();
        Assert.Equal(1, told);
    }

    [Fact]
    public void Components_are_updated_in_the_order_in_which_they_were_created()
    {
        var o = new SceneObject();
        var a = o.Add<Recorder>();
        var b = o.Add<Recorder>(r => r.Label = "b");
        var c = o.Add<Recorder>(r => r.Label = "c");
        Frames();
        a.Enabled = false;
        a.Enabled = true; // the component keeps its place in the order
        Heard.Clear();
        a.Updating = () =>
        {
            b.Enabled = false;
            a.Updating = null;
            o.Add<Recorder>(r => r.Label = "new");
        };
        Frames();
        // A component disabled during the update is skipped in the same frame. One that is added
        // is created and enabled at once, then started just before its first update, after the
        // existing ones.
        Expect("a update", "b disabled", "new created", "new enabled", "c update", "new started", "a late", "c late", "new late");
        b.Enabled = true;
        Frames();
        // Component b was off for a while but returns to its place between a and c.
        Expect("b enabled", "a update", "b update", "c update", "new update", "a late", "b late", "c late", "new late");
        Assert.NotNull(c);
    }

    [Fact]
    public void An_exception_in_one_callback_does_not_stop_other_callbacks()
    {
        var o = new SceneObject();
        o.Add<Recorder>().Updating = () => throw new InvalidOperationException("no");
        o.Add<Recorder>(r => r.Label = "b");
        Frames();
        Assert.Contains("b update", Heard);
        // The message is also taken from the log here, otherwise Dispose would fail the test.
        Assert.Contains("no", Assert.Single(TakeErrors()).Message);
    }

    [Fact]
    public void The_parts_of_a_copy_refer_to_each_other_and_not_to_the_original()
    {
        var outside = new SceneObject("outside").Add<Recorder>();
        var root = new SceneObject("root");
        var first = root.Add<Recorder>(r => r.Label = "first");
        var second = new SceneObject("child", root) { LocalPosition = new(1, 2, 3) }.Add<Recorder>(r => r.Label = "second");
        (first.Friend, second.Friend, first.State) = (second, outside, 7);
        Heard.Clear();

        SceneObject? prepared = null;
        // The prepare action gets the copy before any of its components is created or enabled, so
        // Heard must still be empty.
        var copy = root.Instantiate(prepare: o =>
        {
            prepared = o;
            Assert.Empty(Heard);
        });

        Assert.Same(prepared, copy);
        var (one, two) = (copy.Get<Recorder>()!, copy.Children[0].Get<Recorder>()!);
        Assert.Same(two, one.Friend);
        // The outside component isn't part of the copied tree, so the reference to it stays as it
        // is.
        Assert.Same(outside, two.Friend);
        // The value 7 isn't copied because State isn't authored, so the copy has the default.
        Assert.Equal(0, one.State);
        Assert.Equal(new(1, 2, 3), two.Object.LocalPosition);
        Expect("first created", "second created", "first enabled", "second enabled");
    }

    [Fact]
    public void Inactive_components_are_found_only_on_request()
    {
        var root = new SceneObject("root");
        var hidden = new SceneObject("hidden", root, active: false);
        var found = hidden.Add<Recorder>();
        Assert.Null(root.GetInChildren<INamed>());
        Assert.Same(found, root.GetInChildren<INamed>(includeInactive: true));
        Assert.Same(found, Assert.Single(SceneObject.FindAll<INamed>(includeInactive: true)));
        Assert.Same(hidden, root.Find("hidden"));
        // The search by path skips inactive objects, unlike Find on the root, which has just
        // returned this one.
        Assert.Null(SceneObject.FindInScenes("/root/hidden"));
        hidden.Active = true;
        Assert.Same(hidden, SceneObject.FindInScenes("/root/hidden"));
        Assert.Same(hidden, SceneObject.FindInScenes("hidden"));
    }

    [Fact]
    public void An_object_keeps_its_position_in_the_world_when_its_parent_changes()
    {
        var parent = new SceneObject("parent") { LocalPosition = new(5, 0, 0), LocalAngles = new(0, 90, 0), LocalScale = new(2) };
        var o = new SceneObject("o") { LocalPosition = new(1, 2, 3) };
        o.Parent = parent;
        Near(new(1, 2, 3), o.Position);
        // The parent is scaled by 2, so the child needs a local scale of 0.5 to keep its size in
        // the world.
        Near(new(0.5f), o.LocalScale);
        o.PlacementChanged = false;
        // Moving the parent by 1 along x must mark the child as changed too and shift its world
        // position from 1 to 2.
        parent.LocalPosition += new Vector3(1, 0, 0);
        Assert.True(o.PlacementChanged);
        Near(new(2, 2, 3), o.Position);
        Near(new(1, 0, 0), parent.Forward); // left-handed: a quarter turn about y brings +z to +x
        // The parent would become a child of its own child, and such a cycle is refused.
        Assert.Throws<InvalidOperationException>(() => parent.Parent = o);
    }

    [Theory]
    [InlineData(10, 20, 30)]
    [InlineData(300, 200, 100)]
    [InlineData(90, 45, 0)]
    [InlineData(270, 45, 0)]
    public void Angles_are_returned_as_they_were_set(float x, float y, float z)
    {
        var o = new SceneObject { LocalAngles = new(x, y, z) };
        // The angles go through a rotation and back. At an x of 90 or 270 the y and z axes
        // coincide, so many angles describe the same rotation, hence these rows and the wider
        // tolerance.
        Near(new(x, y, z), o.LocalAngles, 0.05f);
    }

    [Fact]
    public void A_look_rotation_makes_the_object_face_the_given_direction()
    {
        var forward = Vector3.Normalize(new(1, 2, -3));
        var o = new SceneObject { LocalRotation = Angles.Look(forward, Vector3.UnitY) };
        Near(forward, o.Forward);
        // An upright object has no roll: its right axis is level and its up axis points upwards.
        Assert.True(o.Up.Y > 0 && Math.Abs(o.Right.Y) < 1e-5f);
        // Here the direction is parallel to the up vector, which therefore can't define a right
        // axis. The object must face the direction all the same.
        o.LocalRotation = Angles.Look(Vector3.UnitY, Vector3.UnitY);
        Near(Vector3.UnitY, o.Forward);
    }

    /// <summary>
    /// A NaN in the actual vector fails as well, because a comparison with NaN is false.
    /// </summary>
    static void Near(Vector3 expected, Vector3 actual, float tolerance = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"expected {expected}, got {actual}");
}
