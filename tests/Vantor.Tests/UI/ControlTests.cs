using System.Numerics;
using Vantor.Platforms;
using Vantor.UI;

namespace Vantor.Tests.UI;

public class ControlTests : UIFixture
{
    T AddControl<T>(float x, float y, float width, float height) where T : Component, new() =>
        Add<Image>(typeof(T).Name, x, y, width, height).Object.Add<T>();

    [Fact]
    public void A_button_can_be_clicked_unless_its_group_is_disabled()
    {
        var clicks = 0;
        var button = AddControl<Button>(0, 0, 100, 50);
        button.Clicked += () => clicks++;
        button.Target = button.Get<Image>();
        button.StateColors = [Color.White, Color.White, Color.Black];

        Touch(TouchPhase.Began, 10, 10);
        Assert.Equal(ControlState.Pressed, button.State);
        Frames(10);
        Assert.Equal(Color.Black, button.Target!.Tint);
        Touch(TouchPhase.Ended, 10, 10);
        Assert.Equal(1, clicks);

        var group = Canvas.Object.Add<CanvasGroup>();
        group.Interactable = false;
        Assert.Equal(ControlState.Disabled, button.State);
        Tap(10, 10);
        Assert.Equal(1, clicks);
        group.Interactable = true;
        Assert.NotEqual(ControlState.Disabled, button.State);

        Touch(TouchPhase.Began, 10, 10);
        button.Object.Active = false;
        Touch(TouchPhase.Ended, 10, 10);
        button.Object.Active = true;
        Assert.Equal((ControlState.Normal, 1), (button.State, clicks));
    }

    [Fact]
    public void Only_one_toggle_of_a_group_is_on()
    {
        var group = Canvas.Object.Add<ToggleGroup>();
        var changes = new List<string>();
        var toggles = Enumerable.Range(0, 3).Select(i => AddControl<Toggle>(i * 100, 0, 50, 50)).ToArray();
        for (var i = 0; i < 3; i++)
        {
            var (toggle, index) = (toggles[i], i);
            toggle.Group = group;
            toggle.Changed += on => changes.Add($"{index} {on}");
        }
        Tap(10, 10);
        Tap(110, 10);
        Tap(110, 10);
        Assert.Equal(["0 True", "0 False", "1 True"], changes);
        group.AllowNone = true;
        Tap(110, 10);
        Assert.DoesNotContain(toggles, t => t.IsOn);
        Assert.Equal("1 False", changes[^1]);
    }

    [Fact]
    public void A_slider_moves_in_steps_when_it_is_dragged()
    {
        var slider = AddControl<Slider>(0, 0, 200, 40);
        var handle = Add<Image>("Handle", 0, 0, 20, 40, slider.Rect);
        handle.Rect.Pivot = new(0.5f, 0);
        slider.Handle = handle.Rect;
        slider.Max = 10;
        Touch(TouchPhase.Began, 100, 20);
        Assert.Equal(5, slider.Value);
        // The handle doesn't jump if it is pressed beside its middle.
        Touch(TouchPhase.Ended, 100, 20);
        Touch(TouchPhase.Began, 105, 20);
        Assert.Equal(5, slider.Value);
        slider.WholeNumbers = true;
        Touch(TouchPhase.Moved, 150, 20);
        Assert.Equal(7, slider.Value);
        Touch(TouchPhase.Moved, 900, 20);
        Assert.Equal(10, slider.Value);
        Assert.Equal(200, handle.Rect.ScreenArea.Center.X, 3);
    }

    ScrollView AddList(float height)
    {
        var view = AddControl<ScrollView>(0, 0, 200, 400);
        var content = Add("Content", 0, 0, 200, height, view.Rect);
        content.AnchorMin = content.AnchorMax = content.Pivot = new(0, 1);
        content.AnchoredPosition = Vector2.Zero;
        view.Content = content;
        return view;
    }

    [Fact]
    public void A_list_glides_on_after_a_drag_and_stops_before_its_end()
    {
        var view = AddList(1000);
        var moves = 0;
        view.Moved += _ => moves++;
        Assert.Equal(1, view.NormalizedPosition.Y);

        Touch(TouchPhase.Began, 100, 100);
        for (var y = 120; y <= 220; y += 20) Touch(TouchPhase.Moved, 100, y);
        Assert.Equal(100, view.Content!.AnchoredPosition.Y, 3);
        Touch(TouchPhase.Ended, 100, 220);
        Frames(30);
        Assert.True(view.Content.AnchoredPosition.Y > 150, $"It stopped at {view.Content.AnchoredPosition.Y}.");
        Frames(600);
        Assert.InRange(view.NormalizedPosition.Y, 0, 0.9);
        var count = moves;
        Frames(10);
        Assert.Equal(count, moves);

        view.NormalizedPosition = new(0, 0);
        Assert.Equal(600, view.Content.AnchoredPosition.Y, 2);
    }

    [Fact]
    public void A_list_can_be_dragged_with_the_second_finger_after_the_first_is_lifted()
    {
        var view = AddList(3000);
        for (var finger = 1; finger <= 2; finger++)
        {
            Touch(TouchPhase.Began, 100, 100, finger);
            Touch(TouchPhase.Moved, 100, 150, finger);
        }
        Touch(TouchPhase.Ended, 100, 150, finger: 1);
        var before = view.Content!.AnchoredPosition.Y;
        Frames(10);
        Assert.Equal(before, view.Content.AnchoredPosition.Y);
        Touch(TouchPhase.Moved, 100, 200, finger: 2);
        Assert.Equal(before + 50, view.Content.AnchoredPosition.Y, 3);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_list_that_is_shorter_than_its_window_always_stays_at_the_top(float position)
    {
        var view = AddList(100);
        view.NormalizedPosition = new(0, position);
        Assert.Equal(Vector2.Zero, view.Content!.AnchoredPosition);
    }

    [Theory]
    [InlineData(1000)]
    [InlineData(100)]
    public void A_list_that_is_pulled_beyond_its_end_springs_back(float height)
    {
        var view = AddList(height);
        Touch(TouchPhase.Began, 100, 390);
        Touch(TouchPhase.Moved, 100, 340);
        Touch(TouchPhase.Moved, 100, 190);
        Assert.InRange(view.Content!.AnchoredPosition.Y, -199, -20);
        Touch(TouchPhase.Ended, 100, 190);
        Frames(120);
        Assert.Equal(0, view.Content.AnchoredPosition.Y, 1);
        Assert.Equal(0, view.Velocity.Y);

        view.Elastic = false;
        Touch(TouchPhase.Began, 100, 390);
        Touch(TouchPhase.Moved, 100, 190);
        Touch(TouchPhase.Moved, 100, 100);
        Assert.Equal(0, view.Content.AnchoredPosition.Y, 3);
    }

    [Fact]
    public void The_wheel_scrolls_the_list_under_the_pointer()
    {
        var view = AddList(1000);
        Tap(100, 100);
        Platform.Send(new(PlatformEventKind.Wheel, 0, Position: new(0, -1)));
        Frames(1);
        Assert.Equal(view.ScrollSensitivity, view.Content!.AnchoredPosition.Y, 3);
    }
}
