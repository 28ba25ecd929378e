using Gallery;
using Kestrine.Screens.PrizeWheel;
using Vantor.Animation;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The shipped prize wheel.</summary>
public sealed class PrizeWheelTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly WheelFixture game;

    public PrizeWheelTests()
    {
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        game = new();
        // Waits until the pictures are loaded. Before that, the game's time stands still, and touches don't move the wheel.
        Wait(0.1);
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    RewardWheel3D Wheel => game.Wheel;

    static void Wait(double seconds)
    {
        for (var end = Time.Now + seconds; Time.Now < end;) Engine.Frame();
    }

    static void Touch(TouchPhase phase, Vector2 at) => Input.Inject(1, phase, at);

    /// <summary>Returns the screen position of a point on the wheel.</summary>
    Vector2 Seen(float x, float z) =>
        Wheel.GetInChildren<Camera>()!.WorldToScreen(new(x, 0, z)) is var at ? new(at.X, at.Y) : default;

    /// <summary>At 30 frames per second, a sped-up wheel turns by more than one field per frame.</summary>
    [Theory, InlineData(30), InlineData(60), InlineData(144)]
    public void The_wheel_lands_on_the_given_prize(int framesPerSecond)
    {
        Time.Step = 1.0 / framesPerSecond;
        foreach (var prize in game.Layout.Distinct())
            foreach (var isHurried in (bool[])[false, true])
            {
                var spin = Wheel.StartRoutine(Wheel.SpinToClaim(prize, 1, skippable: true))!;
                if (isHurried) Touch(TouchPhase.Began, default);
                for (var end = Time.Now + 60; !spin.IsDone && Time.Now < end;) Engine.Frame();
                if (isHurried) Touch(TouchPhase.Ended, default);
                Assert.Same(prize, game.AtPointer.Reward);
                Assert.True(game.AtPointer.Off < 0.4f);
                Assert.Equal(1, Time.Scale);
            }
    }

    /// <summary>
    /// The wheel has about eight light and dark places. Without a blur, they would flash more often than the permitted three times per
    /// second.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_wheel_is_blurred_while_it_turns_fast_and_clear_when_it_stops(bool isHurried)
    {
        var blur = Wheel.GetInChildren<WheelBlur>()!.Object.Get<SpriteRenderer>()!;
        var spin = Wheel.StartRoutine(Wheel.SpinToClaim(game.Layout.First(), 0, skippable: true))!;
        if (isHurried) Input.Inject(Key.Enter, true);
        List<float> seen = [];
        while (!spin.IsDone)
        {
            var before = Wheel.Rotation;
            Engine.Frame();
            seen.Add(MathF.Abs(MathF.IEEERemainder(Wheel.Rotation - before, 360)) * (blur.Color.A > 0.8f ? 0 : 1));
        }
        for (var i = 60; i < seen.Count; i++) Assert.InRange(seen[(i - 60)..i].Sum(), 0, 3 * 360 / 8);
        Assert.Equal(0, blur.Color.A, 0.01f);
    }

    [Fact]
    public void The_wheel_stays_at_the_prize_until_the_camera_zooms_back_out()
    {
        var prize = game.Layout.First();
        Wheel.StartRoutine(Wheel.SpinToClaim(prize, 1, skippable: false));
        Wait(60);
        Assert.Same(prize, game.AtPointer.Reward);
        Wheel.ZoomCamBackOut();
        Wait(10);
        Assert.NotSame(prize, game.AtPointer.Reward);
    }

    /// <summary>
    /// If the window is wider than the game's picture, only soft light is shown beside the picture. A larger wheel would be cut off at the
    /// picture's edges.
    /// </summary>
    [Theory]
    [InlineData(1920, 1080, true)]
    [InlineData(1080, 1920, false)]
    public void In_a_wide_window_the_camera_zooms_in_but_still_shows_the_whole_wheel(int width, int height, bool isWhole)
    {
        platform.LimitAspect(AspectRange.Of(9, 16));
        platform.Resize(width, height);
        Wheel.StartRoutine(Wheel.SpinToClaim(game.Layout.First(), 1, skippable: false));
        Wait(60);
        var camera = Wheel.GetInChildren<Camera>()!;
        Assert.True(camera.Object.LocalPosition.Y < 12);
        var rim = Enumerable.Range(0, 64).Select(i => MathF.SinCos(i * MathF.Tau / 64)).Select(
            at => camera.WorldToViewport(Wheel.Object.Position + 5.7f * new Vector3(at.Sin, 0, at.Cos)));
        Assert.Equal(isWhole, rim.All(static point => point is { X: > 0 and < 1, Y: > 0 and < 1 }));
    }

    [Fact]
    public void An_endless_camera_animation_does_not_delay_a_spin()
    {
        Wheel.GetInChildren<Camera>()!.Get<ClipPlayer>()!.Play(Clip.Parse("sway", "length 1\nloop"));
        var spin = Wheel.StartRoutine(Wheel.SpinToClaim(game.Layout.First(), 1, skippable: false))!;
        Wait(20);
        Assert.True(spin.IsDone);
    }

    [Fact]
    public void The_wheel_is_the_same_for_all_players_and_contains_each_prize()
    {
        var rewards = WheelFixture.Rewards;
        var layout = game.Layout.ToList();
        Assert.Equal(Wheel.NumSegments, layout.Count);
        Assert.Equal(layout, new WheelFixture().Layout);
        var all = rewards.uniqueTier!.rewards.Concat(rewards.repeatableTiers.SelectMany(static tier => tier.rewards));
        Assert.Empty(all.Except(layout));
        // The rarest prizes are spread evenly.
        Assert.Equal([0, 4, 8, 12], Enumerable.Range(0, layout.Count).Where(i => rewards.uniqueTier.rewards.Contains(layout[i])));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Time_runs_at_normal_speed_after_a_sped_up_spin_was_interrupted(bool isKey)
    {
        var prize = game.Layout.First();
        Wheel.StartRoutine(Wheel.SpinToClaim(prize, 0, skippable: true));
        var second = Wheel.StartRoutine(Wheel.SpinToClaim(prize, 0, skippable: true))!;
        Assert.True(second.IsDone);
        if (isKey) Input.Inject(Key.Enter, true);
        else Touch(TouchPhase.Began, default);
        Wait(0.5);
        Assert.True(Time.Scale > 1);
        Wheel.Object.Active = false;
        Assert.Equal(1, Time.Scale);
        Wheel.Object.Active = true;
        var third = Wheel.StartRoutine(Wheel.SpinToClaim(prize, 3, skippable: false))!;
        Wait(20);
        Assert.True(third.IsDone);
    }

    /// <summary>The finger touches the screen before or during the spin. It is lifted at once, or stays until the end.</summary>
    [Fact]
    public void A_touch_during_a_spin_neither_selects_a_prize_nor_turns_the_wheel_afterwards()
    {
        var isAsked = false;
        Wheel.RewardClicked = _ => isAsked = true;
        var prize = game.Layout.First();
        foreach (var isFirst in (bool[])[true, false])
        foreach (var stays in (bool[])[true, false])
        {
            if (isFirst) Come();
            var spin = Wheel.StartRoutine(Wheel.SpinToClaim(prize, 0, skippable: false))!;
            if (!isFirst) Come();
            if (!stays) Touch(TouchPhase.Ended, Seen(0, 3.7f));
            Wait(20);
            Assert.True(spin.IsDone);
            Touch(TouchPhase.Moved, Seen(3.7f, 0));
            Wait(0.1);
            Assert.Equal((prize, false), (game.AtPointer.Reward, isAsked));
            Touch(TouchPhase.Ended, default);
            Engine.Frame();
        }

        void Come()
        {
            Touch(TouchPhase.Began, Seen(0, 3.7f));
            Engine.Frame();
        }
    }

    /// <summary>A swipe turns the wheel, which keeps turning for a while. A short tap selects the prize at its position.</summary>
    [Fact]
    public void Players_can_turn_the_wheel_by_hand_and_tap_its_prizes()
    {
        BaseRewardTemplate? tapped = null;
        Wheel.RewardClicked = reward => tapped = reward;

        Touch(TouchPhase.Began, Seen(0, 3.7f));
        Engine.Frame();
        Touch(TouchPhase.Ended, Seen(0, 3.7f));
        Engine.Frame();
        Assert.Same(game.AtPointer.Reward, tapped);

        tapped = null;
        var before = Wheel.Rotation;
        Touch(TouchPhase.Began, Seen(0, 3.7f));
        Engine.Frame();
        for (var i = 1; i <= 20; i++)
        {
            Touch(TouchPhase.Moved, Seen(3.7f * MathF.Sin(i * 0.05f), 3.7f * MathF.Cos(i * 0.05f)));
            Engine.Frame();
        }
        var turned = MathF.IEEERemainder(Wheel.Rotation - before, 360);
        // The finger has turned the wheel by 57 degrees. The wheel's own slow turning adds little.
        Assert.InRange(turned, 55, 60);
        Touch(TouchPhase.Ended, Seen(3.7f * MathF.Sin(1), 3.7f * MathF.Cos(1)));
        Wait(0.3);
        Assert.Null(tapped);
        Assert.True(MathF.IEEERemainder(Wheel.Rotation - before, 360) > turned + 10);
    }
}
