/*
 * Fills the screen for choosing test variants with three made-up tests, and places a waving
 * skeleton below its centre. Everything is set up in Build. Two timed actions then switch the
 * first test on and open its drop-down.
 */
using Kestrine.Game.UI.Images;
using Kestrine.Model.RemoteConfiguration;
using Kestrine.Workshop.Overlay;

namespace Gallery.Scenes;

/// <summary>Testers choose variants; beside the question a skeleton waves, as emojis from a server do.</summary>
public sealed class TestersChoice : GalleryScene
{
    /// <summary>
    /// Each track ends with the values it began with, so a repeated wave has no jump. The hand
    /// turns from -40 to 60 and back within a second, around a bone that hangs on the body and
    /// therefore follows its squeeze.
    /// </summary>
    const string Waving = """
        { "bones": [{ "name": "body" }, { "name": "hand", "parent": "body", "x": 70, "y": 30 }],
          "slots": [{ "name": "face", "bone": "body" }, { "name": "hand", "bone": "hand" }],
          "skins": { "usual": { "face": { "region": "all", "width": 120, "height": 120 },
            "hand": { "region": "all", "width": 40, "height": 40, "x": 20 } } },
          "animations": { "wave": { "hand": { "rotate": [[0, -40], [0.5, 60], [1, -40]] }, "body": { "scale": [[0, 1, 1], [0.5, 1, 0.9], [1, 1, 1]] } } } }
        """;

    public override float Duration => 2;

    public override void Build()
    {
        var context = GameInterface.Start();
        var screen = context.Add("workshop/select_ab_test_screen").Get<SelectABTestScreen>()!;
        // All three tests share this array and its variants, so a change to one variant shows in
        // each test.
        ABTestVariant[] variants = [new() { id = "usual" }, new() { id = "other" }];
        screen.Setup(
            [
                new() { id = "prices", targetType = ABTestTarget.ABTestAllUsers, variants = variants },
                new() { id = "welcome", variants = variants },
                new() { id = "home", targetType = ABTestTarget.ABTestAllUsers, isolated = true, variants = variants },
            ], isNewUser: false, static _ => { });
        // The first item is switched on before its drop-down is tapped at 1.2 seconds.
        At(0.5f, () => screen.Items[0].Toggle!.Toggle());
        At(1.2f, () => screen.Items[0].ABTestItems[0].GetInChildren<Kestrine.Workshop.Controls.ToolDropDown>()!.GetInChildren<UIButton>()!.OnTapped());

        var picture = Assets.Load<Texture>("ui/disc")!;
        var emoji = new SceneObject("Emoji", screen.Object).Add<SkeletonGraphic>();
        emoji.Rect.SizeDelta = new(256, 256);
        emoji.Rect.AnchoredPosition = new(0, -500);
        // The atlas has a single region over the whole picture. Its name, "all", must match the
        // region that both the face and the hand name in the skeleton, so both show the same disc
        // in different sizes.
        emoji.Play(new(Waving, $"all 0 0 {picture.Width} {picture.Height}", picture.Width, picture.Height), picture, "usual", "wave");
    }
}
