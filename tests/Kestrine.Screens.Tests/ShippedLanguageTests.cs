using System.Globalization;

namespace Kestrine.Screens.Tests;

/// <summary>The shipped languages, in a label that is visible while the language changes.</summary>
public sealed class ShippedLanguageTests : IDisposable
{
    readonly Stage stage = new(container =>
    {
        container.Bind<LocalisedFonts>();
        container.Bind<DeviceSettings>();
        container.Bind<Signal<RestartEvent>>();
        container.Bind<LocalisationSystem>();
    });

    public void Dispose()
    {
        Lang.Language = "en";
        stage.Dispose();
    }

    [Fact]
    public void Texts_and_numbers_change_at_once_when_the_language_changes()
    {
        TamberLang.Init(Config.LangConfig, new MemoryPrefsStorage(), () => "en");
        var button = stage.Factory.InstantiateFromPrefab(
            Assets.Load<Vantor.Templates.Template>("controls/text_button")!.Original, stage.Canvas.TopLayer.Object)!;
        var label = button.GetInChildren<TamberText>()!;
        label.SetLoc("song-list-title");
        stage.Frames(2);
        Assert.Equal("Pick a song", label.Text);

        foreach (var (language, text, number) in new[] { ("ja", "曲を選ぼう", "1,234.5"), ("ar", "اختر أغنية",
            1234.5.ToString("N1", CultureInfo.GetCultureInfo("ar-EG"))), ("de", "Wähle einen Song", "1.234,5") })
        {
            stage.Get<DeviceSettings>().NextLanguageAfterRestart.Value = language;
            Routine.Start(stage.Get<LocalisationSystem>().Initialise());
            Assert.True(stage.Until(() => label.Text == text), $"{language}: {label.Text}");
            Assert.All(text.Where(char.IsLetter), letter => Assert.True(label.Font!.Has(letter)
                || label.Font.Fallbacks.Concat(Vantor.Text.Font.GlobalFallbacks).Any(font => font.Has(letter)), $"No font has {letter}."));
            Assert.Equal(number, 1234.5.ToString("N1", CultureInfo.CurrentCulture));
        }
    }

    [Fact]
    public void Labels_and_their_copies_translate_their_texts_when_the_language_changes()
    {
        TamberLang.Init(Config.LangConfig, new MemoryPrefsStorage(), () => "en");
        var named = Config.LangConfig.GetTranslationById("song-list-title")!;
        foreach (var (show, english, german) in new (Action<TamberText> Show, string English, string German)[]
        {
            (label => label.SetLoc(TamberLang.GetTranslator("playCountOfTotal").Bind("count", 1234).Bind("total", 5000)),
                "Play 1,234 of 5,000", "Runde 1.234 von 5.000"),
            (label => label.SetLoc(TamberLang.GetTranslator("record-box-opens-in").Bind("time", TimeSpan.FromDays(1))), "Opens in 1d",
                "Öffnet in 1 T"),
            (label => label.SetLoc(TamberLang.GetTranslator("deluxe-feature-unlocks-at").Bind("venue", named)), "Opens at Pick a song",
                "Ab Bühne „Wähle einen Song“"),
            (label => label.SetLoc(7), "7", "7"),
            (label => label.SetLocalisedText("Ada"), "Ada", "Ada"),
            (label => label.SetLoc(new CharArray("Ada")), "Ada", "Ada"),
            (label => label.ClearLoc(), "", ""),
        })
        {
            Lang.Language = "en";
            var label = stage.Factory.InstantiateFromPrefab(
                Assets.Load<Vantor.Templates.Template>("controls/text_button")!.Original,
                stage.Canvas.TopLayer.Object)!.GetInChildren<TamberText>()!;
            label.SetLoc("rank-not-set-dash");
            show(label);
            var copy = stage.Factory.InstantiateFromPrefab(label, stage.Canvas.TopLayer.Object)!;
            // In the meantime, the translator is used for another text.
            TamberLang.GetTranslator("playCountOfTotal").Bind("count", 8).Bind("total", 9).Write();
            Assert.Equal((english, english), (label.Text, copy.Text));

            Lang.Language = "de";
            stage.Get<LocalisationSystem>().DispatchLocalisationChangedEvent();
            Assert.Equal((german, german), (label.Text, copy.Text));

            // From now on, the copy is independent of the original.
            label.SetLoc(TamberLang.GetTranslator("playCountOfTotal").Bind("count", 8).Bind("total", 9));
            stage.Get<LocalisationSystem>().DispatchLocalisationChangedEvent();
            Assert.Equal(german, copy.Text);
        }
    }
}
