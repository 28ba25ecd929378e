/*
 * Places three signs above one another in front of a camera and swings them about their upright
 * axis, with Build filling the list that Update turns.
 */
using Vantor.Text;

namespace Gallery.Scenes;

/// <summary>Texts that stand in the three-dimensional world, and turn.</summary>
public sealed class WorldTexts : GalleryScene
{
    readonly List<SceneObject> texts = [];

    public override void Build()
    {
        AddCamera(new(0, 0, -8));
        Add("Great", 1.6f, t => (t.Font, t.Color, t.GlowColor, t.GlowWidth) = (Assets.Load<Font>("title"), Color.FromRgba(0xFFF1E0FF),
            Color.FromRgba(0xFF6B5EFF), 0.14f));
        Add("x128", 0.3f, t => (t.Color, t.OutlineColor, t.OutlineWidth) = (Color.FromRgba(0xFFC14DFF), Color.Black, 0.06f));
        Add("<color=#6CF5C2>two</color>\nlines", -1.4f, _ => { });

        // Text and size are set before dress runs, so dress can still replace them.
        void Add(string text, float y, Action<WorldText> dress) =>
            texts.Add(new SceneObject("Sign") { LocalPosition = new(0, y, 0) }.Add<WorldText>(t =>
            {
                (t.Text, t.Size) = (text, 0.6f);
                dress(t);
            }).Object);
    }

    public override void Update(float time)
    {
        // Each sign swings between -50 and 50, one radian ahead of the sign before it, so they
        // don't turn in step.
        for (var i = 0; i < texts.Count; i++) texts[i].LocalAngles = new(0, MathF.Sin(time * 3 + i) * 50, 0);
    }
}
