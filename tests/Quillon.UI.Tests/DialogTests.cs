/*
 * Tests the root of the user interface: its queue of dialogs, its layers, the transitions that
 * cover the screen, markers that follow scene objects, and margins from a screen configuration.
 * The constructor builds the root and records the events of the dialog queue in heard, and Open
 * creates a dialog and hands it to that queue. Closing and destroying take effect over the next
 * frames, which is why most tests let some pass before they check.
 */
using System.Numerics;
using Quillon.UI.Transitions;
using Vantor;
using Vantor.UI;

namespace Quillon.UI.Tests;

public sealed class DialogTests : EngineTest
{
    readonly QLRootUI root;
    readonly List<string> heard = [];

    public DialogTests()
    {
        var o = new SceneObject("Root");
        o.Add<Canvas>();
        o.Add<EventDispatcher>();
        root = o.Add<QLRootUI>();
        root.Dialogs.FirstDialogOpened += () => heard.Add("first");
        root.Dialogs.DialogOpened += d => heard.Add($"+{d.Name}");
        root.Dialogs.DialogClosed += () => heard.Add("closed");
        root.Dialogs.LastDialogClosed += () => heard.Add("last");
    }

    QLBaseDialog Open(string name, QLBaseDialog.QueueBehaviours behaviour = QLBaseDialog.QueueBehaviours.QueueHideCurrent)
    {
        // The behaviour is set before the dialog is added to the queue, because it decides there
        // what happens to the current dialog.
        var dialog = new SceneObject(name).Add<QLBaseDialog>(d => d.QueueBehaviour = behaviour);
        root.Dialogs.AddDialog(dialog.Object);
        return dialog;
    }

    [Fact]
    public void A_dialog_hides_the_previous_one_until_it_closes()
    {
        var (a, b) = (Open("a"), Open("b"));
        Assert.False(a.Object.Active);
        b.Close();
        // Closing twice must count once, so "closed" is heard only twice for the two dialogs.
        b.Close();
        Frames();
        Assert.True(a.Object.Active && b.IsDestroyed);
        a.Close();
        Frames();
        // "first" and "last" frame the whole queue. They are not repeated when a comes back after
        // b.
        Assert.Equal("first +a +b closed closed last", string.Join(' ', heard));
    }

    [Fact]
    public void A_dialog_closed_while_it_was_hidden_is_not_shown_again()
    {
        var (a, b) = (Open("a"), Open("b", QLBaseDialog.QueueBehaviours.QueueShowCurrent));
        var c = Open("c", QLBaseDialog.QueueBehaviours.QueueShowCurrent);
        Assert.True(a.Object.Active && b.Object.Active);
        // This dialog is closed while c lies on top of it. When c closes as well, the queue has to
        // pass over b and return to a.
        b.Close();
        c.Close();
        Frames();
        Assert.Same(a, root.Dialogs.CurrentDialog);
        Open("d", QLBaseDialog.QueueBehaviours.ForceCloseCurrent);
        // No frame has passed, so the current dialog is closed as soon as the new one is added.
        Assert.True(a.IsClosed);
        root.Dialogs.CloseAllDialogs();
        Frames();
        Assert.False(root.Dialogs.HasDialog);
    }

    [Fact]
    public void Only_persistent_objects_stay_in_their_UI_layer_when_the_scene_is_unloaded()
    {
        // The root listens for unloaded scenes only after it has started.
        Frames();
        // The order of the children is also the order in which the layers are drawn, with
        // transitions on top.
        Assert.Equal(["Bottom", "Huds", "Dialogs", "Transition"], root.Object.Children.Select(c => c.Name));
        var kept = new SceneObject("Kept", root.HudLayer.Object).Add<QLUISceneLoadPersisted>();
        var gone = new SceneObject("Gone", root.HudLayer.Object);
        Scenes.Unload(Scenes.Active);
        Frames(3);
        Assert.True(gone.IsDestroyed && !kept.IsDestroyed);
    }

