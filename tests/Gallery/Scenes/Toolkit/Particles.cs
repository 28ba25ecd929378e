/*
 * Sets up three particle systems in front of a fixed camera, and they run on without an Update
 * here. Build gives the local function Add a name, a place and a callback with the settings of one
 * system.
 */
using Vantor.Animation;

namespace Gallery.Scenes.Toolkit;

/// <summary>A fountain, a burst that repeats, and slow dust over everything.</summary>
public sealed class Particles : GalleryScene
{
    public override float Duration => 2.1f;

    public override void Build()
    {
        AddCamera(new(0, 2, -9));
        // The three systems share this material, so a change to it shows in all of them. Additive
        // blending makes overlapping particles brighter.
        var additive = new Material(Material.Plain) { Blend = BlendMode.Additive };
        // At 90 a second and 1.4 seconds of life, about 126 particles are alive at once. The
        // second list of keys takes their alpha from 1 to 0, so they fade out instead of
        // vanishing.
        Add("Fountain", new(-1.2f, -2, 0), p =>
        {
            (p.Rate, p.Lifetime, p.Speed, p.Size, p.Gravity, p.Spread) = (90, 1.4f, 6, 0.28f, 6, 12);
            p.ColorOverLife = new(
                [new(Color.FromRgba(0xFFF3D0FF), 0), new(Color.FromRgba(0xFFC14DFF), 0.3f), new(Color.FromRgba(0xFF6B5EFF), 1)],
                [new(1, 0), new(0, 1)]);
        });
        // The particles live 0.8 seconds, less than the system's duration of 1, so a burst is gone
        // before the next.
        Add("Burst", new(1.3f, 3, 0), p =>
        {
            (p.Burst, p.Duration, p.Lifetime, p.Speed, p.Size, p.Gravity, p.Spread) = (70, 1, 0.8f, 3.2f, 0.24f, 2, 180);
            p.StartColor = Color.FromRgba(0x6CF5C2FF);
            p.SizeOverLife = Curve.Linear(0, 1, 1, 0.2f);
        });
        // Spawns throughout a box of 7 by 11 by 3 rather than at one point, so the dust spreads
        // over the view.
        Add("Dust", new(0, 1, 2), p =>
        {
            (p.Rate, p.Lifetime, p.Speed, p.Size, p.Spread) = (14, 4, 0.25f, 0.1f, 180);
            (p.ShapeSize, p.StartColor) = (new(7, 11, 3), Color.FromRgba(0xB79BFFB0));
        });

        // The settings run after the shared material is set, so a callback could replace it.
        void Add(string name, Vector3 at, Action<ParticleSystem> set) =>
            new SceneObject(name) { LocalPosition = at }.Add<ParticleSystem>(p =>
        {
            p.SharedMaterial = additive;
            set(p);
        });
    }
}
