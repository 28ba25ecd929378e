using Kestrine.Game.UI.Looks;
using Kestrine.Game.UI.Scrolling;
using Quillon.Serialisation;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Tests;

public sealed class LookTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(-500, 0.5f)]
    [InlineData(-200, 1)]
    [InlineData(-650, 0.25f)]
    [InlineData(-5000, 0)]
    public void A_list_can_scroll_until_a_given_position_is_in_the_middle(float y, float position)
    {
        SceneObject list = new("List");
        list.SetParent(stage.Canvas.BottomLayer.Object);
        list.Add<UIRect>();
        var scroll = list.Add<ScrollView>();
        scroll.Rect.SizeDelta = new(300, 400);
        SceneObject content = new("Content");
        content.SetParent(list);
        var rect = content.Add<UIRect>();
        rect.Pivot = new(0.5f, 1);
        rect.SizeDelta = new(300, 1000);
        scroll.Content = rect;
        Assert.Equal(position, scroll.GetVerticalLerpValForCentredChildPosition(y), 1e-4f);
    }

    [Fact]
    public void Looping_animations_run_in_sync_even_if_they_started_at_different_times()
    {
        SceneObject Begin()
        {
            var glow = Template.Parse("test/glow", """
                <Template id="test/glow">
                  <FlowMotionUITimerSetter target="#."/>
                  <FlowMotion IsIndependentUpdate="true" LoopSettings.Enabled="true" LoopSettings.LoopCount="-1" LoopSettings.LoopType="Yoyo"><Step Target="#." Duration="0.6"><Scale Scale="0.5"/></Step></FlowMotion>
                </Template>
                """).Instantiate(stage.Canvas.TopLayer.Object);
            stage.Frames(11);
            return glow;
        }

        var (first, second) = (Begin(), Begin());
        Assert.Equal(first.LocalScale, second.LocalScale);
        Assert.InRange(first.LocalScale.X, 0.5f, 0.999f);
    }

    [Fact]
    public void A_bar_of_pictures_fills_one_picture_after_another()
    {
        var bar = Template.Parse("test/bar", """
            <Template id="test/bar">
              <ImageFillBar fillImages="#1 #2 #3 #4" fillSource="@icons/heart @icons/gift"/>
              <Object name="1"><Image/></Object><Object name="2"><Image/></Object><Object name="3"><Image/></Object><Object name="4"><Image/></Object>
            </Template>
            """).Instantiate(stage.Canvas.TopLayer.Object).Get<ImageFillBar>()!;
        bar.FillAmount = 0.7f;
        var (begun, full) = (Assets.Load<Sprite>("icons/heart"), Assets.Load<Sprite>("icons/gift"));
        Assert.Equal([(full, 1), (full, 1), (begun, 1), (null, 0)], bar.GetAllInChildren<Image>()
            .Select(static place => (place.Sprite, place.Color.A)));
    }

    [Fact]
    public void The_description_of_a_box_names_its_contents()
    {
        stage.Texts.translations = [.. stage.Texts.translations,
            Text(
                "gacha-box-content-info-num-songs",
                "[numSongs][optionalSpace][name] [song]"), Text("gacha-box-content-info-cards", "cards"),
            Text("gacha-box-content-info-wish-list", "[pullCount] you like"),
            Text("gacha-box-content-info-cards-songLoc", "song"), Text("gacha-box-content-info-cards-songsLoc", "songs")];
        TamberLang.Init(stage.Texts, new MemoryPrefsStorage(), () => "en");
        GameConfig config = new();
        config.AddMissing();
        TesselRoot root = new();
        string Say(GachaBoxTemplate template, int songs) => new GachaBoxTO(root)
        {
            box = template, beatmapSelection = new(root)
            {
                beatmaps = [.. Enumerable.Range(1, songs).Select(id => new BeatmapTemplate { id = (uint)id })],
            },
        }.GetGachaBoxContentInfo(config).ToString();
        Assert.Equal("3 songs", Say(new(), 3));
        Assert.Equal("1 song", Say(new(), 1));
        Assert.Equal("cards", Say(new() { DropCards = new() }, 0));
        Assert.Equal(
            "5 you like", Say(new() { BeatmapPicker = new() { PullCount = 5, SelectionGroups = [new() { LikedSongs = true }] } }, 0));
    }

    static Translation Text(string id, string text) => new() { id = id, translations = [new() { key = "en", value = text }] };
}
