using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.Menu;
using Quillon.UI.Flow;
using Quillon.UI.Lists;
using Quillon.UI.Scenery;

namespace Kestrine.Screens.Tests;

/// <summary>Small parts that any template can use.</summary>
public sealed class WidgetTests : IDisposable
{
    readonly Stage stage = new(static container =>
    {
        container.Bind<GameConfig>().FromInstance(Config.GameConfig);
        container.Bind<IStreamableImageController>().From<ShippedImages>();
        container.Bind<Signal<ContextEnabledEvent>>();
        container.Bind<Signal<ContextDisabledEvent>>();
    });

    public void Dispose() => stage.Dispose();

    SceneObject Add(string content)
    {
        var made = stage.Factory.InstantiateFromPrefab(
            Template.Parse("test/widget", $"""<Template id="test/widget" at="fill">{content}</Template>""").Original,
            stage.Canvas.TopLayer.Object)!;
        stage.Frames(2);
        return made;
    }

    [Theory]
    [InlineData(0, 2, "BCA")]
    [InlineData(2, 0, "CAB")]
    [InlineData(1, 1, "ABC")]
    [InlineData(1, 3, "ABC")]
    public void An_item_slides_to_its_new_place_and_the_other_items_move_aside(int from, int to, string order)
    {
        var list = Add("""
            <VerticalLayoutGroup/><ChildRearranger/>
            <Object name="A" size="99 99"/><Object name="B" size="99 99"/><Object name="C" size="99 99"/>
            """);
        float[] Places() => [.. list.Children.Select(static item => MathF.Round(item.Rect!.AnchoredPosition.Y))];
        var places = Places();
        var move = Routine.Start(list.Get<ChildRearranger>()!.MoveChildAtIndexCoroutine(from, to, 0.3f));
        Assert.True(stage.Until(() => move.IsDone));
        Assert.Equal(order, string.Concat(list.Children.Select(static item => item.Name)));
        Assert.Equal(places, Places());
        Assert.True(list.Get<LayoutGroup>()!.Enabled);
    }

    [Fact]
    public void Objects_outside_the_visible_area_are_deactivated()
    {
        var page = Add("""
            <Object name="Window" at="center" size="400 400"/>
            <Object name="Place" at="center" size="100 100"><VisibilityEnabler objectsToEnable="#Glow" maskRect="#Window"/><Object name="Glow"/></Object>
            """);
        var (place, glow) = (page.Find("Place")!, page.Find("Place/Glow")!);
        foreach (var (x, isSeen) in (ReadOnlySpan<(float, bool)>)[(0, true), (249, true), (251, false), (-249, true), (-2000, false)])
        {
            place.Rect!.AnchoredPosition = new(x, 0);
            stage.Frames();
            Assert.Equal(isSeen, glow.Active);
        }
    }

    [Theory]
    [InlineData("EnvelopeTextureInParentElement", "RawImage", 600, 600)]
    [InlineData("FitTextureInParentElement", "RawImage", 200, 200)]
    [InlineData("FitTextureInParentElement", "Image", 200, 200)]
    public void A_picture_keeps_its_proportions(string element, string kind, float width, float height)
    {
        var picture = Add($"""
            <Object name="Room" at="center" size="600 200"><Object name="Picture" at="center" size="10 10"><{element} target="#." parent="#Room" image="#."/><{kind}/><DynamicContextImage {(kind == "Image" ? "image" : "rawImage")}="#."/></Object></Object>
            """).Find("Room/Picture")!;
        // The sprite uses only half of its texture.
        Sprite sprite = new(new(128, 64, new byte[128 * 64 * 4]), new(64, 0, 64, 64), new(0.5f));
        picture.Get<DynamicContextImage>()!.SetImage((Action<Sprite?> answer) => answer(sprite));
        if (picture.Get<RawImage>() is { } raw && raw) Assert.Equal(new(0.5f, 0, 0.5f, 1), raw.UVArea);
        stage.Frames();
        Assert.Equal(new Vector2(width, height), picture.Rect!.Area.Size);
    }

    [Fact]
    public void A_locked_button_shows_its_explanation_or_is_disabled_if_it_has_none()
    {
        List<ShowPopupEvent> popups = [];
        stage.Get<EventBus>().AddListener<ShowPopupEvent>(popups.Add);
        var locked = Add("""<Use template="controls/text_button" name="Button"/><LockedElement button="#Button" popuptextId="1"/>""")
            .Get<LockedElement>()!;
        var button = locked.Object.GetInChildren<UIButton>()!;
        stage.Tap(button);
        Assert.Single(popups);
        button.AddListener(() => Assert.Fail("It does what is locked."));
        locked.Initialise(1);
        button.OnTapped();
        Assert.Equal(2, popups.Count);
        locked.Initialise(0);
        Assert.False(button.Interactable);
    }

