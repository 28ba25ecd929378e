/*
 * Runs the engine on a headless platform with a fixed step of 1/60 s per frame, so that touch
 * input and transforms can be checked without a device. The constructor starts the engine for each
 * test, and Dispose shuts it down before the platform it uses.
 */
using Quillon.UI.Scenery;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.UI;

public sealed class SpinTests : IDisposable
{
    readonly HeadlessPlatform platform = new();

    public SpinTests()
    {
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    [Fact]
    public void A_record_turns_with_the_finger_and_keeps_turning_after_its_release()
    {
        var record = new SceneObject("record").Add<InputRotator>();
        for (var x = 0; x <= 10; x++)
        {
            Input.Inject(1, x == 0 ? TouchPhase.Began : TouchPhase.Moved, new(100 + x, 0));
            Engine.Frame();
        }
        Input.Inject(1, TouchPhase.Ended, new(110, 0));
        Engine.Frame();
        var at = Angles.FromRotation(record.Object.Rotation).Y;
        Assert.InRange(at, 9, 10.1f);
        // The finger moved 10 units in 10 frames for about 10 degrees, so 60 untouched frames at
        // nearly that speed add 55 to 60.
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.InRange(Angles.FromRotation(record.Object.Rotation).Y - at, 55, 60);
        Assert.True(record.IsRotating());
    }

    [Fact]
    public void A_position_and_rotation_can_be_stored_and_applied_to_another_object()
    {
        SceneObject parent = new("parent") { Position = new(1, 0, 0) }, to = new("to");
        SceneObject from = new("from", parent) { LocalPosition = new(0, 2, 3), LocalRotation = Angles.ToRotation(new(0, 90, 0)) };
        TransformTemplateExtensions.Create(from).Apply(to);
        // World values are stored: (1, 0, 0) plus (0, 2, 3).
        Assert.Equal((new(1, 2, 3), from.Rotation), (to.Position, to.Rotation));
    }
}
