using Quillon.Serialisation;

namespace Kestrine.Screens.Tests;

public sealed class LanguageTests : IDisposable
{
    readonly Stage stage = new(container =>
    {
        container.Bind<LocalisedFonts>();
        container.Bind<DeviceSettings>();
        container.Bind<Signal<RestartEvent>>();
        container.Bind<LocalisationSystem>();
        container.Bind<ConfigHandle<GameConfig>>().FromInstance(Config.GameConfigHandle);
        container.Bind<FontFallbackHandler>();
    });

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_new_language_applies_from_the_next_session_even_without_a_server()
    {
        var restarts = 0;
        stage.Get<Signal<RestartEvent>>().Add(_ => restarts++);
        var button = stage.Factory.InstantiateFromPrefab(
            Assets.Load<Vantor.Templates.Template>("controls/text_button")!.Original, stage.Canvas.TopLayer.Object)!;
        var label = button.GetInChildren<TamberText>()!;
        label.SetLoc("hello");
        stage.Frames(2);

        stage.Get<LocalisationSystem>().SetNewLanguage("de");
        Assert.True(stage.Until(() => restarts == 1));
        Assert.Equal("Hello", label.Text);

        Routine.Start(stage.Get<LocalisationSystem>().Initialise());
        Assert.True(stage.Until(() => label.Text == "Hallo"));
        Assert.Equal("", stage.Get<DeviceSettings>().NextLanguageAfterRestart.Value);
    }

    [Fact]
    public void A_font_search_interrupted_by_a_restart_starts_again_in_the_next_session()
    {
        var fonts = stage.Get<FontFallbackHandler>();
        using (var stopped = (IDisposable)fonts.SetupFallbackFonts()) ((System.Collections.IEnumerator)stopped).MoveNext();
        Assert.Empty(Vantor.Text.Font.GlobalFallbacks);
        Routine.Start(fonts.SetupFallbackFonts());
        Assert.True(stage.Until(static () => Vantor.Text.Font.GlobalFallbacks.Count > 0));
    }

    [Fact]
    public void A_text_in_the_scene_keeps_its_inserted_values_when_the_language_changes()
    {
        var template = Vantor.Templates.Template.Parse(
            "test/sign", """<Template id="test/sign"><WorldText id="Text" font="@body"/><TamberText3D text="#Text"/></Template>""");
        var sign = stage.Factory.InstantiateFromPrefab<TamberText3D>(template.Original, stage.Canvas.TopLayer.Object)!;
        sign.SetLoc(TamberLang.GetTranslator("days").Bind("time", 3));
        var shown = sign.Get<Vantor.Text.WorldText>()!;
        Assert.Equal("3 days", shown.Text);
        Lang.Language = "de";
        stage.Get<LocalisationSystem>().DispatchLocalisationChangedEvent();
        Assert.Equal("3 Tage", shown.Text);
        Assert.Equal("3 Tage", stage.Factory.InstantiateFromPrefab(sign)!.Get<Vantor.Text.WorldText>()!.Text);
        sign.SetLoc(12);
        stage.Get<LocalisationSystem>().DispatchLocalisationChangedEvent();
        Assert.Equal("12", shown.Text);
    }

    [Theory]
    [InlineData("track/lettering")]
    [InlineData(null)]
    public void A_language_can_replace_one_font_and_have_a_fallback_for_all_other_fonts(string? look)
    {
        static VantorAsset Asset(string id) => new() { id = id, name = id };
        ConfigHandle<GameConfig> game = new(new());
        game.Set(new(game.Root)
        {
            LocalisationSettings = new()
            {
                LanguageFontOverrides =
                [
                    new()
                    {
                        Languages = [stage.Texts.languages[1]],
                        FallbackFontAsset = Asset("noto-sans"), FallbackMaterialAsset = look is null ? null : Asset(look),
                        FontAssetOverrides = [new() { OriginalFontAsset = Asset("title"), OverrideFontAsset = Asset("rubik-bold") }],
                    },
                ],
            },
        });
        LangConfigHandle texts = new(new(), new());
        texts.Set(stage.Texts);
        var loading = Routine.Start(stage.Get<LocalisedFonts>().ReinitialiseForSession("de", game, texts));
        Assert.True(stage.Until(() => loading.IsDone));

        (string?, string?) Dress(string font, string material = "")
        {
            var template = Vantor.Templates.Template.Parse(
                "test/" + font, $"""<Template id="test/{font}"><TamberText font="@{font}" {material}/></Template>""");
            var label = stage.Factory.InstantiateFromPrefab<TamberText>(template.Original, stage.Canvas.TopLayer.Object)!;
            return (label.Font!.Name, label.Material == null ? null : label.Material.Name);
        }
        Assert.Equal(("rubik-bold", null), Dress("title"));
        Assert.Equal(("noto-sans", look), Dress("body", "material='@ui/melting'"));
    }

    [Theory]
    [InlineData("hello", "Hello")]
    [InlineData("missing-id", "missing-id")]
    public void A_text_that_is_missing_shows_its_id(string id, string shown)
    {
        var label = new SceneObject("Label").Add<TamberText>();
        label.SetLoc(id);
        Assert.Equal(shown, label.Text);
    }

    [Fact]
    public void A_label_keeps_its_text_if_the_language_has_no_translation()
    {
        var template = Vantor.Templates.Template.Parse(
            "test/label", """<Template id="test/label"><TamberText text="Score" formatTranslation="missing-id"/></Template>""");
        var label = stage.Factory.InstantiateFromPrefab<TamberText>(template.Original, stage.Canvas.TopLayer.Object)!;
        Assert.Equal("Score", label.Text);
        stage.Get<LocalisationSystem>().DispatchLocalisationChangedEvent();
        Assert.Equal("Score", label.Text);
    }

    [Fact]
    public void A_translator_is_reused_after_its_text_was_written_or_after_it_was_unused_for_a_while()
    {
        var first = TamberLang.GetTranslator("hello");
        var second = TamberLang.GetTranslator("ok");
        Assert.NotSame(first, second);
        first.Write();
        Assert.Same(first, TamberLang.GetTranslator("ok"));
        stage.Frames(130);
        Assert.Same(first, TamberLang.GetTranslator("hello"));
    }
}