    [Fact]
    public void The_menus_release_a_picture_while_a_song_is_played()
    {
        var image = Add("""<Object name="Picture" at="fill"><StaticContextImage image="#." assetId="icons/heart" cacheIfObjectIsActivePreUnload="true"/><Image/></Object>""").Find("Picture")!.Get<Image>()!;
        Assert.True(stage.Until(() => image.Sprite));
        image.Object.Active = false;
        stage.Get<Signal<ContextDisabledEvent>>().Dispatch(default!);
        Assert.False(image.Sprite);
        stage.Get<Signal<ContextEnabledEvent>>().Dispatch(default!);
        Assert.True(stage.Until(() => image.Sprite));
        Assert.False(image.Object.Active);
    }

    /// <summary>The catalogue says where a picture is stored, possibly in a bundle that hasn't been downloaded yet.</summary>
    [Fact]
    public void A_picture_that_a_template_names_is_looked_up_in_the_catalogue()
    {
        var (catalogue, image) = (Config.AssetConfig, Add("""<StaticContextImage assetId="far/away"/>""").Get<StaticContextImage>()!);
        var before = catalogue.assets;
        catalogue.assets = [new(catalogue.Root) { id = "far/away" }];
        try { Assert.Same(catalogue.assets[0], image.ImageAsset); }
        finally { catalogue.assets = before; }
    }

    [Fact]
    public void A_heading_is_hidden_together_with_the_last_of_its_rows()
    {
        var page = Add("""<ParentHider ToMonitor="#A #B" ToToggle="#Heading"/><Object name="Heading"/><Object name="A"/><Object name="B"/>""");
        var (heading, a, b) = (page.Find("Heading")!, page.Find("A")!, page.Find("B")!);
        (a.Active, b.Active) = (false, true);
        stage.Frames();
        Assert.True(heading.Active);
        b.Active = false;
        stage.Frames();
        Assert.False(heading.Active);
        a.Active = true;
        stage.Frames();
        Assert.True(heading.Active);
        a.Destroy();
        stage.Frames(2);
        Assert.False(heading.Active);
    }

    [Fact]
    public void A_badge_keeps_the_size_that_its_template_gave_it()
    {
        var badge = Add("""<Use template="controls/badge" name="Badge" scale="0.5 0.5 1"/>""").GetInChildren<Rooster>()!;
        badge.SetNewRooster(true, 3);
        Assert.Equal(0.5f, badge.Object.LocalScale.X);
    }

    [Fact]
    public void The_count_on_a_badge_is_dark_on_amber_and_light_on_coral()
    {
        var badge = Add("""<Use template="controls/badge" name="Badge"/>""").GetInChildren<Rooster>()!;
        var count = badge.Object.GetInChildren<TamberText>(includeInactive: true)!;
        badge.SetAlertRooster(true, 3);
        Assert.InRange(count.Color.G, 0, 0.3f);
        badge.SetAlertRooster(false, 0);
        badge.SetNewRooster(true, 3);
        Assert.InRange(count.Color.G, 0.9f, 1);
    }

    [Fact]
    public void Each_unit_of_time_has_its_label()
    {
        var labels = Add("""
            <TimeElementIndividualLabels daysLabel="#Days" hoursLabel="#Hours" secondsLabel="#Seconds"/>
            <Object name="Days"><TamberText/></Object><Object name="Hours"><TamberText/></Object><Object name="Seconds"><TamberText/></Object>
            """);
        labels.Get<TimeElementIndividualLabels>()!.UpdateTime(new(9, 8, 7, 6));
        Assert.Equal(["9", "8", "6"], labels.GetAllInChildren<TamberText>().Select(static label => label.Text));
    }

    [Fact]
    public void A_menu_option_shows_its_badge_until_it_is_selected()
    {
        var option = Add("""
            <MainMenuOptionElement img="#Icon" toggle="#." rooster="#Badge"/><Toggle/><Object name="Icon"><Image/></Object><Use template="controls/badge" name="Badge"/>
            """).Get<MainMenuOptionElement>()!;
        var rooster = option.Object.GetInChildren<Rooster>()!;
        var opened = 0;
        option.Setup(null, () => opened++, toggled: false, static () => true);
        Assert.True(rooster.RoosteringAlert);
        option.Toggled = true;
        Assert.False(rooster.RoosteringAlert);
        option.Setup(null, () => opened++, toggled: true);
        Assert.Equal(1, opened);
    }

