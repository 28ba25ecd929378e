namespace Kestrine.Screens.Tests;

public sealed class CanvasTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    sealed class Plain : UIScreen;
    sealed class Ticker : Component;

    T Add<T>(UIRect layer, string content = "") where T : UIScreen
    {
        TemplateValues.RegisterAssembly(typeof(T).Assembly);
        return stage.Factory.InstantiateUIScreen<T>(
            Template.Parse("test/screen", $"<Template id=\"test/screen\" at=\"fill\">{content}</Template>").Original, layer)!;
    }

    [Fact]
    public void The_layers_are_drawn_in_a_fixed_order()
    {
        Assert.Equal(["Bottom", "Huds", "Top", "Dialogs", "FlyingElements", "Debug", "Transition", "Tutorial"],
            stage.Canvas.TopLayer.Object.Parent!.Children.Select(layer => layer.Name));
    }

    [Fact]
    public void Content_avoids_notches_while_backgrounds_extend_behind_them()
    {
        stage.Frames(3);
        var whole = stage.Canvas.TransitionLayer.ScreenArea;
        Assert.Equal(whole, stage.Canvas.TopLayer.ScreenArea);

        SafeRegions.DebugModeSafeRegionInsetsOverride = new(0, 0.05f, 0, 0.1f);
        stage.Canvas.RefreshScreenConfig();
        stage.Frames();
        Assert.Equal(new(1080, 1920 + 288), stage.Canvas.CanvasScaler!.ReferenceSize);
        // Insets are rounded to whole units of the canvas, so a difference of one unit is allowed.
        var content = stage.Canvas.TopLayer.ScreenArea;
        Assert.Equal(0.05f * whole.Height, content.Min.Y, 1f);
        Assert.Equal(0.9f * whole.Height, content.Min.Y + content.Size.Y, 1f);

        var screen = Add<Plain>(stage.Canvas.TopLayer, """
            <Plain/>
            <Object name="Background" at="fill">
              <UISafeRegionClampableElement ClampToTop="true" ClampToBottom="true" ClampToLeft="true" ClampToRight="true"/>
            </Object>
            """);
        screen.Enter();
        stage.Frames(2);
        var background = screen.GetInChildren<UISafeRegionClampableElement>()!.Rect.ScreenArea;
        Assert.Equal(whole.Min.Y, background.Min.Y, 1f);
        Assert.Equal(whole.Height, background.Size.Y, 1f);
    }

    [Fact]
    public void A_restart_destroys_all_screens_except_those_in_the_transition_layer()
    {
        var (gone, cover) = (Add<Plain>(stage.Canvas.TopLayer, "<Plain/>"), Add<Plain>(stage.Canvas.TransitionLayer, "<Plain/>"));
        stage.Canvas.DestroyAllForRestart();
        stage.Frames();
        Assert.True(gone.IsDestroyed);
        Assert.Equal([cover], stage.Canvas.Screens);
    }

    [Fact]
    public void A_screen_with_its_own_canvas_pauses_its_components_while_it_is_closed()
    {
        var screen = Add<Plain>(stage.Canvas.TopLayer, """
            <Canvas/>
            <Plain displayCanvas="#."/>
            <Object name="Part"><Ticker/></Object>
            <FlowMotion Activation="OnEnable">
              <LoopSettings Enabled="true" LoopCount="-1"/>
              <Step Target="#Part" Duration="0.5"><Fade Direction="InFrom" Alpha="0"/></Step>
            </FlowMotion>
            """);
        screen.Object.Active = true;
        var motion = screen.Get<FlowMotion>()!;
        stage.Frames();
        Assert.False(motion.IsPlaying);
        var ticker = screen.GetInChildren<Ticker>(true)!;
        AutoUiScreenCanvasLink.EnsureAttachedToTarget(ticker);
        Assert.False(ticker.Enabled);
        screen.Enter();
        stage.Frames(2);
        Assert.True(ticker.Enabled && motion.IsPlaying);
        screen.Close();
        stage.Frames(2);
        Assert.Equal((false, false, true, false), (ticker.Enabled, motion.IsPlaying, screen.Object.Active, screen.DisplayCanvas!.Enabled));
    }
}
