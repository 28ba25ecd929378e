/*
 * Chooses between a live-ops picture and the default image each time a loading screen is about to
 * open. AboutToOpen asks the optional controller for a screen, and Show then switches the two
 * images and colours the logos and texts, from the screen's data or from the authored colours. The
 * picture is loaded only on the first path, and Release cleans it up when the loading screen has
 * closed.
 */
using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Loading;

/// <summary>Shows the picture of the current season or event, if it has one, and tints the logos and texts to match.</summary>
public sealed class LoadingScreenLiveOpsUIExtra : LoadingScreenUIExtra
{
    static readonly Color dark = Color.FromRgba(0x272F3DFF);

    [Inject(Optional = true)] readonly LoadingScreenLiveOpsController? loadingScreenLiveOpsController = null;

    [Authored] StreamableImageUI? streamableImageUI = null;
    /// <summary>Shown together with the picture. Null if the picture stands alone.</summary>
    [Authored] SceneObject? streamableImageRoot = null;
    [Authored] SceneObject? defaultImageRoot = null;
    [Authored] Graphic[] logoImagesToTintAgainstLoadingScreen = [];
    [Authored] Graphic[] textToTintAgainstLoadingScreen = [];
    [Authored] Color logoTintingColor = dark;
    [Authored] Color textTintingColor = dark;

    public override void AboutToOpen(LoadingScreen loadingScreen)
    {
        var screen = loadingScreenLiveOpsController?.GetAvailableLoadingScreen();
        // Without a controller, an available screen or an image to load into, the default look is
        // used. Release comes first, so a picture from an earlier opening isn't kept.
        if (screen is null || !streamableImageUI)
        {
            Release();
            Show(hasPicture: false, logoTintingColor, textTintingColor);
            return;
        }
        Show(hasPicture: true, Color.FromRgba((uint)screen.logoTintColor), Color.FromRgba((uint)screen.textTintColor));
        streamableImageUI.Load(screen.mainImage);
    }

    public override void CloseComplete(LoadingScreen loadingScreen) => Release();

    void Show(bool hasPicture, Color logos, Color texts)
    {
        // With a root, only the root is switched and the picture's own active state stays as it
        // is. Without one, the picture itself is switched.
        if (streamableImageRoot) streamableImageRoot.Active = hasPicture;
        else GameObjectUtils.SetActiveIfExists(streamableImageUI, hasPicture);
        GameObjectUtils.SetActiveIfExists(defaultImageRoot, !hasPicture);
        Tint(logoImagesToTintAgainstLoadingScreen, logos);
        Tint(textToTintAgainstLoadingScreen, texts);
    }

    void Release()
    {
        if (streamableImageUI) streamableImageUI.Cleanup();
    }

    static void Tint(Graphic[] graphics, Color colour)
    {
        foreach (var graphic in graphics)
            graphic.TrySetColor(colour);
    }
}
