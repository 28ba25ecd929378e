/*
 * Builds three cubes over a ground strip and a shadow projector, then changes how they look as
 * time passes. Build creates the objects once and ends with Plan, which schedules the fog and the
 * colour table; Update turns the cubes before it calls the inherited Update. The subclass empties
 * Plan and moves the projector instead, so neither fog nor colours cover its shadows.
 */
using Quillon.UI.Shading;

namespace Gallery.Scenes.Toolkit;

/// <summary>Cubes that rotate above the ground: with a shadow, then in fog, then in other colours.</summary>
public class Shades : GalleryScene
{
    // The direction in which the material's light shines.
    static readonly Vector3 towards = -Vector3.Normalize(new(-0.4f, 0.8f, -0.6f));

    readonly List<SceneObject> cubes = [];
    SceneObject light = null!;

    public override float Duration => 3;

    /// <summary>
    /// Moves the light along its own line of sight, so the rotation set in Build stays right at any
    /// distance.
    /// </summary>
    protected void PlaceLight(float away) => light.LocalPosition = -towards * away;

    public override void Build()
    {
        // The mask 512 is bit 9, so it must change together with the Layer of the cubes below.
        light = Template.Parse("light", """
            <Template id="light">
              <Camera orthographic="true" orthographicSize="5"/>
              <ShadowProjector projectionLayerMask="512" width="256" height="256" depthBuffer="true" antiAliasing="true"/>
            </Template>
            """).Instantiate();
        PlaceLight(away: 8);
        light.LocalRotation = Quaternion.CreateFromYawPitchRoll(MathF.Atan2(towards.X, towards.Z), MathF.Asin(-towards.Y), 0);
        var lit = new Material(Assets.Load<Shader>("lit"));
        new SceneObject("Ground").Add<MeshRenderer>(
            r => (r.Mesh, r.SharedMaterial) = (Shapes.Strip(14, 30, 1, Color.FromRgba(0x7B5CC8FF)), lit));
        for (var i = 0; i < 3; i++)
        {
            var cube = new SceneObject("Cube") { Layer = 9, LocalPosition = new(i * 2 - 2, 1.2f, i) };
            cube.Add<MeshRenderer>(r => (r.Mesh, r.SharedMaterial) = (Shapes.Cube(), lit));
            cubes.Add(cube);
        }
        AddCamera(new(0, 4, -8)).Object.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 0.4f);
        Plan();
    }

    protected virtual void Plan()
    {
        At(1, static () => Template.Parse("fog", "<Template id=\"fog\"><FogSettings fogDensity=\"9\"/></Template>").Instantiate());
        At(2, static () =>
        {
            Assets.Provide("colours", Sepia());
            Template.Parse("colours", "<Template id=\"colours\"><ShaderColorCorrection3D lutTexture=\"@colours\"/></Template>")
                .Instantiate();
        });
    }

    public override void Update(float time)
    {
        foreach (var cube in cubes) cube.LocalRotation = Quaternion.CreateFromYawPitchRoll(time, time * 0.7f, 0);
        base.Update(time);
    }

    static Texture Sepia()
    {
        const int steps = 16;
        var rgba = new byte[steps * steps * steps * 4];
        for (var i = 0; i < steps * steps * steps; i++)
        {
            // The 16 blue slices lie side by side: x is blue * 16 + red and y is green, which
            // makes the texture 256 by 16.
            var (red, blue, green) = (i % steps, i / steps % steps, i / (steps * steps));
            var light = (red + green + blue) / 3f / (steps - 1);
            // Red is capped before the cast, since 255 * 1.15 doesn't fit into a byte. For pure
            // red, light is 1/3 and the pixel becomes 97, 75, 56.
            new byte[] { (byte)(255 * Math.Min(1, light * 1.15f)), (byte)(225 * light), (byte)(170 * light), 255 }.CopyTo(rgba, i * 4);
        }
        return new(steps * steps, steps, rgba);
    }
}

/// <summary>The shadows remain visible while their light moves from 8 to 80 units away.</summary>
public sealed class ShadesFromAfar : Shades
{
    protected override void Plan() { }

    public override void Update(float time)
    {
        // Min holds the light at 8 + 24 * 3 = 80 once time passes the duration.
        PlaceLight(8 + 24 * Math.Min(time, Duration));
        base.Update(time);
    }
}