    [Fact]
    public void The_screen_stays_covered_and_locked_until_the_last_transition_is_released()
    {
        var faded = 0;
        var (first, second) = (root.Transitions.Show().SetOnFadedIn(() => faded++), root.Transitions.Show().SetOnFadedIn(() => faded++));
        // Both requests share one cover, so releasing the first must not uncover the screen.
        Assert.Same(first.Parent, second.Parent);
        Assert.True(root.InteractionLocked && !root.EventSystem!.Enabled);
        // Fading must not depend on game time, as a transition may be shown while the game is
        // stopped.
        Time.Scale = 0;
        Frames(40);
        Assert.Equal((2, true), (faded, first.FadedIn));
        first.Release();
        Frames(20);
        // The second request still holds the cover, 20 frames after the first was released.
        Assert.True(second.FadedIn);
        second.Release();
        Frames(60);
        Assert.True(second.FadedOut && !root.InteractionLocked && root.EventSystem.Enabled);
        Assert.Empty(root.TransitionLayer.Object.Children);
    }

    [Fact]
    public void A_transition_released_in_its_own_callback_does_not_skip_other_callbacks()
    {
        List<int> covered = [];
        var first = root.Transitions.Show();
        first.SetOnFadedIn(() =>
        {
            covered.Add(1);
            // Changes the set of requests while their callbacks are being called, and the second
            // callback must still run.
            first.Release();
        });
        root.Transitions.Show().SetOnFadedIn(() => covered.Add(2));
        Frames(60);
        Assert.Equal([1, 2], covered);
    }

    [Fact]
    public void A_marker_follows_its_object_and_is_destroyed_with_it()
    {
        var followed = new SceneObject("Followed") { LocalPosition = new(0, 0, 10) };
        var camera = new SceneObject("Camera").Add<Vantor.Graphics.Camera>();
        var marker = new SceneObject("Marker", root.HudLayer.Object).Add<UIRect>().Object.Add<QLUIWorldTracker>(m => m.Cam = camera);
        marker.Track(followed, new(0, 25), Vector3.Zero);
        // The object lies straight ahead of the camera, which maps to the centre of the screen, so
        // only the offset of 25 remains. The position is right as soon as Track returns, without a
        // frame.
        Assert.Equal(new Vector2(0, 25), marker.Rect.AnchoredPosition);
        followed.LocalPosition = new(1, 0, 10);
        Frames();
        // Now the object is one unit off the axis, so the marker must move to the side in the next
        // frame.
        Assert.True(marker.Rect.AnchoredPosition.X > 10);
        followed.Destroy();
        Frames(3);
        Assert.True(marker.IsDestroyed);
    }

    /// <summary>
    /// Gives the template a component to which the Config element can be written, since a
    /// configuration is not a component itself.
    /// </summary>
    sealed class ScreenConfigHolder : Component
    {
        [Authored] public QLUIScreenConfig Config = new();
    }

    [Fact]
    public void A_screen_configuration_adds_margins_to_the_HUD_and_dialogs_but_not_to_the_bottom_layer()
    {
        var holder = Vantor.Templates.Template.Parse("holder", """
            <Template id="holder">
              <ScreenConfigHolder>
                <Config ScreenOrientations="Portrait LandscapeLeft" ScalerMatchWidthOrHeight="1.5"><Offset top="40" bottom="10"/></Config>
              </ScreenConfigHolder>
            </Template>
            """).Instantiate(null).Get<ScreenConfigHolder>()!;
        root.SetScreenConfig([holder.Config]);
        // The template asks for 1.5, which is limited to 1.
        Assert.Equal(1, root.CurrentScreenConfig!.ScalerMatchWidthOrHeight);
        // The margins reduce the height by 40 + 10 = 50. The bottom layer ignores them and keeps
        // its full size.
        Assert.Equal((-50, -50, 0), (root.HudLayer.SizeDelta.Y, root.DialogLayer.SizeDelta.Y, root.BottomLayer.SizeDelta.Y));
    }
}
