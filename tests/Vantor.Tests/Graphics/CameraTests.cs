using System.Numerics;
using Vantor.Graphics;
using Vantor.Tests.Core;

namespace Vantor.Tests.Graphics;

public sealed class CameraTests : EngineTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void World_positions_can_be_converted_to_the_screen_and_back(bool orthographic)
    {
        var camera = new SceneObject { LocalPosition = new(1, 2, 3), LocalAngles = new(20, 40, 0) }.Add<Camera>();
        (camera.Orthographic, camera.Viewport) = (orthographic, new(0.25f, 0, 0.5f, 1));
        var middle = new Vector2(360, 640);
        var ahead = camera.Object.Position + camera.Object.Forward * 7;

        Close(new(middle, 7), camera.WorldToScreen(ahead));
        Assert.True(camera.WorldToScreen(ahead + camera.Object.Right).X > 361);
        Assert.True(camera.WorldToScreen(ahead + camera.Object.Up).Y > 641);

        var corner = new Vector3(200, 1000, 7);
        Close(corner, camera.WorldToScreen(camera.ScreenToWorld(corner)));
        var ray = camera.ScreenToRay(new(200, 1000));
        Close(corner, camera.WorldToScreen(ray.At((7 - camera.Near) / Vector3.Dot(ray.Direction, camera.Object.Forward))));

        // Objects are drawn at the positions that the conversions return.
        var clip = Vector4.Transform(new Vector4(camera.ViewportToWorld(new(0.9f, 0.2f, 7)), 1), camera.ViewProjection);
        Assert.Equal((0.8f, -0.6f), (MathF.Round(clip.X / clip.W, 3), MathF.Round(clip.Y / clip.W, 3)));
        Assert.InRange(clip.Z / clip.W, -1, 1);
    }

    static void Close(Vector3 expected, Vector3 actual) =>
        Assert.True((expected - actual).Length() < 0.01f, $"{actual} is not {expected}.");
}
