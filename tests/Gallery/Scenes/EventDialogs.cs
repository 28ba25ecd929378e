using Kestrine.Game.Start;

namespace Gallery.Scenes;

/// <summary>All dialogs of an event, one per second, first in English and then in other languages.</summary>
public abstract class EventDialogs : Events
{
    static readonly string[] languages = ["en", "de", "ja", "ar"];
    int shown = -1;

    public override float Duration => languages.Length * Dialogs.Length - 0.1f;
    protected abstract Action[] Dialogs { get; }

    protected virtual void Start() { }

    public override void Update(float time)
    {
        // Opens each dialog a little early, so that its opening animation has ended by the full second.
        var next = Math.Min((int)(time + 0.8f), languages.Length * Dialogs.Length - 1);
        if (next == shown) return;
        if (shown < 0) Start();
        shown = next;
        foreach (var dialog in SceneObject.FindAll<UIDialog>()) if (dialog.IsActiveAndEnabled && dialog.CanClose()) dialog.Close();
        if (shown % Dialogs.Length == 0)
        {
            Lang.Language = Vantor.Text.Font.Language = languages[shown / Dialogs.Length];
            AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
        }
        Dialogs[shown % Dialogs.Length]();
    }

    protected static DiContainer Menus => SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;

    protected static void Show<T>(Action<T> setup) where T : UIDialog =>
        Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(Menus.Resolve<ScreenManager>()!.ShowDialog(setup));
}
