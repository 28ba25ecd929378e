using Kestrine.Screens.Popups;

namespace Gallery.Scenes;

/// <summary>A toast, the privacy notice, an error and a warning, one after another.</summary>
public sealed class Notices : GalleryScene
{
    static readonly string[] Templates = ["shell/gdpr_privacy_screen", "popups/generic_toaster_screen", "popups/error_popup_screen",
        "popups/warning_popup"];

    DiContext _context = null!;
    SceneObject? _shown;
    int _next;

    public override float Duration => 3.8f;

    public override void Build()
    {
        _context = GameInterface.Start();
        _context.Container.Resolve<GameCanvas>()!.BottomLayer.Object.Add<Image>().Color = Color.FromRgba(0x5A2C7CFF);
    }

    public override void Update(float time)
    {
        if (time < _next || _next == Templates.Length) return;
        if (_shown) _shown.Destroy();
        _shown = _context.Add("screens/" + Templates[_next++]);
        if (_shown.Get<ToasterScreen>() is { } toast && toast)
            toast.GetToaster().Populate("A gift from the band", "Three boxes wait in your collection.", null);
        if (_shown.Get<ErrorPopupScreen>() is { } error && error)
            error.Initialise(
                new ShowPopupWithButtonsEvent { Title = "No connection", Description = "We lost the line. Your songs are safe; try again in a moment.", ButtonA = "Try again", ErrorCode = 1203 });
        if (_shown.Get<WarningPopup>() is { } warning && warning)
            warning.GetInChildren<TamberText>()!.SetLocalisedText("Copied to the clipboard");
    }
}
