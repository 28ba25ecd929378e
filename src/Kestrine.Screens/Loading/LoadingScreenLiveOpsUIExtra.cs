using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Loading;

/// <summary>Shows the picture of a season or an event, when there is one, and colours what lies on it to fit.</summary>
public sealed class LoadingScreenLiveOpsUIExtra : LoadingScreenUIExtra
{
    static readonly Color dark = Color.FromRgba(0x272F3DFF);

    [Inject(Optional = true)] readonly LoadingScreenLiveOpsController? loadingScreenLiveOpsController = null;
    [Inject(Optional = true)] readonly IStreamableImageController? images = null;

    [Authored] RawImage? picture = null;
    /// <summary>What goes with the picture; the picture alone without it.</summary>
    [Authored] SceneObject? streamableImageRoot = null;
    [Authored] SceneObject? defaultImageRoot = null;
    [Authored] Graphic[] logoImagesToTintAgainstLoadingScreen = [];
    [Authored] Graphic[] textToTintAgainstLoadingScreen = [];
    [Authored] Color logoTintingColor = dark;
    [Authored] Color textTintingColor = dark;

    StreamableImage? shown;

    public override void AboutToOpen(LoadingScreen loadingScreen)
    {
        var screen = picture ? loadingScreenLiveOpsController?.GetAvailableLoadingScreen() : null;
        Release();
        Show(null);
        Tint(logoImagesToTintAgainstLoadingScreen, screen is null ? logoTintingColor : Color.FromRgba((uint)screen.logoTintColor));
        Tint(textToTintAgainstLoadingScreen, screen is null ? textTintingColor : Color.FromRgba((uint)screen.textTintColor));
        shown = screen?.mainImage;
        if (shown is not null)
            images?.LoadImage(shown, Show);
    }

    public override void CloseComplete(LoadingScreen loadingScreen) => Release();

    void Show(Texture? texture)
    {
        if (picture) picture.Texture = texture;
        if (streamableImageRoot) streamableImageRoot.Active = texture;
        else GameObjectUtils.SetActiveIfExists(picture, texture);
        GameObjectUtils.SetActiveIfExists(defaultImageRoot, !texture);
    }

    void Release()
    {
        if (shown is not null)
            images?.RemoveInterestInImage(shown, Show);
        shown = null;
    }

    static void Tint(Graphic[] graphics, Color colour)
    {
        foreach (var graphic in graphics)
            graphic.Color = colour;
    }
}
