/*
 * Shows four popup templates in the order of the array, about one second each, on a plain coloured
 * canvas. Update destroys the previous popup, adds the next one, and fills in sample text
 * according to which component it finds on it. The privacy screen gets no text here.
 */
using Kestrine.Screens.Popups;

namespace Gallery.Scenes;

/// <summary>A toast, the privacy notice, an error and a warning, one after another.</summary>
public sealed class Notices : GalleryScene
{
    static readonly string[] Templates = ["shell/gdpr_privacy_screen", "popups/generic_toaster_screen", "popups/error_popup_screen",
        "popups/warning_popup"];

    DiContext context = null!;
    SceneObject? shown;
    /// <summary>
    /// Serves both as the index of the next template and as the second at which it appears, so the
    /// last of the four comes at 3 and has 0.8 seconds left.
    /// </summary>
    int next;

    public override float Duration => 3.8f;

    public override void Build()
    {
        context = CanvasFixture.Start();
        context.Container.Resolve<GameCanvas>()!.BottomLayer.Object.Add<Image>().Color = Color.FromRgba(0x5A2C7CFF);
    }

    public override void Update(float time)
    {
        if (time < next || next == Templates.Length) return;
        if (shown) shown.Destroy();
        shown = context.Add("screens/" + Templates[next++]);
        if (shown.Get<ToasterScreen>() is { } toast && toast)
            toast.GetToaster().Populate("A gift from the band", "Three boxes wait in your collection.", null);
        if (shown.Get<ErrorPopupScreen>() is { } error && error)
            error.Initialise(new ShowPopupWithButtonsEvent
            {
                Title = "No connection",
                Description = "We lost the line. Your songs are safe; try again in a moment.",
                ButtonA = "Try again",
                ErrorCode = 1203,
            });
        if (shown.Get<WarningPopup>() is { } warning && warning)
            warning.GetInChildren<TamberText>()!.SetLocalisedText("Copied to the clipboard");
    }
}
