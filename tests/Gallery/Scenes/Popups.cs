using Kestrine.Screens.Popups;

namespace Gallery.Scenes;

/// <summary>A popup with buttons over the title screen.</summary>
public sealed class Popups : GalleryScene
{
    public override float Duration => 1;

    PopupScreen popup = null!;

    public override void Build()
    {
        var context = CanvasFixture.Start(container =>
        {
            container.Bind<AppStateMonitor>();
            container.Bind<DiVantorBehaviour>().And<IDiUpdater>();
            container.Bind<KeyNavigation>();
        });
        context.Add("screens/shell/loading_screen_title");
        var popup = this.popup = context.Add("screens/popups/popup_screen").Get<PopupScreen>()!;
        popup.Object.Active = false;
        popup.Initialise();
        popup.Initialise(new ShowPopupWithButtonsEvent
        {
            TitleLoc = TamberLang.GetTranslator("quit-screen-title"),
            DescriptionLoc = TamberLang.GetTranslator("quit-screen-description"),
            ButtonALoc = TamberLang.GetTranslator("quit-screen-ok"),
            ButtonBLoc = TamberLang.GetTranslator("quit-screen-cancel"),
        });
        // The background must have been drawn once before it can be blurred.
        At(0.1f, () => this.popup.Enter());
    }

    public override void Update(float time)
    {
        base.Update(time);
        // Presses a key, which shows the highlight of keyboard navigation.
        Input.Inject(Key.Down, time is > 0.4f and < 0.45f);
        if (time > 0.7f && popup.CanClose()) popup.Close();
    }
}
