using System.Globalization;
using Vantor;

namespace Kestrine.Screens.Tests;

/// <summary>The languages that ship, in a label that is on show while they change.</summary>
public sealed class ShippedLanguageTests : IDisposable
{
    readonly Stage stage = new(container =>
    {
        container.Bind<LocalisedFonts>();
        container.Bind<DeviceSettings>().FromMethod(static _ => new(false));
        container.Bind<Signal<RestartEvent>>();
        container.Bind<LocalisationSystem>();
    });

    public void Dispose()
    {
        Lang.Language = "en";
        stage.Dispose();
    }

    [Fact]
    public void A_new_language_changes_texts_glyphs_and_numbers_at_once()
    {
        TamberLang.Init(Config.LangConfig, new MemoryPrefsStorage(), () => "en");
        var button = stage.Factory.InstantiateFromPrefab(Assets.Load<Vantor.Templates.Template>("controls/text_button")!.Original, stage.Canvas.TopLayer.Object)!;
        var label = button.GetInChildren<TamberText>()!;
        label.SetLoc("song-list-title");
        stage.Frames(2);
        Assert.Equal("Pick a song", label.Text);

        foreach (var (language, text, number) in new[] { ("ja", "曲をえらぼう", "1,234.5"), ("ar", "اختر أغنية", 1234.5.ToString("N1", CultureInfo.GetCultureInfo("ar-EG"))), ("de", "Wähle einen Song", "1.234,5") })
        {
            stage.Get<DeviceSettings>().NextLanguageAfterRestart.Value = language;
            Routine.Start(stage.Get<LocalisationSystem>().Initialise());
            Assert.True(stage.Until(() => label.Text == text), $"{language}: {label.Text}");
            Assert.All(text.Where(char.IsLetter), letter => Assert.True(label.Font!.Has(letter) || label.Font.Fallbacks.Concat(Vantor.Text.Font.GlobalFallbacks).Any(font => font.Has(letter)), $"No font has {letter}."));
            Assert.Equal(number, 1234.5.ToString("N1", CultureInfo.CurrentCulture));
        }
    }
}
