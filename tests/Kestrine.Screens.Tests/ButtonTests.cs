using State = Kestrine.Game.UI.Controls.UIButtonState.State;

namespace Kestrine.Screens.Tests;

public sealed class ButtonTests : IDisposable
{
    readonly Stage stage = new();
    readonly UIButton button;

    public ButtonTests()
    {
        button = Template.Parse("test/button", """
            <Template id="test/button" at="center" size="400 200">
              <Image/><UIButton inputComponent="#." states="#."/><UIInteractionComponent/>
              <UIButtonState><State name="Pressed" sequencer="#Press"/></UIButtonState>
              <FlowMotion id="Press"><Step Target="#Face" Duration="0.07"><Scale Direction="OutTo" Scale="0.5 0.5 1"/></Step></FlowMotion>
              <Object name="Face"/>
            </Template>
            """).Instantiate(stage.Canvas.TopLayer.Object).Get<UIButton>()!;
        stage.Frames(2);
    }

    public void Dispose() => stage.Dispose();

    bool LooksPressed => button.Object.Find("Face")!.LocalScale.X < 1;

    void Touch(TouchPhase phase, int finger = 1)
    {
        Input.Inject(finger, phase, button.Rect.ScreenArea.Center);
        stage.Frames(10);
    }

    [Fact]
    public void A_button_that_is_hidden_under_a_finger_comes_back_at_rest()
    {
        Touch(TouchPhase.Began);
        Assert.True(LooksPressed);
        button.Object.Active = false;
        Touch(TouchPhase.Ended);
        button.Object.Active = true;
        stage.Frames(10);
        Assert.False(LooksPressed);
    }

    [Fact]
    public void A_button_disabled_under_a_finger_is_at_rest_once_the_finger_has_gone()
    {
        Touch(TouchPhase.Began);
        button.Get<UIInteractionComponent>()!.Interactable = false;
        Touch(TouchPhase.Ended);
        Assert.False(LooksPressed);
    }

    [Fact]
    public void A_button_is_pressed_for_as_long_as_any_finger_lies_on_it()
    {
        var taps = 0;
        button.AddListener(() => taps++);
        Touch(TouchPhase.Began);
        Touch(TouchPhase.Began, finger: 2);
        Touch(TouchPhase.Ended, finger: 2);
        Assert.Equal((1, true), (taps, LooksPressed));
        Touch(TouchPhase.Ended);
        Assert.Equal((2, false), (taps, LooksPressed));
    }
}
