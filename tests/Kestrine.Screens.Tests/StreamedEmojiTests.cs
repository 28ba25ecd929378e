using System.Reflection;
using System.Text;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Tests;
using Vantor.Templates;

namespace Kestrine.Screens.Tests;

public sealed class StreamedEmojiTests : SessionTest
{
    const string Waving = """
        { "bones": [{ "name": "body", "y": 10 }, { "name": "arm", "parent": "body", "x": 5 }],
          "slots": [{ "name": "hand", "bone": "arm" }],
          "skins": { "bare": { "hand": { "region": "hand", "width": 4, "height": 2, "x": 10 } } },
          "animations": { "wave": { "arm": { "rotate": [[0, 0], [1, 90], [2, 0]] } }, "still": {}, "limp": { "arm": null } } }
        """;

    readonly WebFiles web = new();

    public StreamedEmojiTests()
    {
        web.Files["picture"] = new Texture(4, 4).EncodePng();
        web.Files["atlas"] = "hand 0 0 2 4"u8.ToArray();
        web.Files["bones"] = Encoding.UTF8.GetBytes(Waving);
    }

    FileDetails At(string path) => new() { id = path, url = web.Address + path };

    LiveOpsEmojiTemplate Create(string bones = "bones") => new()
    {
        animation = "wave", emojiSpineTemplate = new()
        {
            SpriteAtlas = At("picture"), SpriteAtlasTxt = At("atlas"), Json = At(bones), Skins = ["bare"],
        },
    };

    StreamableEmoji Place() => Session<VantorFactory>().InstantiateFromPrefab<StreamableEmoji>(
        Assets.Load<Template>("people/streamed_emoji")!.Original, Session<GameCanvas>().DebugLayer.Object)!;

    [Fact]
    public void Bones_move_with_their_parents_and_turn_between_keyframes()
    {
        Skeleton skeleton = new(Waving, "hand 0 0 2 4", 4, 4);
        Vector2 Middle(float time)
        {
            var hand = Assert.Single(skeleton.Draw("bare", "wave", time));
            return (hand.A + hand.C) / 2;
        }
        Assert.Equal(new(15, 10), Middle(0));
        Assert.True(Vector2.Distance(new(5, 20), Middle(1)) < 0.001f);
        // The animation repeats.
        Assert.True(Vector2.Distance(Middle(0.5f), Middle(2.5f)) < 0.001f);
        foreach (var resting in (string[])["still", "limp"])
            Assert.Equal(skeleton.Draw("bare", "wave", 0), skeleton.Draw("bare", resting, 1));
        Assert.Empty(skeleton.Draw("gloves", "wave", 0));
        Assert.Throws<FormatException>(() => new Skeleton("{}", "", 4, 4));
        Assert.Throws<FormatException>(
            () => new Skeleton("""{ "bones": [{ "name": "a", "parent": "a" }], "slots": [], "skins": {} }""", "", 4, 4));
    }

    /// <summary>The picture is scaled down, but its regions are given in pixels of the original file.</summary>
    [Fact]
    public void Atlas_regions_stay_correct_when_a_large_picture_is_scaled_down()
    {
        web.Files["picture"] = new Texture(4096, 4).EncodePng();
        web.Files["atlas"] = "hand 3072 0 1024 4"u8.ToArray();
        var emoji = Place();
        emoji.Setup(Create());
        Until(() => emoji.Current == StreamableEmoji.State.Loaded);
        var shown = emoji.Object.GetInChildren<SkeletonGraphic>()!;
        Assert.Equal(2048, shown.MainTexture!.Width);
        MeshBuilder mesh = new();
        typeof(SkeletonGraphic).GetMethod("Populate", BindingFlags.NonPublic | BindingFlags.Instance)!.Invoke(shown, [mesh]);
        Assert.Equal((new(0.75f, 0), new(1, 1)), (mesh.Vertices[0].UV0, mesh.Vertices[2].UV0));
        web.Dispose();
    }

    [Fact]
    public void Two_elements_with_the_same_emoji_share_its_files()
    {
        var (first, second) = (Place(), Place());
        first.Setup(Create());
        second.Setup(Create());
        Until(() => first.Current == StreamableEmoji.State.Loaded && second.Current == StreamableEmoji.State.Loaded);
        Assert.Equal(3, web.Asked.Count);
        var picture = first.Object.GetInChildren<SkeletonGraphic>()!.MainTexture!;
        second.Object.DestroyNow();
        Assert.True(picture);
        first.Object.DestroyNow();
        Assert.False(picture);
        web.Dispose();
    }

    [Fact]
    public void Streamed_images_and_emoji_cause_no_exception_in_a_template_without_image_components()
    {
        var bare = Session<VantorFactory>().InstantiateFromPrefab(Template.Parse("test/bare", """
            <Template id="test/bare" at="fill">
              <StreamableEmoji/><StreamableImageUI/><SongArtworkElement/><InternetConnectionStateToggle/>
            </Template>
            """).Original, Session<GameCanvas>().DebugLayer.Object)!;
        bare.Get<SongArtworkElement>()!.Setup(Config.SongConfig.Songs[0]);
        bare.Get<StreamableEmoji>()!.Setup(Create());
        Assert.Equal(StreamableEmoji.State.Error, bare.Get<StreamableEmoji>()!.Current);
        var isAnswered = false;
        bare.Get<StreamableImageUI>()!.Load(new() { id = "picture", url = web.Address + "picture" }, () => isAnswered = true);
        Until(() => isAnswered);
        web.Dispose();
    }

    [Theory]
    [InlineData("missing")]
    [InlineData("atlas")]
    public void An_emoji_that_cannot_be_shown_enters_its_error_state(string bones)
    {
        var emoji = Place();
        emoji.Setup(Create(bones));
        Until(() => emoji.Current == StreamableEmoji.State.Error);
        emoji.Setup(null);
        Assert.Equal(StreamableEmoji.State.Error, emoji.Current);
        web.Dispose();
    }
}
