using Kestrine.Screens.Home;
using Kestrine.Screens.Settings;

namespace Kestrine.Play.Tests;

/// <summary>The player's settings. They apply at once, and are still the same after a restart.</summary>
public sealed class SettingsTests : OpenedGame
{
    static T Open<T>() where T : UIDialog
    {
        App.Resolve<ScreenManager>()!.RequestDialog<T>();
        return Await<T>();
    }

    static UIToggle Switch(SettingsDialog dialog, string title) => dialog.GetAllInChildren<TamberText>()
        .Single(text => text.Text == title).Object.Parent!.GetInChildren<UIToggle>()!;

    static UserPlayerCustomisations Customisations => SessionContext.Current!.Container.Resolve<UserPlayerCustomisations>()!;

    [Fact]
    public void Settings_and_language_are_kept_after_a_restart()
    {
        var home = OpenMenus();
        var settings = Open<SettingsDialog>();
        Assert.False(Customisations.AccuracyTextEnabled);
        Tap(Switch(settings, "Show early and late"));
        Tap(Switch(settings, "Hit sounds"));
        Assert.True(Customisations.AccuracyTextEnabled);
        Assert.True(App.Resolve<DeviceSettings>()!.InteractionTouchAudioFeedback.Value);

        var player = settings.GetAllInChildren<UIButton>().Single(static button => button.Name == "Player");
        Tap(player);
        for (var i = 0; i < 20; i++) Engine.Frame();
        Assert.StartsWith("mock-clide-", Clipboard.Text);
        Assert.Equal(1, player.Object.Find("Done")!.Get<CanvasGroup>()!.Alpha);

        var languages = Open<LanguageSelectDialog>();
        Tap(languages.GetAllInChildren<UIButton>()
            .Single(static button => button.GetAllInChildren<TamberText>().Any(static text => text.Text == "Deutsch")));
        while (home) Engine.Frame();
        Await<PlaySongScreen>();
        Assert.Equal("de", Lang.Language);
        settings = Open<SettingsDialog>();
        Assert.True(Switch(settings, "„Früh“ und „Spät“ anzeigen").IsOn);
        Assert.True(Switch(settings, "Trefferton").IsOn);
        Lang.Language = "en";
    }
}
