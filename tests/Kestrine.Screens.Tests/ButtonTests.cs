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
    public void A_button_hidden_while_pressed_looks_released_when_it_reappears()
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
    public void A_button_disabled_while_pressed_looks_released_after_the_touch()
    {
        Touch(TouchPhase.Began);
        button.Get<UIInteractionComponent>()!.Interactable = false;
        Touch(TouchPhase.Ended);
        Assert.False(LooksPressed);
    }

    [Fact]
    public void A_button_stays_pressed_while_any_finger_is_on_it()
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
