using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Players;

/// <summary>The root of a banner's template. Banners that were won in a season can say how far the player came.</summary>
public sealed class CallingCardVisualsElement : UIElement
{
    [Inject(Optional = true)] readonly UserSeasons? userSeasons = null;

    [Authored] StreamableImageUI? streamableImage = null;
    [Authored] TamberText? seasonLevelLabel = null;
    [Authored] CmsModifiableElement[] modifiableElements = [];

    public void Setup(CallingCardTemplate template, CallingCardTO? callingCard)
    {
        if (streamableImage) streamableImage.Load(template.streamedImage);
        foreach (var modifier in template.visualModifiers ?? [])
            foreach (var element in modifiableElements) element.Modify(modifier);
        if (!seasonLevelLabel) return;
        seasonLevelLabel.Object.Active = template.showsSeasonLevel;
        seasonLevelLabel.SetLoc((callingCard?.seasonLevel ?? userSeasons?.LevelIndex ?? 0) + 1);
    }
}
