using Kestrine.Game.Start;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The dialogs that the gear button leads to: options, settings, languages and help.</summary>
public class Settings : GalleryScene
{
    protected virtual string? Language => null;
    ScreenManager screens = null!;
    int shown = -1;

    public override float Duration => 5;

    public override void Build()
    {
        var session = GameStart.Begin();
        if (Language != null) Lang.Language = Language;
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        screens = AppContext.Instance.Container.Resolve<ScreenManager>()!;
        Await(() => SceneObject.FindAll<Kestrine.Screens.Home.PlaySongScreen>() is [var home, ..] && home.CanClose());
    }

    public override void Update(float time)
    {
        if (Math.Min((int)time, 4) == shown) return;
        shown = Math.Min((int)time, 4);
        foreach (var dialog in SceneObject.FindAll<UIDialog>())
            if (dialog.CanClose()) dialog.Object.DestroyNow();
        if (shown == 0) screens.RequestDialog<OptionsDialog>();
        if (shown == 1) screens.RequestDialog<SettingsDialog>();
        if (shown == 2) screens.RequestDialog<LanguageSelectDialog>();
        if (shown == 3) screens.RequestDialog<SupportDialog>();
        // Opens the explanation of a switch in the settings.
        if (shown == 4)
        {
            screens.RequestDialog<SettingsDialog>();
            Await(() => SceneObject.FindAll<SettingsDialog>() is [var settings, ..] && settings.CanClose());
            SceneObject.FindAll<SettingsDialog>()[0].GetAllInChildren<UIButton>()
                .First(static button => button.Object.Name == "Info" && button.Object.ActiveInHierarchy).OnTapped();
        }
    }
}

public sealed class SettingsGerman : Settings
{
    protected override string? Language => "de";
}

public sealed class SettingsArabic : Settings
{
    protected override string? Language => "ar";
}