    [Fact]
    public void A_banner_with_its_own_prefab_takes_its_colours_from_the_configuration()
    {
        Assets.Provide("test/card", Template.Parse("test/card", """
            <Template id="test/card" at="fill">
              <CallingCardVisualsElement seasonLevelLabel="#Level" modifiableElements="#Back #Frame"/>
              <Object name="Back"><CmsModifiableGradientElement elementTag="back" backgroundGradient="#."/><FlowImage><GradientCore/></FlowImage></Object>
              <Object name="Frame"><CmsModifiableGraphicElement elementTag="frame" graphic="#."/><Image/></Object>
              <Object name="Level"><TamberText/></Object>
            </Template>
            """));
        CallingCardTemplate card = new()
        {
            showsSeasonLevel = true, visualsPrefab = new() { id = "test/card" },
            visualModifiers =
            [
                new CmsGraphicModifier { tag = "frame", colour = "FF0000" },
                new CmsGraphicModifier { tag = "elsewhere", colour = "00FF00" },
                new CmsGradientModifier { tag = "back", gradient = new() { ColorKeys = [new() { Color = "0000FF" }], AlphaKeys = [] } },
            ],
        };
        var banner = Add("""<Use template="people/banner"/>""").GetInChildren<CallingCardElement>()!;
        banner.Setup(card, new() { seasonLevel = 4 });
        Assert.True(stage.Until(() => banner.Object.GetInChildren<CallingCardVisualsElement>()));
        var visuals = banner.Object.GetInChildren<CallingCardVisualsElement>()!;
        Assert.Equal((new Color(1, 0, 0), new Color(0, 0, 1), "5"), (visuals.Object.Find("Frame")!.Get<Image>()!.Color,
            visuals.Object.GetInChildren<GradientCore>()!.Gradient!.Evaluate(0), visuals.Object.GetInChildren<TamberText>()!.Text));

        banner.Setup(card, new() { seasonLevel = 6 });
        Assert.Same(visuals, banner.Object.GetInChildren<CallingCardVisualsElement>());
        Assert.Equal("7", visuals.Object.GetInChildren<TamberText>()!.Text);

        // The next banner of this kind has no colours, and must get none of the previous banner's.
        banner.Setup(new CallingCardTemplate { visualsPrefab = card.visualsPrefab });
        Assert.True(stage.Until(() => !visuals && banner.Object.GetInChildren<CallingCardVisualsElement>()));
        Assert.Equal(Color.White, banner.Object.GetInChildren<CallingCardVisualsElement>()!.Object.Find("Frame")!.Get<Image>()!.Color);

        // Most banners have no template of their own.
        banner.Setup(new CallingCardTemplate { streamedImage = Config.CallingCardsConfigHandle.Data.CallingCards[0].streamedImage });
        Assert.True(stage.Until(() => banner.Object.GetAllInChildren<RawImage>().Any(static picture => picture.Texture)));
    }

    [Fact]
    public void A_banner_recolours_the_gradients_of_images_around_it()
    {
        var place = Add("""
            <CallingCardElement visualsParent="#." tintableGraphics="#Plain #Shaded"/>
            <Object name="Plain"><FlowImage/></Object>
            <Object name="Shaded"><FlowImage/><GradientCore/></Object>
            """);
        place.Get<CallingCardElement>()!.Setup(new CallingCardTemplate
        {
            visualModifiers = [new CmsGradientModifier { gradient = new() { ColorKeys = [new() { Color = "0000FF" }], AlphaKeys = [] } }],
        });
        Assert.Equal(new Color(0, 0, 1), place.Find("Shaded")!.Get<GradientCore>()!.Gradient!.Evaluate(0));
    }

    [Fact]
    public void An_emote_or_banner_with_a_missing_asset_stays_in_its_loading_state()
    {
        var place = Add("""
            <EmojiElement emojiParent="#." states="#."/><EmojiElementState/>
            <CallingCardElement visualsParent="#." states="#."/><CallingCardElementState/>
            """);
        place.Get<EmojiElement>()!.Setup(new() { prefab = new() { id = "test/missing" } });
        place.Get<CallingCardElement>()!.Setup(new CallingCardTemplate { visualsPrefab = new() { id = "test/missing" } });
        stage.Frames(30);
        Assert.True(place.Get<EmojiElementState>()![ShownAssetState.Loading]);
        Assert.True(place.Get<CallingCardElementState>()![ShownAssetState.Loading]);
    }

    [Fact]
    public void An_emote_is_loaded_only_while_its_loader_is_active()
    {
        var place = Add("""<Use template="screens/profile/emote" name="Emote"/><Object name="Loader"><EmojiAutoLoader emojiElement="#Emote" emojiToLoad="2"/></Object>""");
        Assert.True(stage.Until(() => place.GetInChildren<EmojiVisualElement>()));
        place.Find("Loader")!.Active = false;
        stage.Frames();
        Assert.False(place.GetInChildren<EmojiVisualElement>());
        place.Find("Loader")!.Active = true;
        Assert.True(stage.Until(() => place.GetInChildren<EmojiVisualElement>()));
    }

    [Fact]
    public void Effects_can_be_given_a_colour_and_a_place_in_the_drawing_order()
    {
        var effect = Add("""
            <TintParticle><ParticleSystemData system="#Dust" colourBlendValue="0.5"/></TintParticle><Object name="Dust"><ParticleSystem startColor="#000000"/></Object>
            <Object name="Shine"><SpriteRenderer/><RenderQueueSetter Offset="7"/></Object><Object name="Other"><SpriteRenderer/></Object>
            """);
        effect.Get<TintParticle>()!.SetColour(Color.White);
        Assert.Equal(0.5f, effect.GetInChildren<ParticleSystem>()!.StartColor.R);
        var (shine, other) = (effect.Find("Shine")!.Get<Renderer>()!, effect.Find("Other")!.Get<Renderer>()!);
        Assert.Equal(7, shine.Material!.Queue - other.Material!.Queue);
    }
}
